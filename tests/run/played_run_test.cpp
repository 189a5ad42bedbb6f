// Whole runs, played by touch alone.
#include "app/base_pop_up.h"
#include "app/popup_manager.h"
#include "battle/flow/battle_manager.h"
#include "core/game_test.h"
#include "engine/storage/preferences.h"
#include "engine/ui/label.h"
#include "items/item_data.h"
#include "map/map.h"
#include "perks/modifiers/modifier.h"
#include "run/run.h"
#include "support/finger.h"
#include "zones/zone_manager.h"

namespace {

class PlayedRunTest : public GameTest {
protected:
    void SetUp() override {
        finger.realTurns = 0;
        ASSERT_LT(StartGame(), 5);
    }

    void Begin(PlayerClass heroClass, const std::string& zone, const std::string& seed) {
        auto hero = NewHero(heroClass);
        hero->zoneLevel = zone;
        hero->GameSeed = seed;
        Preferences::SetInt("CenitalOn", 1); // all tiles are in sight
        Game().ContinueGame(hero, true);
        Settle();
    }
    void Resume() {
        Kill();
        ASSERT_LT(StartGame(), 5);
        Game().ContinueGame(Game().CurrentPlayerState(), true);
        Settle();
    }

    static ::Map* Map() { return ::Map::Instance(); }
    static BasePopUp* Dialog() { return Finger::Dialog(); }
    static BasePopUp* DialogToAnswer() { // it may lie below one that only tells something
        for (auto* dialog : PopupManager::Instance()->AllActivePopups())
            if (!Finger::OnlyTells(*dialog)) return dialog;
        return nullptr;
    }
    static bool IsOver() { return !Game().CurrentPlayerState() || Scenes::Active().name == "City"; }

    void Settle() { finger.Settle(); }
    void Step() { finger.Step(); }
    std::string Story() const { return finger.Story(); }

    // Not in battles, which aren't saved; nor when a dialog was left behind, which would open again; nor once the
    // player has turned its pages, or is asked whether he means it.
    bool CanCompare() {
        bool isNew = !Dialog() || !(looked == Dialog());
        looked = Dialog();
        if (looked && looked->GetObject().name.starts_with("Confirm")) return false;
        return isNew && !BattleManager::Instance() && (Dialog() || !Game().CurrentPlayerState()->lastPopupOpened);
    }

    // All that the player sees and has.
    std::string State() {
        auto& hero = *Game().playerState;
        auto& record = *Game().CurrentPlayerState();
        std::string state = record.currentMapData + " " + std::to_string(record.mapLevel) + "\n" +
                            ToSaveText(record.mapData) + "\nlife " + NumberText(hero.baseStats.CurrentHP) + " gold " +
                            NumberText(hero.Gold) + " experience " + std::to_string(hero.EXP) + "\ncards";
        for (auto* grid : {hero.currentInventory.get(), hero.currentBackpack.get()})
            for (auto& item : grid->itemData) state += " " + std::to_string(item.id);
        auto* dialog = DialogToAnswer();
        if (!dialog || dialog->GetObject().name != "TowerMapPopup") // it covers the whole floor
            state += "\ntile " + Map()->currentPlayerTile->GetObject().name + "\n";
        if (!dialog) return state;
        state += dialog->GetObject().name;
        for (auto* label : dialog->GetObject().GetAllInChildren<Label>()) state += "|" + label->text;
        return state;
    }

    // Whenever the phone ends the game, nothing that has happened since the last save is worth anything.
    void ExpectAllSaved() const {
        auto& hero = Game().CurrentPlayerState();
        if (!hero || BattleManager::Instance() || Finger::IsBetweenScenes()) return;
        Game().playerState->WriteObjects();
        EXPECT_EQ(ToSaveText(*hero), Preferences::GetText(SaveManager::CHARACTER_SAVE_PATH)) << Story();
    }

    Finger finger{1};
    Ref<BasePopUp> looked; // the one that the player has begun to use
};

// The next start shows the same map, dialog, enemies, prices and choices.
TEST_F(PlayedRunTest, GoesOnAtTheSamePlaceWheneverTheGameIsKilled) {
    Begin(PlayerClass::WARRIOR, "Ruins_Easy", "3");
    int steps = 0;
    for (; steps < 200 && !IsOver() && Game().CurrentPlayerState()->mapLevel == 0; steps++) {
        if (CanCompare()) {
            auto before = State();
            Resume();
            looked = Dialog();
            ASSERT_EQ(State(), before) << Story();
        }
        Step();
    }
    EXPECT_LT(steps, 200);
}

TEST_F(PlayedRunTest, LeadsFromTheFirstMapToTheTally) {
    Begin(PlayerClass::BARD, "Ruins_Easy", "5");
    int steps = 0;
    for (; steps < 600 && !IsOver(); steps++) {
        Step();
        ExpectAllSaved();
    }
    EXPECT_TRUE(IsOver()) << Story();
    EXPECT_EQ(Account().totalRuns, 1);
}

// Up the clock, over its map and past its curses.
class PlayedClimbTest : public PlayedRunTest {
protected:
    PlayedClimbTest() { // the map is made by the clock, as the device shows it
        auto local = ParseDate("01/02/2026 03:04:05");
        Calendar::SetSource([utc = local - (Calendar::ToLocal(local) - local)] { return utc; });
    }
    ~PlayedClimbTest() override { Calendar::SetSource(nullptr); }

    void Climb(const std::string& zone) {
        auto champion = NewHero(PlayerClass::THIEF);
        champion->isChampion = true;
        champion->playerTileIndex = -1;
        Account().AllTowerStates.push_back({.Champion = champion});
        Saves().InitBaseState(champion);
        Preferences::SetInt("CenitalOn", 1);
        ::Run::Start(champion, ZoneManager::Instance()->GetZoneByName(zone));
        Settle();
    }
    void ChooseAWay() {
        for (int i = 0; i < 20 && Dialog() && Dialog()->GetObject().name == "TowerMapPopup"; i++) Step();
    }
    static TowerState& Tower() { return Account().AllTowerStates.at(0); }
};

TEST_F(PlayedClimbTest, GoesOnAtTheSamePlaceWheneverTheGameIsKilled) {
    Climb("Tower_Easy");
    int steps = 0;
    for (; steps < 200 && !IsOver() && Tower().CurrentFloor < 4; steps++) {
        if (CanCompare()) {
            auto before = State();
            Resume();
            looked = Dialog();
            ASSERT_EQ(State(), before) << Story();
        }
        Step();
    }
    EXPECT_EQ(Tower().CurrentFloor, 4) << Story();

    Tower().VisitedNodes[1] = 99; // a new version of the game has moved that place
    for (; steps < 200 && !(Dialog() && Dialog()->GetObject().name == "TowerMapPopup"); steps++) Step();
    EXPECT_EQ(Tower().CurrentFloor, 4) << Story();
    ChooseAWay();
    EXPECT_EQ(Tower().CurrentFloor, 5) << Story();
}

TEST_F(PlayedClimbTest, LeadsToTheTopAndIntoTheHallOfFame) {
    Climb("Tower_Easy");
    int steps = 0;
    for (; steps < 600 && !IsOver(); steps++) {
        Step();
        ExpectAllSaved();
    }
    EXPECT_TRUE(IsOver()) << Story();
    EXPECT_TRUE(Account().AllTowerStates.empty());
    ASSERT_EQ(Account().HallOfFameSlimes.size(), 1u);
    EXPECT_GT(Account().Gold, 0);
}

// From the top of the hardest tower it goes on from the bottom, or home.
TEST_F(PlayedClimbTest, IsWoundUpAgainAsOftenAsTheChampionLikes) {
    Climb("Tower_Hard");
    Tower().CurrentFloor = 15;
    Tower().Initialized = true;
    Game().playerState->Gold = 50;
    Tap("Tiles/door");
    Settle();
    Resume();
    Tap("EndlessRunPopup/Panel/Content/Yes");
    Settle();
    ASSERT_EQ(Dialog()->GetObject().name, "TowerMapPopup");
    EXPECT_EQ(Tower().TotalResets, 1);
    EXPECT_EQ(Tower().CurrentFloor, 1);
    EXPECT_EQ(Game().playerState->Gold, 0);

    Tower().CurrentFloor = 15;
    Saves().SaveGameState();
    Resume();
    Game().playerState->Gold = 40;
    Tap("EndlessRunPopup/Panel/Content/No");
    Wait("GreatMomentPopup");
    Kill(); // while he is celebrated, all of it is there
    StartGame();
    EXPECT_EQ(Account().Gold, 40);
    EXPECT_TRUE(Account().AllTowerStates.empty());
    ASSERT_EQ(Account().HallOfFameSlimes.size(), 1u);
    EXPECT_EQ(Account().HallOfFameSlimes[0].TotalResets, 1);
    EXPECT_EQ(Account().HallOfFameSlimes[0].TowerDifficultyLevel, 2);
}

TEST_F(PlayedClimbTest, HurtsOnEveryFloorUnderTheCurseOfTheStairs) {
    Climb("Tower_Easy");
    auto& hero = *Game().playerState;
    auto curses = Definitions::Folder<MapModifierFloorDamage>("Modifiers");
    hero.ReplaceModifiers({curses.at(0)});
    auto damage = float(curses[0]->DamagePerFloor);
    float life = hero.baseStats.CurrentHP = damage + 1;
    Tap("Tiles/door");
    Settle();
    ChooseAWay();
    EXPECT_EQ(Game().playerState->baseStats.CurrentHP, life - damage);
    EXPECT_EQ(Tower().CurrentFloor, 2);

    Record().mapData = {};
    Game().SavePlayerState();
    Resume();
    ChooseAWay();
    EXPECT_TRUE(Account().AllTowerStates.empty());
    EXPECT_EQ(Dialog()->GetObject().name, "TallyScreenPopup");
}

} // namespace
