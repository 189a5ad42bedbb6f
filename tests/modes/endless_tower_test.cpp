// The panel of the Long Clock in the city.
#include "app/scene_transition_manager.h"
#include "core/game_events.h"
#include "core/game_test.h"
#include "map/zone_manager.h"
#include "modes/endless_tower_ui.h"

namespace {

class EndlessTowerTest : public GameTest {
protected:
    static HeroRecord NewChampion(PlayerClass heroClass) {
        auto hero = NewHero(heroClass);
        hero->isChampion = true;
        return hero;
    }
    void Open(const std::function<void(GameState&)>& prepare) {
        EnterCity([&](GameState& account) {
            account.TownHallUpgrades.isEndlessTowerUnlocked = true;
            prepare(account);
        });
        Tap("Bar/EndlessTower");
        Run(1);
    }
    std::string Look(const std::string& name) {
        if (auto* folder = std::getenv("LOOKS")) Shot(std::string(folder) + "/" + name + ".png");
        return name;
    }
};

TEST_F(EndlessTowerTest, Looks) {
    Open([](GameState& account) {
        auto thief = NewChampion(PlayerClass::THIEF);
        thief->CurrentModifiers = {5001, 5012, 5021};
        thief->CurrentPerks = {1101, 1102, 1103};
        SaveManager::ReInitializeStateCharacterStats(*thief);
        account.AllTowerStates = {{.Champion = NewChampion(PlayerClass::BARD)},
                                  {.VisitedNodes = {0, 1},
                                   .Champion = thief,
                                   .Initialized = true,
                                   .CurrentFloor = 7,
                                   .TowerDifficultyLevel = 1,
                                   .TotalResets = 1},
                                  {.Champion = NewChampion(PlayerClass::WARRIOR)}};
        account.HallOfFameSlimes = {{.Champion = NewChampion(PlayerClass::ALCHEMIST), .TowerDifficultyLevel = 2},
                                    {.Champion = thief, .favorite = true, .TotalResets = 2},
                                    {.Champion = NewChampion(PlayerClass::BARD)},
                                    {.Champion = NewChampion(PlayerClass::PALADIN)},
                                    {.Champion = NewChampion(PlayerClass::NECROMANCER)}};
    });
    Look("panel-1");
    Tap("Some/Next");
    Run(1);
    Look("panel-2");
    Tap("EndlessTowerPanel/Fame");
    Run(1);
    Look("fame");
    Tap("HallOfFamePortrait#1/Picture");
    Run(1);
    Look("detail");
}

} // namespace
