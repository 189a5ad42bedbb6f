// Tries something in a forked copy of the process, so that the game here stays as it was. All that is left of a
// trial is what it has written into a Notebook.
//
// A copy has only the thread that forked, and must not share a file of SQLite. So the game is started with
// what is below: its saves stay in memory, and no graphics driver works for it. Without a window it has no speaker.
#pragma once

#include <cstdio>
#include <functional>
#include <map>
#include <string>

namespace Trial {

std::string SetUpGame(); // for PlayerTest::Start, while a PlainScreen lives

struct PlainScreen {
    PlainScreen();
    PlainScreen(const PlainScreen&) = delete;
    ~PlainScreen();
};

// Waits for the copy. Answers how it came to grief, or "".
std::string Run(const std::function<void()>& deed);

} // namespace Trial

// Notes by key, shared by a process and its copies. The first note under a key stays.
class Notebook {
public:
    Notebook();
    Notebook(const Notebook&) = delete;
    ~Notebook();

    bool Add(const std::string& key, const std::string& note = ""); // answers whether the key is new
    bool Has(const std::string& key) { return All().contains(key); }
    const std::map<std::string, std::string>& All();

private:
    std::FILE* file;
    size_t read = 0; // bytes of it
    std::map<std::string, std::string> notes;
};
