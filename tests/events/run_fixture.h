// A hero on the map of a run, for tests of what happens there.
#pragma once

#include "app/popup_manager.h"
#include "core/current_run.h"
#include "core/seed_manager.h"
#include "items/item_data.h"
#include "map/map.h"
#include "map/map_ui.h"
#include "map/option_popup.h"
#include "perks/powerups/power_up.h"
#include "support/battle_player.h"

class RunMapTest : public BattlePlayerTest {
protected:
    // On a new run, or on the one that was saved.
    void EnterMap(PlayerClass playerClass = PlayerClass::WARRIOR) {
        StartGame();
        auto hero = Game().CurrentPlayerState();
        Game().ContinueGame(hero ? hero : NewHero(playerClass), true);
        Wait("MapV2/Hud");
        Run(1.5f);
    }
    static PlayerState& Hero() { return ::Hero(); } // rather than that of a battle
    static MapTile& Tile() { return *Map::Instance()->currentPlayerTile; }

    // As when the hero arrives on such a tile.
    OptionPopup* OpenTileDialog(const std::string& name) {
        auto* popup = Map::Instance()->mapUI->OpenPopup(name);
        popup->Setup(Tile());
        for (auto& powerUp : Hero().baseStats.GetAllMapPowerUps()) powerUp->OnMapEventOptionSetup(*popup, Tile());
        Run(1);
        return popup;
    }
    static int CountItems(int id) {
        int count = 0;
        for (auto* grid : {Hero().currentInventory.get(), Hero().currentBackpack.get()})
            for (auto& item : grid->itemData) count += item.id == id;
        return count;
    }
};
