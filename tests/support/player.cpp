/*
 * Runs the game inside the test program, on a data folder made by the constructor and removed in
 * TearDown. Start ends a game that still runs, resets the state of the script commands and hooks
 * the log; errors then gather in one list until TakeErrors empties it or TearDown reports the rest
 * as failures. The folder outlives Quit and Kill, so a test can start again on what was saved.
 */
#include "support/player.h"

#include <unistd.h>

#include "city/city_manager.h"
#include "core/set_up_game.h"
#include "engine/draw/screen.h"
#include "engine/log.h"
#include "support/restless_player.h"

static std::filesystem::path NewFolder() {
    auto name = (std::filesystem::temp_directory_path() / "gelmark_XXXXXX").string();
    if (!mkdtemp(name.data())) throw std::runtime_error("no folder for the test's data");
    return name;
}

PlayerTest::PlayerTest() : data(NewFolder()) {
    options.data = data;
    options.headless = true;
    options.seed = 1;
    options.locale = "en";
}

void PlayerTest::Start(const std::string& scene) {
    options.scene = scene;
    CityManager::GameModeCameFrom = GameModeFrom::Story; // a new process wouldn't know of the last one
    Start(SetUpGame);
}

void PlayerTest::Start(const std::function<std::string()>& setUp) {
    if (running) Quit();
    *static_cast<ScriptedPlayer*>(this) = {};
    running = true;
    App::Open(options, [&] {
        auto first = setUp();
        // After the game, which may listen for its crash reports.
        gamesListener = Log::SetListener(nullptr);
        Log::SetListener([this](Log::Level level, std::string_view line) {
            if (level == Log::Level::Error) errors.emplace_back(line);
            if (gamesListener) gamesListener(level, line);
        });
        return first;
    });
}

void PlayerTest::End(void (*end)()) {
    // A second end does nothing, so TearDown can call Quit even when the test has already quit or
    // killed the game.
    if (!std::exchange(running, false)) return;
    end();
    Log::SetListener(gamesListener);
}
void PlayerTest::Quit() { End(App::Close); }
void PlayerTest::Kill() { End(App::Kill); }

void PlayerTest::PlayRestlessly(int seed, float seconds) {
    RestlessPlayer player(seed);
    player.Play(seconds);
    // Asked before the errors are taken, since the search plays on and may log some itself.
    bool isStuck = !Application::quitting && !player.FindsSomething();
    auto logged = TakeErrors();
    for (auto& error : logged) ADD_FAILURE() << "in the log: " << error;
    if (isStuck || !logged.empty())
        ADD_FAILURE() << (isStuck ? "nothing can be touched after" : "after") << " player " << seed << "\n"
                      << player.Story();
}

void PlayerTest::TearDown() {
    Quit();
    for (auto& error : errors) ADD_FAILURE() << "in the log: " << error;
    std::filesystem::remove_all(data);
}
