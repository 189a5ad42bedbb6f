/*
 * Tests the living state of a hero against the record that is saved. Loading builds grids, perks,
 * modifiers and energies from the record's plain ids, and WriteObjects puts them back before the
 * save manager writes the text. The tests follow items and their metadata through this circle,
 * feed it damaged records, and check that copies, ended runs and arena builds stay apart from the
 * run itself.
 */
#include "core/player_state.h"

#include "battle/flow/victory_popup_data.h"
#include "classes/skill_activation_progress.h"
#include "core/content_fixture.h"
#include "core/live_scene.h"
#include "core/resources_manager.h"
#include "engine/json.h"
#include "items/item_data.h"
#include "items/item_scriptable.h"
#include "perks/modifiers/modifier.h"
#include "perks/powerups/perk.h"

namespace {

// Takes up a single cell, which the expected places below rely on.
constexpr int knife = 211;

class PlayerStateTest : public ContentTest {
protected:
    // Makes a hero with both grids filled row by row, three to a row: item 4 lies at (1, 1). Names
    // count from zero in each grid, so a test can tell which state an item found.
    static HeroRecord Hero(int inInventory, int inBackpack) {
        auto hero = std::make_shared<PlayerStateData>();
        hero->id = "hero";
        hero->Class = "THIEF";
        hero->currentStats.BaseMaxHp = hero->currentStats.CurrentHP = 30;
        auto fill = [&](auto& grid, int count, const std::string& name) {
            for (int i = 0; i < count; i++) {
                vec2 slot(i % 3, i / 3);
                grid.push_back(ItemSerializableData::Create(slot, knife));
                // Both grids put their states into this one list, and slots such as (0, 0) occur
                // in both. The order, inventory before backpack, is what tells them apart.
                hero->itemPersistantData.push_back({slot, 0, 0, name + std::to_string(i)});
            }
        };
        fill(hero->Inventory, inInventory, "held");
        fill(hero->backPack, inBackpack, "packed");
        return hero;
    }
    static std::shared_ptr<PlayerState> Load(const HeroRecord& hero) { return std::make_shared<PlayerState>(hero); }
    // Returns what the written text says, not what is still in memory. WriteObjects has to come
    // first, because the save manager sees just the record and not the live objects.
    static HeroRecord SaveAndLoad(const PlayerState& state) {
        state.WriteObjects();
        Saves().InitBaseState(state.record);
        Saves().WriteNow();
        auto hero = std::make_shared<PlayerStateData>();
        EXPECT_EQ(Readable::Whole, FromSaveText(Preferences::GetText(SaveManager::CHARACTER_SAVE_PATH), *hero));
        return hero;
    }
    // The slot must hold an item, since the state found is dereferenced unchecked.
    static std::string Metadata(const ItemData& grid, vec2 slot) { return grid.FindState(slot)->metadata; }
};

std::shared_ptr<ItemScriptable> ItemOfSize(vec2 size) {
    auto item = std::make_shared<ItemScriptable>();
    item->size = size;
    return item;
}

} // namespace

TEST_F(PlayerStateTest, FindsTheFirstFreePlaceColumnByColumn) {
    struct Case {
        std::vector<vec2> taken;
        vec2 size;
        std::optional<vec2> place;
    };
    for (auto& [taken, size, place] : std::vector<Case>{
             {{}, {1, 1}, vec2(0, 0)},
             {{{0, 0}}, {1, 1}, vec2(0, 1)},
             {{{0, 0}, {0, 1}}, {1, 1}, vec2(1, 0)},
             {{{0, 0}}, {2, 2}, vec2(1, 0)},
             {{{1, 0}}, {2, 2}, {}},
             {{}, {4, 1}, {}},
             {{}, {1, 3}, {}},
         }) {
        ItemData grid;
        // Three columns and two rows. With (0, 0) taken, a single cell goes below it to (0, 1),
        // while a 2 by 2 item needs both rows and starts in column 1. With (1, 0) taken, both
        // possible starts of such an item would cover column 1, so it has no place.
        grid.inventoryGridsize = {3, 2};
        for (auto slot : taken) grid.AddItem(ItemSerializableData::Create(slot, knife));
        // A value no search can return, to show that a failed search leaves the slot untouched.
        vec2 slot(-1, -1);
        EXPECT_EQ(place.has_value(), PlayerState::CheckIfCanAddItem(*ItemOfSize(size), grid, slot));
        EXPECT_EQ(place.value_or(vec2(-1, -1)), slot);
    }
}

TEST_F(PlayerStateTest, PutsItemsIntoTheBackpackOnceTheInventoryIsFull) {
    // Six items fill the inventory and eight leave one cell of the backpack, (2, 2). The first
    // item added takes it, and the next is refused without changing anything.
    auto state = Load(Hero(6, 8));
    auto item = state->currentInventory->itemData[0].itemInfo;
    EXPECT_TRUE(state->AddItem(*item, false, false, "the last one"));
    EXPECT_EQ("the last one", Metadata(*state->currentBackpack, {2, 2}));
    EXPECT_FALSE(state->AddItem(*item, false, false));
    EXPECT_EQ(9u, state->currentBackpack->itemData.size());
}

TEST_F(PlayerStateTest, GoesOnAfterASaveWhereItWas) {
    auto hero = Saves().playerStateData = Hero(2, 1);
    auto perk = Registry().AllPerks[0]->ID, other = Registry().AllPerks[1]->ID;
    // The id -5 below belongs to no perk; loading passes over it and keeps the order of the
    // others.
    hero->CurrentPerks = {perk, -5, other};
    hero->Gold = 12.5f;
    hero->ItemPriorityOrder = {{1, 0}, {0, 0}};
    hero->skillActivationProgress = {3, 5, false};
    hero->FilledShops["Ruins_Easy1"] = 4;

    auto state = Load(hero);
    EXPECT_EQ("held1", Metadata(*state->currentInventory, {1, 0}));
    EXPECT_EQ("packed0", Metadata(*state->currentBackpack, {0, 0}));
    EXPECT_EQ(2u, state->baseStats.allCurrentPerks.size()); // the game doesn't know the third
    state->FilledShops["Ruins_Easy2"] = 7;
    state->ShopData = ShopData{{knife}};
    // Slots (0, 0) and (1, 0) are taken, so the search by columns puts this item at (0, 1).
    state->AddItem(*state->currentInventory->itemData[0].itemInfo, false, false, "new");

    auto saved = SaveAndLoad(*state);
    EXPECT_EQ((std::vector{perk, other}), saved->CurrentPerks);
    EXPECT_EQ(12.5f, saved->Gold);
    EXPECT_EQ(hero->ItemPriorityOrder, saved->ItemPriorityOrder);
    EXPECT_EQ(3, saved->skillActivationProgress.currentDamageProgress);
    EXPECT_EQ(7, saved->FilledShops["Ruins_Easy2"]);
    EXPECT_EQ(std::vector{knife}, saved->ShopData->allItemIDs);
    auto again = Load(saved);
    EXPECT_EQ("new", Metadata(*again->currentInventory, {0, 1}));
    // The new item's state must have been written before those of the backpack, or this item would
    // come back with the wrong one.
    EXPECT_EQ("packed0", Metadata(*again->currentBackpack, {0, 0}));
}

TEST_F(PlayerStateTest, LoadsItemsThatHaveNoStateOfTheirOwn) {
    auto hero = Hero(2, 1);
    // Keeps the state of the first item alone; the others must load with an empty one instead of
    // failing.
    hero->itemPersistantData.resize(1);
    auto state = Load(hero);
    EXPECT_EQ("held0", Metadata(*state->currentInventory, {0, 0}));
    EXPECT_EQ("", Metadata(*state->currentInventory, {1, 0}));
    EXPECT_EQ("", Metadata(*state->currentBackpack, {0, 0}));
}

// No single wrong value may keep anybody from playing.
TEST_F(PlayerStateTest, PlaysOnWithWhateverARecordSays) {
    auto hero = Hero(2, 1);
    // 77 is no energy of the game and is left out of the deck, the red one stays.
    hero->currentStats.EnergyDeckStored = {EnergyType(77), EnergyType::RedEnergy};
    EXPECT_EQ(1u, Load(hero)->EnergyDeck.size());

    hero->CurrentPerks = {Registry().AllPerks[0]->ID};
    auto whole = Json::parse(ToSaveText(*hero));
    for (auto& [key, value] : whole.items())
        for (auto* wrong :
             {"-1", "99999999", "\"nonsense\"", "[99,-1]", "{}", "[{}]", R"({"EnergyDeckStored":[99]})"}) {
            // Damages one field at a time, so a failure names the field and the value that caused
            // it. How much could be read doesn't matter here, just that the result loads.
            auto damaged = whole;
            damaged[key] = Json::parse(wrong);
            auto read = std::make_shared<PlayerStateData>();
            FromSaveText(damaged.dump(), *read);
            EXPECT_NO_THROW(Load(read)) << key << " is " << wrong;
        }
}

TEST_F(PlayerStateTest, KeepsThePerksOfCursesOutOfTheRecord) {
    auto hero = Saves().playerStateData = Hero(0, 0);
    auto giving = std::find_if(Registry().AllModifiers.begin(), Registry().AllModifiers.end(), [](auto& modifier) {
        auto battle = std::dynamic_pointer_cast<const BattleModifier>(modifier);
        return battle && !battle->perksToApplyToAllies.empty();
    });
    // Without this stop, the lines below would dereference the end of the list if no modifier gave
    // perks to allies.
    ASSERT_NE(Registry().AllModifiers.end(), giving);
    hero->CurrentModifiers = {(*giving)->ID};
    auto state = Load(hero);
    EXPECT_FALSE(state->baseStats.temporalPerks.empty());
    // The record keeps the modifier's id, from which loading makes its perks again. Were they
    // saved as well, the hero would have them twice after the next load.
    EXPECT_TRUE(SaveAndLoad(*state)->CurrentPerks.empty());

    state->AddModifier((*giving)->ID);
    EXPECT_EQ(2u, state->AllModifiers.size());
    state->AddModifier(-7);
    // The same modifier was there twice and the unknown -7 was never taken in, so removing this
    // one id empties the list, and the record's list with it.
    state->RemoveModifier((*giving)->ID);
    EXPECT_TRUE(state->AllModifiers.empty());
    EXPECT_TRUE(hero->CurrentModifiers.empty());
}

TEST_F(PlayerStateTest, ExtraGoldOnlyComesOnTopOfGold) {
    LiveScene map(LiveScene::Kind::Map);
    auto hero = Saves().playerStateData = Hero(0, 0);
    auto state = Game().playerState = Load(hero);
    auto& wood = ResourcesManager::Instance()->woodDefinition;
    // With no gold to begin with, the extra 5 are not paid. The second call pays 10 + 5, and the
    // wood of both calls adds up to 5.
    state->AddResources({{wood, 3}}, 0, 5, false);
    EXPECT_EQ(0, hero->Gold);
    state->AddResources({{wood, 2}}, 10, 5, false);
    EXPECT_EQ(15, hero->Gold);
    EXPECT_EQ(5, hero->resources.GetAmount(*wood));
}

TEST_F(PlayerStateTest, CopiesDontTouchTheirOriginal) {
    auto state = Load(Hero(1, 0));
    auto copy = PlayerState::CloneFrom(*state);
    // Touches the grid, the skill progress and the stats in turn, since any part still shared with
    // the original would show the change there.
    copy->currentInventory->FindState({0, 0})->currentUses = 2;
    copy->skillProgress->maxDamageProgress = 9;
    copy->baseStats.CurrentHP = 1;
    copy->RemoveItem({0, 0}, true);
    EXPECT_EQ(0, state->currentInventory->FindState({0, 0})->currentUses);
    EXPECT_EQ(0, state->skillProgress->maxDamageProgress);
    EXPECT_EQ(30, state->baseStats.CurrentHP);

    state->OverrideState(*copy); // a battle's outcome
    EXPECT_EQ(1, state->baseStats.CurrentHP);
    EXPECT_TRUE(state->currentInventory->itemData.empty());
}

TEST_F(PlayerStateTest, KeepsQuietOnceTheRunHasEnded) {
    Game().SetupState(Hero(1, 0));
    Saves().ResetPlayerState();
    // A save that comes after the reset must not bring the ended run back.
    Game().SavePlayerState();
    EXPECT_FALSE(Saves().playerStateData);
}

TEST_F(PlayerStateTest, SavedHeroesTakeItemsWithoutMixingUpWhatTheyRemember) {
    auto hero = Hero(1, 1);
    auto item = Hero(1, 0)->Inventory[0].itemInfo;
    EXPECT_TRUE(hero->AddItem(*item, {{}, 0, 3, "pet"}));
    auto state = Load(hero);
    // The state is filed under the slot the item was given, not under the empty one passed in, and
    // it goes before the state of the backpack's item.
    EXPECT_EQ("pet", Metadata(*state->currentInventory, {0, 1}));
    EXPECT_EQ(0, state->currentInventory->FindState({0, 1})->currentUses);
    EXPECT_EQ("packed0", Metadata(*state->currentBackpack, {0, 0}));

    auto full = Hero(6, 9);
    EXPECT_FALSE(full->AddItem(*item, {}));
    // A refused item must leave no state behind: 6 + 9 stay 15, or every later state would belong
    // to the wrong item.
    EXPECT_EQ(15u, full->itemPersistantData.size());
}

TEST_F(PlayerStateTest, TheArenaRemembersTheLastThreeBuildsOfARound) {
    auto build = [](const char* id) {
        auto data = std::make_shared<ArenaPlayerStateData>();
        data->id = id;
        data->Class = "BARD";
        return data;
    };
    auto ids = [&] {
        std::string text;
        for (auto& memento : Account().arenaRoundEnemies.arenaRoundMementos.at(2).mementos)
            text += memento ? memento->id : "-";
        return text;
    };
    std::vector<std::string> seen;
    for (auto* id : {"a", "b", "c", "d", "e"}) {
        Saves().AddEnemyPlayerDataRound(build(id), 2);
        seen.push_back(ids());
    }
    // Free places fill from the left. Once all three are taken, a new build goes to the front and
    // the last one falls out: "abc" and d give "dab".
    EXPECT_EQ((std::vector<std::string>{"a--", "ab-", "abc", "dab", "eda"}), seen);
}

TEST_F(PlayerStateTest, AnArenaBuildFightsAsItWasSaved) {
    auto hero = Hero(2, 1);
    hero->currentStats.Level = 4;
    hero->currentStats.EnergyDeckStored = {EnergyType::RedEnergy};
    ArenaPlayerStateData build;
    build.OverrideState(*hero);
    PlayerState state;
    state.LoadState(build);
    EXPECT_EQ(4, state.baseStats.Level);
    EXPECT_EQ(1u, state.EnergyDeck.size());
    EXPECT_EQ(2u, state.currentInventory->itemData.size());
    // A build carries the inventory into the fight but not the backpack.
    EXPECT_TRUE(state.currentBackpack->itemData.empty());
    // The hero's record sets no skill progress, so this maximum must have been filled in on the
    // way.
    EXPECT_GT(state.skillProgress->maxDamageProgress, 0);

    build.Class = "PLUMBER"; // a stranger's record may say anything
    EXPECT_THROW(state.LoadState(build), std::exception);
}
