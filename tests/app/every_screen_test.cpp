// Every screen bears the clumsiest player.
#include "battle/flow/time_manager.h"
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
    for (auto* scene : {"ArenaItems", "Credits"}) {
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
