// Every screen bears the clumsiest player.
#include "battle/flow/time_manager.h"
#include "core/asset_data_manager.h"
#include "core/game_state.h"
#include "engine/storage/preferences.h"
#include "support/battle_player.h"
#include "support/restless_player.h"

namespace {

class EveryScreenTest : public BattlePlayerTest {
protected:
    void PlayRestlessly(int number, float seconds) {
        RestlessPlayer player(number);
        player.Play(seconds);
        bool isStuck = !Application::quitting && !player.FindsSomething();
        auto errors = TakeErrors();
        for (auto& error : errors) ADD_FAILURE() << "in the log: " << error;
        if (isStuck || !errors.empty())
            ADD_FAILURE() << (isStuck ? "nothing can be touched after" : "after") << " player " << number << "\n"
                          << player.Story();
    }
};

} // namespace

TEST_F(EveryScreenTest, TheTitleFromItsFirstMomentOn) {
    for (int number : {1, 2, 3}) {
        Start();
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
    int number = 0;
    for (int fast : {0, 1}) {
        Fight({"MouseThief", "CandleStub"});
        Account().TownHallUpgrades.PurchasedUpgrades.push_back(38614); // that makes battles faster
        Preferences::SetInt(DoubleSpeedButton::DOUBLE_SPEED_ACTIVE_KEY, fast);
        TimeManager::SetupBattleSpeed();
        PlayRestlessly(++number, 40);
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
        hero->GameSeed = std::to_string(++number);
        hero->Gold = 500;
        Game().ContinueGame(hero, true);
        Wait("MapV2/Hud");
        for (int part = 0; part < 3 && !HasFailure(); part++) {
            PlayRestlessly(10 * number + part, 20);
            if (Application::quitting) break;
            if (!BattleManager::Instance()) continue;
            for (auto* enemy : BattleManager::Instance()->enemyBattleManager->EnemiesAlive())
                enemy->CalculateAndApplyDamage(10000, Element::normal, false, true, false);
        }
    }
}
