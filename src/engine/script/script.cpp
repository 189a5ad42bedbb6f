/*
 * Runs a script line by line: RunScript reads a line, Run splits it and looks its first word up in
 * the command table, whose entry calls the player or the application. Failures travel as
 * exceptions up to RunScript, which reports the first and stops. One player serves the whole
 * script, so a finger pressed in one line can be moved in the next.
 */
#include "engine/script/script.h"

#include <iostream>

#include "engine/app.h"
#include "engine/numbers.h"
#include "engine/script/scripted_player.h"

namespace {

using Words = std::vector<std::string>;

// Quotes stay: they tell a text from a name.
Words Split(std::string_view line) {
    // The line wait "You win" 30 gives three words, the second with its quotes and its space. A
    // carriage return counts as a blank and doesn't stick to the last word. A quote left open
    // takes the rest of the line.
    Words words;
    for (size_t i = 0; (i = line.find_first_not_of(" \t\r", i)) != line.npos;) {
        size_t start = i;
        for (bool quoted = false; i < line.size() && (quoted || !std::strchr(" \t\r", line[i])); i++)
            if (line[i] == '"') quoted = !quoted;
        words.emplace_back(line.substr(start, i - start));
    }
    return words;
}

// Negative numbers are refused too, since it serves times and depths.
float Number(const std::string& word) {
    auto number = ParseNumber(word);
    if (!number || *number < 0) throw std::runtime_error("\"" + word + "\" is no number");
    return *number;
}
float Seconds(const Words& words, size_t index, float usual) {
    return words.size() > index ? Number(words[index]) : usual;
}

// On a miss the message lists the choices in the alphabetical order of the map.
template <class T> T Choose(const std::string& word, const std::map<std::string, T>& choices) {
    if (auto found = choices.find(word); found != choices.end()) return found->second;
    std::string known;
    for (auto& [name, value] : choices) known += " " + name;
    throw std::runtime_error("expected one of:" + known);
}
const std::map<std::string, Key> keys{{"back", Key::Back}, {"enter", Key::Enter}, {"erase", Key::Erase},
                                      {"left", Key::Left}, {"right", Key::Right}, {"tab", Key::Tab}};

// The argument text is shown in errors and also counted by Run to check a call, so it needs
// exactly one word for each argument, with the optional ones last.
struct Command {
    std::string arguments; // as the player sees them; those in brackets may be left out
    void (*run)(ScriptedPlayer& player, const Words& words);
};
// The command itself is words[0], so arguments start at words[1]. Run has checked their number:
// required ones can be read without a test, those in brackets can't.
const std::map<std::string, Command> commands{
    {"tap", {"NAME", [](ScriptedPlayer& player, const Words& words) { player.Tap(words[1]); }}},
    {"drag",
     {"A B [SECONDS]",
      [](ScriptedPlayer& player, const Words& words) { player.Drag(words[1], words[2], Seconds(words, 3, 0.3f)); }}},
    {"press", {"A", [](ScriptedPlayer& player, const Words& words) { player.Press(words[1]); }}},
    {"move", {"B", [](ScriptedPlayer& player, const Words& words) { player.Move(words[1]); }}},
    {"release", {"", [](ScriptedPlayer& player, const Words&) { player.Release(); }}},
    {"wait",
     {"NAME [SECONDS]",
      [](ScriptedPlayer& player, const Words& words) { player.Wait(words[1], Seconds(words, 2, 10)); }}},
    {"gone",
     {"NAME [SECONDS]",
      [](ScriptedPlayer& player, const Words& words) { player.Gone(words[1], Seconds(words, 2, 10)); }}},
    {"run", {"SECONDS", [](ScriptedPlayer& player, const Words& words) { player.Run(Seconds(words, 1, 0)); }}},
    {"shot", {"FILE.png", [](ScriptedPlayer& player, const Words& words) { player.Shot(words[1]); }}},
    {"tree",
     {"[NAME] [DEPTH]",
      [](ScriptedPlayer& player, const Words& words) {
          std::cout << player.Tree(words.size() > 1 ? words[1] : "", words.size() > 2 ? Round(Number(words[2])) : 100);
      }}},
    {"get",
     {"NAME.Component.field",
      [](ScriptedPlayer& player, const Words& words) { std::cout << player.Get(words[1]) << '\n'; }}},
    {"set",
     {"NAME.Component.field VALUE",
      [](ScriptedPlayer& player, const Words& words) { player.Set(words[1], words[2]); }}},
    {"key", {"back", [](ScriptedPlayer& player, const Words& words) { player.PressKey(Choose(words[1], keys)); }}},
    {"type", {"TEXT", [](ScriptedPlayer& player, const Words& words) { player.Type(words[1]); }}},
    {"pause", {"", [](ScriptedPlayer&, const Words&) { App::Pause(true); }}},
    {"resume", {"", [](ScriptedPlayer&, const Words&) { App::Pause(false); }}},
    {"focus",
     {"on|off",
      [](ScriptedPlayer&, const Words& words) {
          Application::ChangeFocus(Choose<bool>(words[1], {{"on", true}, {"off", false}}));
      }}},
    {"reload", {"", [](ScriptedPlayer&, const Words&) { App::Reload(); }}},
    {"quit", {"", [](ScriptedPlayer&, const Words&) { Application::Quit(); }}},
};

void Run(const std::string& line, ScriptedPlayer& player) {
    auto words = Split(line);
    // Only a # at the start makes a comment; in Card#2 it belongs to the name.
    if (words.empty() || words[0][0] == '#') return;
    auto command = commands.find(words[0]);
    if (command == commands.end()) throw std::runtime_error("there is no such command");
    auto& arguments = command->second.arguments;
    auto expected = Split(arguments);
    // Done before the words are counted: a value like [1, 2] was split in two and would be one
    // word too many.
    if (words[0] == "set" && words.size() > 2) { // the value is all that is left, spaces included
        words[2] = line.substr(line.find(words[1]) + words[1].size());
        words.resize(3);
    }
    auto least = std::count_if(expected.begin(), expected.end(), [](auto& word) { return word[0] != '['; });
    // For drag, A B [SECONDS] makes three expected and at least two, so two or three arguments
    // pass, while one or four don't.
    if (long(words.size()) - 1 < least || words.size() - 1 > expected.size())
        throw std::runtime_error("expected " + words[0] + " " + arguments);
    command->second.run(player, words);
}

} // namespace

bool RunScript(std::istream& lines, const std::string& name) {
    ScriptedPlayer player;
    std::string line;
    // Empty lines and comments are counted too, so that the number fits the file.
    for (int number = 1; !Application::quitting && std::getline(lines, line); number++) {
        try {
            Run(line, player);
            std::cout.flush();
        } catch (const std::exception& error) {
            // Brings out what the failed line has printed before the error follows.
            std::cout.flush();
            std::cerr << name << ":" << number << ": " << line << "\n  " << error.what() << std::endl;
            return false;
        }
    }
    return true;
}
