#include "players/trial.h"

#include <cstring>
#include <stdexcept>

#include <SDL2/SDL_hints.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include "core/set_up_game.h"
#include "engine/log.h"
#include "engine/storage/preferences.h"

std::string Trial::SetUpGame() {
    Preferences::Open({});
    return ::SetUpGame();
}

Trial::PlainScreen::PlainScreen() {
    SDL_SetHint(SDL_HINT_RENDER_DRIVER, "software");
    SDL_SetHint(SDL_HINT_FRAMEBUFFER_ACCELERATION, "0");
}

Trial::PlainScreen::~PlainScreen() {
    SDL_ResetHint(SDL_HINT_RENDER_DRIVER);
    SDL_ResetHint(SDL_HINT_FRAMEBUFFER_ACCELERATION);
}

std::string Trial::Run(const std::function<void()>& deed) {
    std::fflush(nullptr); // or both would write what waits
    pid_t copy = fork();
    if (copy < 0) throw std::runtime_error("the process can't be copied");
    if (copy == 0) {
        const rlimit patience{300, 300}; // seconds of its own work: it hangs
        setrlimit(RLIMIT_CPU, &patience);
        Log::Guard("trial", deed);
        _exit(0); // the rest of the test, and all tidying up, is the original's
    }
    int status = 0;
    if (waitpid(copy, &status, 0) != copy) throw std::runtime_error("the copy of the process is lost");
    if (WIFSIGNALED(status)) return strsignal(WTERMSIG(status));
    return WEXITSTATUS(status) ? "exit status " + std::to_string(WEXITSTATUS(status)) : "";
}

// Only one of the processes runs at a time, and all write through the same place in the file: at its end.
Notebook::Notebook() : file(std::tmpfile()) {
    if (!file) throw std::runtime_error("there is no file for notes");
}

Notebook::~Notebook() { std::fclose(file); }

bool Notebook::Add(const std::string& key, const std::string& note) {
    if (Has(key)) return false;
    auto entry = key + '\0' + note + '\0';
    if (write(fileno(file), entry.data(), entry.size()) != ssize_t(entry.size()))
        throw std::runtime_error("a note can't be written");
    return true;
}

const std::map<std::string, std::string>& Notebook::All() {
    std::string news;
    char piece[4096];
    for (ssize_t size; (size = pread(fileno(file), piece, sizeof piece, off_t(read))) > 0; read += size_t(size))
        news.append(piece, size_t(size));
    for (size_t at = 0; at < news.size();) {
        std::string key = &news[at], note = &news[at + key.size() + 1];
        at += key.size() + note.size() + 2;
        notes.emplace(std::move(key), std::move(note));
    }
    return notes;
}
