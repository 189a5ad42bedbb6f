// Plays the game in a test, with the commands of a script:
//
//     class ShopTest : public PlayerTest {};
//     TEST_F(ShopTest, SellsOnce) { Start(); Tap("\"Shop\""); Wait("ShopPanel"); ... }
//
// Each test has an empty data folder of its own. An error in the log fails it, unless it was
// taken by TakeErrors.
#pragma once

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/app.h"
#include "engine/log.h"
#include "engine/script/scripted_player.h"

class PlayerTest : public testing::Test, protected ScriptedPlayer {
protected:
    using ScriptedPlayer::Run;

    PlayerTest();
    void TearDown() override;

    // The game, or one scene or template of it; or a game made up by the test. On the data of the last start.
    void Start(const std::string& scene = "");
    void Start(const std::function<std::string()>& setUp);
    void Quit(); // as the player does it
    void Kill(); // as the phone does it, without a word

    // Lets a RestlessPlayer have it. The game must log no error and still be playable.
    void PlayRestlessly(int seed, float seconds);

    std::vector<std::string> TakeErrors() { return std::exchange(errors, {}); }

    const std::filesystem::path data; // the folder
    App::Options options;

private:
    void End(void (*end)());

    bool running = false;
    std::vector<std::string> errors;
    Log::Listener gamesListener;
};
