// The fullest battle there can be: what hangs over each fighter keeps clear of the others.
#include "battle/flow/spawn_position.h"
#include "battle/view/battle_character_view.h"
#include "battle/view/character_ui_view.h"
#include "battle/view/status_counter_ui.h"
#include "battle/view/status_ui.h"
#include "devtools/battle_starter.h"
#include "engine/draw/camera.h"
#include "engine/draw/screen.h"
#include "engine/draw/sprite_renderer.h"
#include "engine/ui/label.h"
#include "items/item_scriptable.h"
#include "support/battle_player.h"

namespace {

// The parts are kept apart instead of being joined into one rectangle, which would also cover the
// gaps between them and report overlaps that nobody sees.
struct Panel {
    std::string owner;
    std::vector<Rect> parts; // its bar, heart and shield, and each of its icons
};

class CrowdedBattleTest : public BattlePlayerTest {
protected:
    void Crowd(const char* enemies) {
        StartGame();
        auto& starter = Object::Create("Crowd")->Add<BattleStarter>();
        // The battle opens in another scene, and the starter has to live through the change to
        // bring it about.
        starter.GetObject().SurviveSceneChanges();
        starter.enemies = enemies;
        starter.crowded = true;
        // Three allies are the hero and two friends, a full side. The turn is awaited after that,
        // and then the panels get time to settle.
        WaitFor([] { return BattleManager::Instance() && BattleManager::Instance()->Allies.size() == 3; });
        WaitFor([] { return Hero().isCurrentTurn; });
        Run(2);
    }

    static std::vector<Panel> Panels() {
        std::vector<Panel> panels;
        for (auto* enemy : BattleManager::Instance()->enemyBattleManager->EnemiesAlive()) {
            auto& panel = *enemy->UIView->statusUI;
            panels.push_back({enemy->CharacterName(), {panel.GetObject().GetRect()->WorldBounds()}});
            for (auto* badge : {"Bar/Heart", "Bar/Shield"})
                panels.back().parts.push_back(panel.GetObject().Find(badge)->GetRect()->WorldBounds());
            // Icons that are switched off still hang in the tree and are left out, as they cover
            // nothing on the screen.
            for (auto* icon : panel.status->Children())
                if (icon->IsActive()) panels.back().parts.push_back(icon->GetRect()->WorldBounds());
        }
        return panels;
    }

    static void ExpectClear() {
        auto panels = Panels();
        // One pixel wider on each side, so that rounding at the edge doesn't count as leaving the
        // screen.
        Rect screen{vec2(-1), Screen::Size() + 1.f};
        for (size_t i = 0; i < panels.size(); i++)
            for (auto& part : panels[i].parts) {
                // A part without width would overlap nothing and pass unnoticed.
                EXPECT_GT(part.Size().x, 0) << panels[i].owner;
                EXPECT_TRUE(screen.Contains(part.min) && screen.Contains(part.max)) << panels[i].owner;
                // Starts behind the current panel, so each pair is compared once and the parts of
                // one panel may touch each other.
                for (size_t k = i + 1; k < panels.size(); k++)
                    for (auto& other : panels[k].parts)
                        EXPECT_FALSE(part.Overlaps(other)) << panels[i].owner << " and " << panels[k].owner;
            }
    }
};

TEST_F(CrowdedBattleTest, PanelsOfEnemiesStayApart) {
    auto *mixed = "MossSnail+PantryAnt+Aphid", *low = "MossSnail+Woodlouse+Aphid"; // whose bars are on one level
    auto* boss = "GnomeKing+PantryAnt+Aphid";
    std::tuple<int, int, const char*> fights[]{
        {1080, 2400, mixed}, {1536, 2048, mixed}, {720, 1280, mixed}, {1080, 1920, low}, {1080, 1920, boss}};
    for (auto [width, height, enemies] : fights) {
        SCOPED_TRACE(std::to_string(width) + " " + enemies);
        // Set before Crowd, which starts the game at this size.
        options.width = width, options.height = height;
        Crowd(enemies);
        auto foes = BattleManager::Instance()->enemyBattleManager->EnemiesAlive();
        // Gives each enemy a shield, so that the panels are measured with their shield badges in
        // use.
        for (auto* enemy : foes) enemy->UpdateShield(100, 1);
        std::ranges::reverse(foes); // a tap on the one in focus would show its cards, and hide the other panels
        for (auto* enemy : foes) {
            SCOPED_TRACE("in focus: " + enemy->CharacterName());
            Tap(NumberedPath(enemy->UIView->statusUI->GetObject()));
            Run(1.2f);
            ASSERT_EQ(Hero().Target, enemy);
            // The bar, the heart and the shield make three, so at least four icons must be
            // showing; otherwise the panel wouldn't be full enough to test.
            EXPECT_GE(Panels()[0].parts.size(), 7u);
            ExpectClear();
            auto& places = BattleManager::Instance()->enemySpawnPositions;
            auto place = std::ranges::find_if(places, [&](auto& each) { return each->Character == enemy; });
            // The mark under the enemy in focus must stay more than 20 pixels inside the screen.
            vec3 mark = (*place)->SelectionObject->GetTransform().Position();
            EXPECT_LT(Camera::Main()->ToScreen(mark).y, Screen::Size().y - 20);
        }
    }
}

TEST_F(CrowdedBattleTest, NumbersAndCountersCanBeRead) {
    Crowd("MossSnail+PantryAnt+Aphid");
    auto& farthest = *BattleManager::Instance()->enemyBattleManager->Enemies[2];
    for (int i = 0; i < 6; i++) { // they begin beside each other
        farthest.View->ShowStatusCounter(-92, false, 1.5f, false);
        for (int frame = 0; frame < 20; frame++) {
            Run(0.02f);
            for (auto* number : Scenes::FindAll<StatusCounterUI>()) {
                auto& text = *number->GetObject().GetInChildren<Label>();
                auto& place = text.GetTransform();
                // The text is centred on its place, so half its width reaches to the right. The
                // point is turned from the label's own space into the world, which takes the scale
                // of the growing or shrinking number into account.
                float half = text.PreferredSize().x / 2;
                EXPECT_LE(place.ToWorld(vec3(half, 0, 0)).x, Screen::Size().x + 1);
            }
        }
    }

    Tap("Hero/Tray/EndTurn");
    Run(1);
    Tap("ConfirmEndTurnPopup/Panel/Content/Yes");
    WaitFor([] { return !Hero().isCurrentTurn; });
    Run(2);
    auto& display = *Hero().UIView;
    float bar = display.skillContainer->GetRect()->WorldBounds().max.y;
    for (auto* icon : display.statusUI->status->Children()) {
        if (icon->IsActive()) {
            // The icons may begin where the skill bar ends, but not inside it.
            EXPECT_GE(icon->GetRect()->WorldBounds().min.y, bar);
        }
    }
}

TEST_F(CrowdedBattleTest, TheVictimStandsInTheLight) {
    Fight({"MossSnail", "PantryAnt"});
    auto light = [] {
        auto* color = Hero().Target->View->GetObject().GetInChildren<SpriteRenderer>()->values.Find("_Color");
        // Without a colour of its own the sprite is drawn at full brightness, which counts as 1.
        return color ? color->r : 1;
    };
    auto card = [](const char* name) {
        for (auto* item : Hero().inventory->Items())
            if (item->itemInfo->name == name) return item;
        throw std::runtime_error(name);
    };
    // Lives outside the lambda, so that the first reading of a card is compared with the last one
    // of the card before.
    float before = 1;
    auto play = [&](const char* name, float expected) {
        Hero().UseItemCallback(card(name));
        // The reading is stored after each step of 0.01, and two neighbours may differ by 0.1 at
        // most. A sudden jump fails, while a fade has a quarter of a second to arrive.
        for (double begun = Clock::time; Clock::time < begun + 1; before = light()) {
            Run(0.01f);
            EXPECT_NEAR(light(), before, 0.1f) << "it fades";
            if (Clock::time > begun + 0.25) {
                EXPECT_NEAR(light(), expected, 0.1f) << name;
            }
        }
        WaitFor([] { return Hero().CanEndTurn(); });
    };
    // The lid is no attack, so the target is dimmed to 0.62; the knife strikes it and brings back
    // the full light.
    play("jar_lid", 0.62f);
    play("butter_knife", 1);
    auto& actions = card("butter_knife")->itemInfo->currentStats.actions; // it guards first, then strikes
    // A clone goes in front of the strike, so the knife's card begins with the lid's action. The
    // target must be lit all the same, as the card has a strike somewhere in it.
    actions.insert(actions.begin(), card("jar_lid")->itemInfo->currentStats.actions[0].GetClone());
    play("butter_knife", 1);
}

} // namespace
