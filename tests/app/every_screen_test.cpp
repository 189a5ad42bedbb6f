// Every screen bears the clumsiest player.
#include "battle/flow/time_manager.h"
#include "core/asset_data_manager.h"
#include "core/game_state.h"
#include "core/player_state_data.h"
#include "engine/memory.h"
#include "engine/storage/preferences.h"
#include "events/event_run.h"
#include "events/map_event_asset.h"
#include "map/map.h"
#include "map/map_ui.h"
#include "map/option_popup.h"
#include "support/battle_player.h"
#include "support/restless_player.h"

namespace {

class EveryScreenTest : public BattlePlayerTest {
protected:
    // Leaves the hero with choices and rewards of many kinds still open, so that a run starts with
    // them waiting instead of having to earn them by play.
    static void OweEverything(PlayerStateData& hero) {
        hero.pendingLevelUpSelectionCount = 1;
        hero.PendingPickPerkOptions = {1101, 1102};
        // The one modifier to be removed below needs one that the hero has.
        hero.CurrentModifiers = {5012};
        hero.pendingModifiersToRemove = 1;
        hero.PendingModifiersToSelect = {5001, 5051};
        hero.pendingBattleItemRewardItemIDs = {104, 113};
        hero.noSpacePendingItem = 115;
        hero.pendingPerkSmithsHammerUpgradePopupCount = 1;
    }
    // Needs a running battle; the caller checks for one first.
    static void WinBattle() {
        for (auto* enemy : BattleManager::Instance()->enemyBattleManager->EnemiesAlive())
            enemy->CalculateAndApplyDamage(10000, Element::normal, false, true, false);
    }
    // A stop of the map, or one of its stories, however far the hero has come.
    static void StumbleInto(int number) {
        auto* map = Map::Instance();
        // With no map or tile, a dialog already open or input blocked, this does nothing, so
        // callers may try at any moment.
        if (!map || !map->currentPlayerTile || PopupManager::Instance()->ArePopupsOpen() || map->BlockInput) return;
        const char* stops[]{"ShopPopup", "RestPopup", "ChestPopup", "AscendedChestPopup", "RestCursedPopup"};
        // Odd numbers open a stop and even ones a story. For 7 the index is 7 / 2 % 5 = 3, the
        // AscendedChestPopup.
        if (number % 2) return map->mapUI->OpenPopup(stops[number / 2 % 5])->Setup(*map->currentPlayerTile);
        std::vector<Shared<MapEventAsset>> events;
        for (auto& zone : AssetDataManager::Instance()->MapEventsByZone)
            events.insert(events.end(), zone.mapEventAssets.begin(), zone.mapEventAssets.end());
        // The factor spreads neighbouring numbers over the list: of 100 stories, 2 would open
        // number 74 and 4 number 48.
        EventRun::OpenEvent(*events[size_t(number) * 37 % events.size()]);
    }
};

} // namespace

TEST_F(EveryScreenTest, TheTitleFromItsFirstMomentOn) {
    for (int number : {1, 2, 3}) {
        Start();
        // No wait after Start, so the playing begins while the title may still be coming up.
        PlayRestlessly(number, 9);
    }
}

TEST_F(EveryScreenTest, ScreensThatStandByThemselves) {
    for (auto* scene : {"Credits", "ArenaItems"}) {
        SCOPED_TRACE(scene);
        Start(scene);
        PlayRestlessly(1, 5);
    }
}

TEST_F(EveryScreenTest, Battles) {
    // The generator lives in the lambda, hence mutable: each call draws on from the last one, and
    // the same player number gives the same enemies in the same order. An enemy may be drawn
    // twice.
    auto meetOthers = [random = SeededRandom(RestlessPlayer::Number())]() mutable {
        std::vector<std::string> names;
        auto all = Definitions::Folder<EnemyAIBase>("Enemies");
        for (int i = 0; i < 3; i++) names.push_back(all[size_t(random.Next(int(all.size())))]->name);
        return names;
    };
    // Without a player number there are two short fights against fixed enemies; with one there are
    // 16 against drawn ones.
    int number = 0, fights = RestlessPlayer::Number() ? 16 : 2;
    while (number < fights) {
        // In the long form the class follows the number, so fights 10 to 15 use the values 0 to 5
        // again. NONE can't fight and becomes a warrior.
        auto heroClass = PlayerClass(fights > 2 ? number % 10 : 0);
        if (heroClass == PlayerClass::NONE) heroClass = PlayerClass::WARRIOR;
        auto enemies = fights > 2 ? meetOthers() : std::vector<std::string>{"MouseThief", "CandleStub"};
        SCOPED_TRACE(enemies[0] + " " + enemies.back());
        Fight(enemies, false, heroClass, number % 3);
        Account().TownHallUpgrades.PurchasedUpgrades.push_back(38614); // that makes battles faster
        Preferences::SetInt(DoubleSpeedButton::DOUBLE_SPEED_ACTIVE_KEY, number % 2);
        // Called by hand because the upgrade and the setting were written only after Fight.
        TimeManager::SetupBattleSpeed();
        PlayRestlessly(++number, 40);
        // The play before may have ended the battle, so a missing or decided battle ends the wait
        // as well as the hero's turn.
        WaitFor([] { // nobody's turn lasts for ever
            auto* battle = BattleManager::Instance();
            return !battle || Hero().isCurrentTurn || BattleManager::IsHeldUp() ||
                   battle->GetOutcome() != BattleManager::Outcome::None;
        });
    }
}

// On a run of any class in any land, on into the city and to the next one; helped along where fights take too long.
TEST_F(EveryScreenTest, RunsAndWhatComesAfterThem) {
    const std::pair<PlayerClass, const char*> runs[]{
        {PlayerClass::WARRIOR, "Ruins_Easy"},    {PlayerClass::THIEF, "Patch_Medium"},
        {PlayerClass::SORCERER, "Cellar_Hard"},  {PlayerClass::ALCHEMIST, "Kitchen_Easy"},
        {PlayerClass::BERSERKER, "Loft_Medium"}, {PlayerClass::BARD, "Waterworks_Hard"},
        {PlayerClass::PALADIN, "Ruins_Hard"},    {PlayerClass::NECROMANCER, "Kitchen_Hard"},
    };
    int number = 0;
    for (auto& [heroClass, zone] : runs) {
        SCOPED_TRACE(zone);
        StartGame();
        auto hero = NewHero(heroClass);
        hero->zoneLevel = zone;
        // The number is raised here, so seeds run from "1" to "8" and the odd runs, beginning with
        // the first, carry the open choices.
        hero->GameSeed = std::to_string(++number);
        hero->Gold = 500;
        if (number % 2) OweEverything(*hero);
        Game().ContinueGame(hero, true);
        Wait("MapV2/Hud");
        for (int part = 0; part < 3 && !HasFailure(); part++) {
            // With three parts a run, 10 * number + part is different for each part of each run,
            // such as 32 for the last part of the third.
            PlayRestlessly(10 * number + part, 20);
            // The restless player can also leave the game, and then there is nothing left to help
            // along.
            if (Application::quitting) break;
            // The sum for StumbleInto goes from 3 to 26 over the eight runs; the 24 for each
            // player number moves it on to 27 to 50, so no value comes twice.
            if (BattleManager::Instance()) WinBattle();
            else StumbleInto(3 * number + part + 24 * RestlessPlayer::Number());
        }
    }
}

// From the city onto a map, into a battle and back, again and again.
TEST_F(EveryScreenTest, ALongEveningLeavesNothingBehind) {
    StartGame();
    Account().TutorialsCompleted = {1};
    auto count = [] {
        int all = 0;
        // A lambda can't name itself, so it gets itself as its first argument to walk down the
        // children.
        auto add = [&](auto& self, const Object& object) -> void {
            all++;
            for (auto& child : object.ChildList()) self(self, *child);
        };
        for (auto* root : Scenes::Roots()) add(add, *root);
        return all;
    };
    int objects = 0, rounds = RestlessPlayer::Number() ? 200 : 8;
    size_t memory = 0;
    for (int round = 0; round < rounds; round++) {
        Game().ContinueGame(NewHero(), true);
        Wait("MapV2/Hud");
        Run(1);
        // Set before StartBattle, which is given no enemies of its own.
        Game().EncounterData = Meet({"MouseThief", "CandleStub"}, false);
        Game().StartBattle();
        WaitFor([] { return BattleManager::Instance() && Hero().isCurrentTurn; });
        PlayTurn();
        Run(1);
        Game().GoToCity();
        Wait("ShrinePanel");
        Run(2);
        // Measured halfway, in the city as at the end, so that what is loaded once and kept is
        // already counted. The rounds after it may add no objects and less than 500,000 to the
        // memory.
        if (round == rounds / 2) objects = count(), memory = Memory::InUse();
    }
    EXPECT_LE(count(), objects);
    EXPECT_LT(Memory::InUse(), memory + 500'000);
}
