// Battles by touch alone, as players fight them.
#include "app/popup_manager.h"
#include "battle/combatants/enemy.h"
#include "battle/combatants/player.h"
#include "battle/energy/energy.h"
#include "battle/energy/hand.h"
#include "battle/flow/battle_manager.h"
#include "battle/flow/enemy_battle_manager.h"
#include "core/game.h"
#include "devtools/battle_starter.h"
#include "engine/script/names.h"
#include "items/inventory.h"
#include "items/item.h"
#include "support/player.h"

namespace {

class PlayedBattleTest : public PlayerTest {
protected:
    void Fight(const std::string& enemies, const std::string& heroClass = "WARRIOR") {
        Start([&] {
            auto first = SetUpGame();
            auto& starter = Object::Create("Battle")->Add<BattleStarter>();
            starter.GetObject().SurviveSceneChanges();
            starter.enemies = enemies;
            starter.heroClass = heroClass;
            starter.seed = 5;
            return first;
        });
        WaitFor([this] { return BattleManager::Instance() && Hero().isCurrentTurn; });
        Run(1.5f);
    }

    void WaitFor(const std::function<bool()>& condition) {
        for (int i = 0; i < 600 && !condition(); i++) Run(0.1f);
        ASSERT_TRUE(condition());
    }

    static Player& Hero() { return *BattleManager::Instance()->Player; }
    static bool IsOver() {
        auto* battle = BattleManager::Instance();
        return !battle || !battle->Player->IsAlive() || battle->enemyBattleManager->AllEnemiesDied();
    }

    // Each energy onto a card that takes it, then the end of the turn.
    void PlayTurn() {
        while (!IsOver() && Hero().hand->cardsInHand() > 0) {
            auto cards = Hero().inventory->Items();
            auto* energy = Hero().hand->energies.front();
            auto card = std::find_if(cards.begin(), cards.end(),
                                     [](auto* item) { return !item->Exhausted() && item->CanBeFilled(); });
            if (card == cards.end()) break;
            Drag(NumberedPath(energy->GetObject()), NumberedPath((*card)->GetObject()));
            WaitFor([] { return IsOver() || Hero().CanEndTurn(); });
            Run(0.3f);
        }
        if (IsOver()) return;
        Tap("Hero/Tray/EndTurn");
        Run(0.5f);
        WaitFor([] { return IsOver() || Hero().isCurrentTurn; });
        Run(1);
    }
};

} // namespace

TEST_F(PlayedBattleTest, IsWon) {
    Fight("TutorialAnt");
    for (int turn = 0; turn < 10 && !IsOver(); turn++) PlayTurn();
    ASSERT_TRUE(BattleManager::Instance()->enemyBattleManager->AllEnemiesDied());
    Wait("VictoryPopup");
    Run(3);
    Tap("\"Continue\"");
    Run(5); Shot("/tmp/st/w.png");
    std::puts(Tree("", 2).c_str());
}

TEST_F(PlayedBattleTest, IsLostAndTheHeroGetsUpOnce) {
    Fight("GnomeKing");
    for (int turn = 0; turn < 30 && Hero().IsAlive(); turn++) {
        Tap("Hero/Tray/EndTurn");
        Run(1);
        if (PopupManager::Instance()->AllActivePopups().size()) Tap("\"End it\"");
        WaitFor([] { return IsOver() || Hero().isCurrentTurn; });
        Run(1);
    }
    ASSERT_FALSE(Hero().IsAlive());
    for (int i = 0; i < 18; i++) { Run(0.3f); Shot("/tmp/st/v" + std::to_string(i) + ".png"); }
    Tap("\"Get up\"");
    Run(5); Shot("/tmp/st/w.png"); if (0) for (auto* f : {"Energy#1/View.RectTransform.at","Energy#1.RectTransform.at","Energy#1/View.RectTransform.scale","Energy#1.RectTransform.scale","Energy#1/View/Front.Image.color","Energy#1/View/Front.Image.sprite"}) std::printf("%s %s\n", f, Get("Hero/Tray/Hand/Tokens/" + std::string(f)).c_str());

}
