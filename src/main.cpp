// Starts the game in a window, or plays it by a script.
#include <charconv>
#include <filesystem>
#include <fstream>
#include <iostream>

#include "app/localization_manager.h"
#include "core/set_up_game.h"
#include "devtools/battle_starter.h"
#include "devtools/run_starter.h"
#include "engine/app.h"
#include "engine/device.h"
#include "engine/object.h"
#include "engine/script/script.h"
#include "engine/storage/preferences.h"

namespace {

// Printed as it stands by --help. Read does not consult it, so a new option has to be entered in
// both places.
constexpr auto help = R"(Gelmark

  --data DIR      keeps progress in DIR instead of the usual place
  --locale en|es  language of this start, whatever was chosen before
  --window WxH    size in pixels
  --seed N        for looks and sounds
  --help          this text

For developers. With any of these, progress is kept apart from the player's, in the folder "develop" below the usual
place, unless --data names another:

  --scene NAME    opens a scene of assets/scenes or a template of assets/templates instead of the game's first.
                  BattleDebug has the developer's panel, which stays at hand from there on
  --battle ENEMIES  starts with a battle: the name of an enemy, or several with + between them
  --cards CARDS, --perks PERKS  which the hero has there beside those of his class, with + between them
  --crowded       with two allies in it, and statuses on everybody
  --run ZONE      starts with a new run: Ruins_Easy or another zone, "choose" for the story map, "arena" for
                  its shop; --seed says which
  --level N       its map, from 0
  --map MAP       that very map, Boss_Ruins say
  --level-up      begins there with a new level, on a single page
  --class CLASS   of the hero in either, WARRIOR unless told
  --script FILE   plays the lines of FILE, or of the standard input for "-"; see docs/scripts.md
  --headless      without a window, as fast as the machine allows
  --develop       F5 reads changed data, templates and pictures again
)";

// What the command line said. The options go to App::Open as they are; the rest is handed to a
// starter or to the script by the functions below. An empty battle, run or script means that none
// was asked for.
struct Arguments {
    App::Options options;
    std::string battle, cards, perks, run, map, heroClass = "WARRIOR";
    int level = 0;
    std::string script;
    bool crowded = false, levelUp = false, help = false;
};

// Takes the whole text or throws. "12x" stops before its end, an empty text has no digits, "-3" is
// below 0, and a number too large for an int is reported by from_chars; none of them gets through.
int Number(std::string_view text) {
    int number = 0;
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    if (error != std::errc() || end != text.data() + text.size() || number < 0)
        throw std::runtime_error("\"" + std::string(text) + "\" is no number");
    return number;
}

// What only says more of a battle or a run.
constexpr struct {
    const char* option;
    // Which of the two modes gives the option a meaning. With both set, either is enough.
    bool ofBattle, ofRun;
} details[]{{"--cards", true, false}, {"--perks", true, false},    {"--crowded", true, false}, {"--level", false, true},
            {"--map", false, true},   {"--level-up", false, true}, {"--class", true, true}};

// Goes by the options given and not by their values, because --level 0 or --class WARRIOR looks
// just like the default. For example, --level 2 with --battle but without --run ends with "--level
// says nothing without --run".
void ExpectWhatDetailsAreOf(const Arguments& arguments, const std::vector<std::string>& given) {
    for (auto& [option, ofBattle, ofRun] : details) {
        if (!std::ranges::count(given, option)) continue;
        if ((ofBattle && !arguments.battle.empty()) || (ofRun && !arguments.run.empty())) continue;
        auto* missing = !ofRun ? "--battle" : !ofBattle ? "--run" : "--battle or --run";
        throw std::runtime_error(std::string(option) + " says nothing without " + missing);
    }
}

Arguments Read(int count, char** words) {
    Arguments arguments;
    std::vector<std::string> given;
    auto& options = arguments.options;
    for (int i = 1; i < count; i++) {
        // The reference stays good for the whole round, since the list grows only here. Only
        // options get into it, not their values, so a value that looks like an option is not
        // mistaken for one.
        auto& option = given.emplace_back(words[i]);
        // Moves i on to the word it takes, so the loop does not read that word as an option. It
        // takes whatever comes next, even a word that begins with dashes.
        auto value = [&] {
            if (i + 1 == count) throw std::runtime_error(option + " needs a value");
            return std::string(words[++i]);
        };
        if (option == "--data") options.data = value();
        else if (option == "--locale") options.locale = value();
        else if (option == "--seed") options.seed = uint32_t(Number(value()));
        else if (option == "--scene") options.scene = value();
        else if (option == "--crowded") arguments.crowded = true;
        else if (option == "--battle") arguments.battle = value();
        else if (option == "--cards") arguments.cards = value();
        else if (option == "--perks") arguments.perks = value();
        else if (option == "--run") arguments.run = value();
        else if (option == "--level-up") arguments.levelUp = true;
        else if (option == "--level") arguments.level = Number(value());
        else if (option == "--map") arguments.map = value();
        else if (option == "--class") arguments.heroClass = value();
        else if (option == "--script") arguments.script = value();
        else if (option == "--headless") options.headless = true;
        else if (option == "--develop") options.develop = true;
        else if (option == "--help") arguments.help = true;
        else if (option == "--window") {
            auto size = value();
            // "540x960" is cut at the first x into 540 and 960. A second x stays in the height,
            // where Number refuses it.
            auto cross = size.find('x');
            if (cross == size.npos) throw std::runtime_error("--window takes a width and a height: 540x960");
            options.width = Number(std::string_view(size).substr(0, cross));
            options.height = Number(std::string_view(size).substr(cross + 1));
        } else throw std::runtime_error("there is no option " + option + "; --help lists them");
    }
    // Has to wait until all words are read, as a detail may come before the --battle or --run it
    // belongs to.
    ExpectWhatDetailsAreOf(arguments, given);
    // Seed, language and window size alone leave progress in the player's usual place. A folder
    // named by --data is kept in either case.
    bool isForDevelopers = !options.scene.empty() || !arguments.battle.empty() || !arguments.run.empty() ||
                           !arguments.script.empty() || options.headless || options.develop;
    if (isForDevelopers && options.data.empty()) options.data = Preferences::DefaultFolder() / "develop";
    return arguments;
}

template <class Starter> Starter& AddStarter(const Arguments& arguments) {
    auto& starter = Object::Create("Starter")->Add<Starter>();
    // The starter is made before the first scene opens, and would go with the old scene if it did
    // not survive the change.
    starter.GetObject().SurviveSceneChanges();
    starter.heroClass = arguments.heroClass;
    return starter;
}
void StartBattle(const Arguments& arguments) {
    auto& starter = AddStarter<BattleStarter>(arguments);
    starter.enemies = arguments.battle;
    starter.cards = arguments.cards;
    starter.perks = arguments.perks;
    starter.crowded = arguments.crowded;
    // The cast keeps the value, because Number lets nothing above the largest int through. Without
    // --seed the starter keeps its own default.
    if (arguments.options.seed) starter.seed = int(*arguments.options.seed);
    // Comes last, when all fields are filled; the same holds for a run.
    starter.Check();
}
void StartRun(const Arguments& arguments) {
    auto& starter = AddStarter<RunStarter>(arguments);
    starter.zone = arguments.run;
    starter.level = arguments.level;
    starter.map = arguments.map;
    starter.levelUp = arguments.levelUp;
    if (arguments.options.seed) starter.seed = std::to_string(*arguments.options.seed);
    starter.Check();
}

// Answers what RunScript answers, which main turns into the exit code. A file that cannot be
// opened throws instead.
bool PlayScript(const std::string& file) {
    if (file == "-") return RunScript(std::cin, "standard input");
    std::ifstream lines(file);
    if (!lines) throw std::runtime_error("cannot read " + file);
    return RunScript(lines, file);
}

void Open(const Arguments& arguments) {
    // Set before App::Open, so that it already holds while the game is set up.
    LocalizationManager::keepsTold = !arguments.options.locale.empty();
    try {
        App::Open(arguments.options, [&] {
            // The game is set up before a starter is added. If both a battle and a run were asked
            // for, the battle wins.
            auto firstScene = SetUpGame();
            if (!arguments.battle.empty()) StartBattle(arguments);
            else if (!arguments.run.empty()) StartRun(arguments);
            return firstScene;
        });
    } catch (const App::IsOpenElsewhere&) {
        // A headless start shows no message box, where nobody might be there to close it; the
        // exception goes on to the caller either way.
        if (!arguments.options.headless) Device::ShowMessage(Texts::Get("Popups", "already_open"));
        throw;
    } catch (const SaveFile::IsUnreadable& file) {
        auto text = Texts::Get("Popups", "progress_unreadable", {file.what()});
        if (!arguments.options.headless) Device::ShowMessage(text);
        // Thrown anew with the translated text, so that main prints the same words that the
        // message showed.
        throw std::runtime_error(text);
    }
}

} // namespace

// The exit code is 0 after a normal end, the help or a good script, and 1 after a script that
// failed or an exception caught here.
int main(int count, char** words) {
    try {
        auto arguments = Read(count, words);
        // Answered before Open, so that asking for help neither opens a window nor touches
        // progress.
        if (arguments.help) {
            std::cout << help;
            return 0;
        }
        Open(arguments);
        bool good = true;
        // A script takes the place of the frame loop; without one, frames run until RunFrame
        // answers false.
        if (!arguments.script.empty()) good = PlayScript(arguments.script);
        else
            while (App::RunFrame()) {}
        App::Close();
        return good ? 0 : 1;
    } catch (const std::exception& error) {
        std::cerr << "gelmark: " << error.what() << std::endl;
        return 1;
    }
}
