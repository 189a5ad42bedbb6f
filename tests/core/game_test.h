// The whole game in a test, from its start on, with saves and services of its own.
#pragma once

#include "core/account.h"
#include "core/current_run.h"
#include "core/save_manager.h"
#include "engine/frame.h"
#include "platform/local/local_network.h"
#include "support/player.h"
#include "tutorials/tutorial_manager.h"

class GameTest : public PlayerTest {
protected:
    GameTest() { TutorialManager::isOn = false; }
    ~GameTest() override {
        TutorialManager::isOn = true;
        LocalNetwork::Repair();
    }

    static SaveManager& Saves() { return *Game().saveManager; }

    // Starts the game and waits until it is ready to play; answers how long that took, 99 when it never was.
    float StartGame() {
        Start();
        for (double began = Clock::unscaledTime; Clock::unscaledTime < began + 60; Run(0.1f))
            if (Game().Initialized()) return float(Clock::unscaledTime - began);
        return 99;
    }

    // Into the city of an account that has finished the first lesson.
    void EnterCity(const std::function<void(GameState&)>& prepare = nullptr) {
        StartGame();
        Account().TutorialsCompleted = {1};
        Account().lastDailyRewardClaimTime = DateText(Calendar::UtcNow()); // no dialog opens by itself
        if (prepare) prepare(Account());
        Saves().SaveGameState();
        Tap("TapToStart");
        Wait("ShrinePanel");
        Run(1);
    }

    // What a test has said to be saved is written at the end of its frame.
    void Kill() {
        Frame::Step(0);
        PlayerTest::Kill();
    }

    static HeroRecord NewHero(PlayerClass playerClass = PlayerClass::WARRIOR) {
        auto hero = SaveManager::CreateStateData(*Game().GetDeravClass(playerClass));
        hero->zoneLevel = "Ruins_Easy";
        hero->currentMapData = "Map_Large_1";
        hero->GameSeed = "123";
        return hero;
    }
};
