// The game's own definitions and an account, without a scene.
#pragma once

#include <gtest/gtest.h>

#include "core/asset_data_manager.h"
#include "core/game_manager.h"
#include "core/game_state.h"
#include "core/save_manager.h"
#include "core/seed_manager.h"
#include "engine/assets.h"
#include "engine/frame.h"
#include "engine/storage/preferences.h"

class ContentTest : public testing::Test {
protected:
    // The order matters: Game() needs the GameManager added before it, and the account needs the
    // save manager. The registry comes last, when folders, services and account are in place.
    ContentTest() {
        Preferences::Open({});
        Scenes::SetAssets(AssetFolder());
        Definitions::SetRoot(AssetFolder() / "data");
        auto& services = *Object::Create("Services");
        services.Add<SeedManager>();
        services.Add<GameManager>().SetEnabled(false); // without its start, which looks for saves and servers
        Game().saveManager = std::make_unique<SaveManager>();
        Saves().GameState = SaveManager::GetNewGameState();
        Object::Instantiate("Registry");
    }
    ~ContentTest() override {
        Frame::End();
        // Opening with no folder starts empty, so nothing stored here reaches the next test.
        Preferences::Open({});
    }

    // These accessors dereference without a check, so they may be used only after the constructor
    // has set up what they return.
    static SaveManager& Saves() { return *Game().saveManager; }
    static GameState& Account() { return *Saves().GameState; }
    static AssetDataManager& Registry() { return *AssetDataManager::Instance(); }
};
