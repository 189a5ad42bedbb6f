// Pets and captured souls that follow their item into battle.
#include "items/item_passive.h"

#include "battle/battle_fixture.h"
#include "battle/combatants/enemy.h"
#include "battle/combatants/player.h"
#include "core/game_state.h"
#include "core/save_manager.h"
#include "items/inventory.h"
#include "items/item_data.h"

namespace {

constexpr int bat = 311, cat = 312, soul = 302;

class ItemPassives : public BattleTest {
protected:
    ItemPassives() {
        Game().saveManager = std::make_unique<SaveManager>();
        // The state is put into the save manager before the registry is created and before a
        // battle begins.
        Game().saveManager->GameState = SaveManager::GetNewGameState(); // where the armory's gifts to pets stand
        Object::Instantiate("Registry");
    }

    // A battle of a hero with these items, of which the first one remembers something.
    void Begin(const std::vector<int>& items, const std::string& metadata = "", int mostAllies = 2) {
        // The hero is finished before the battle is set up, because allies join as it starts. The
        // ally limit and the memory would come too late afterwards.
        auto hero = MakeHero(items);
        hero->baseStats.BaseAllyCount = mostAllies;
        // The memory belongs to the first item in the list, so a test that needs one has to name
        // that item first. Empty metadata leaves the item's own state untouched.
        if (!metadata.empty()) hero->currentInventory->allPersistantItemData[0]->metadata = metadata;
        SetUpBattle(hero, Meet({"TeddyBaron"}));
    }
    std::vector<std::string> Allies() {
        std::vector<std::string> names;
        for (auto* ally : Hero().Allies) names.push_back(ally->CharacterName());
        return names;
    }
};

} // namespace

TEST_F(ItemPassives, PetsComeAsLongAsThereIsRoom) {
    Begin({knife, bat, cat}, "", 1);
    // The limit is 1 and the bat stands before the cat, so the bat takes the place. The knife
    // before them uses none.
    EXPECT_EQ(Allies(), std::vector<std::string>{"bat"});
}

TEST_F(ItemPassives, ADeadPetStaysAtHome) {
    Begin({bat, cat}, R"({"IsDead": true})");
    // The dead bat takes no place from the cat.
    EXPECT_EQ(Allies(), std::vector<std::string>{"cat"});
}

TEST_F(ItemPassives, TheItemGoesWithItsAlly) {
    Begin({bat, knife});
    Hero().Allies.at(0)->Kill();
    // The item has to leave both the cards in battle and the saved grid. If it stayed in the grid,
    // the dead ally's item would still be owned after the battle.
    EXPECT_EQ(Hero().inventory->Items().size(), 1u);
    EXPECT_EQ(Hero().inventory->data->itemData.size(), 1u);
}

TEST_F(ItemPassives, ASoulFightsAsStrongAsItWasCaught) {
    // The memory names the monster, its zone and the level at which it was caught, and the ally
    // has to start with that level 3.
    Begin({soul, knife}, R"({"MonsterID": "MossSnail", "ZoneID": "Ruins_Easy", "CapturedLevel": 3})");
    ASSERT_EQ(Allies(), std::vector<std::string>{"MossSnail"});
    EXPECT_EQ(Hero().Allies[0]->currentStats->Level, 3);
}

TEST_F(ItemPassives, ASoulWithoutMemoryIsNobody) {
    // Without metadata there is no monster to look up, and the battle must start without an ally.
    Begin({soul, knife});
    EXPECT_TRUE(Allies().empty());
}
