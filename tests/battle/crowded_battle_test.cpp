// The fullest battle there can be: what hangs over each fighter keeps clear of the others.
#include "battle/view/character_ui_view.h"
#include "battle/view/status_ui.h"
#include "devtools/battle_starter.h"
#include "engine/draw/screen.h"
#include "support/battle_player.h"

namespace {

struct Panel {
    std::string owner;
    std::vector<Rect> parts; // its bar and each of its icons
};

class CrowdedBattleTest : public BattlePlayerTest {
protected:
    void Crowd() {
        StartGame();
        auto& starter = Object::Create("Crowd")->Add<BattleStarter>();
        starter.GetObject().SurviveSceneChanges();
        starter.enemies = "MossSnail+PantryAnt+Aphid";
        starter.crowded = true;
        WaitFor([] { return BattleManager::Instance() && BattleManager::Instance()->Allies.size() == 3; });
    }

    static std::vector<Panel> Panels() {
        std::vector<Panel> panels;
        for (auto* enemy : BattleManager::Instance()->enemyBattleManager->EnemiesAlive()) {
            auto& panel = *enemy->UIView->statusUI;
            panels.push_back({enemy->CharacterName(), {panel.GetObject().GetRect()->WorldBounds()}});
            for (auto* icon : panel.status->Children()) panels.back().parts.push_back(icon->GetRect()->WorldBounds());
        }
        return panels;
    }

    static void ExpectClear() {
        auto panels = Panels();
        Rect screen{vec2(-1), Screen::Size() + 1.f};
        for (size_t i = 0; i < panels.size(); i++)
            for (auto& part : panels[i].parts) {
                EXPECT_TRUE(screen.Contains(part.min) && screen.Contains(part.max)) << panels[i].owner;
                for (size_t k = i + 1; k < panels.size(); k++)
                    for (auto& other : panels[k].parts)
                        EXPECT_FALSE(part.Overlaps(other)) << panels[i].owner << " and " << panels[k].owner;
            }
    }
};

TEST_F(CrowdedBattleTest, PanelsOfEnemiesStayApart) {
    for (auto [width, height] : {std::pair{1080, 2400}, {1536, 2048}, {720, 1280}}) {
        SCOPED_TRACE(width);
        options.width = width, options.height = height;
        Crowd();
        for (auto* enemy : BattleManager::Instance()->enemyBattleManager->EnemiesAlive()) {
            SCOPED_TRACE("in focus: " + enemy->CharacterName());
            BattleManager::Instance()->OnCharacterTapped(*enemy);
            Run(1.2f);
            EXPECT_GE(Panels()[0].parts.size(), 5u);
            ExpectClear();
        }
    }
}

} // namespace
