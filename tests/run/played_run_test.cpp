// Whole runs, played by touch alone.
#include <deque>

#include "app/popup_manager.h"
#include "app/scene_transition_manager.h"
#include "battle/combatants/enemy.h"
#include "battle/combatants/player.h"
#include "battle/flow/battle_manager.h"
#include "battle/flow/enemy_battle_manager.h"
#include "core/game_test.h"
#include "core/random_extensions.h"
#include "engine/draw/screen.h"
#include "engine/script/names.h"
#include "engine/storage/preferences.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas.h"
#include "engine/ui/label.h"
#include "engine/ui/toggle.h"
#include "items/absorb_slot.h"
#include "items/inventory_slot.h"
#include "items/item.h"
#include "items/item_data.h"
#include "map/map.h"
#include "perks/modifiers/modifier.h"
#include "run/run.h"
#include "zones/zone_manager.h"

namespace {

class PlayedRunTest : public GameTest {
protected:
    void SetUp() override { ASSERT_LT(StartGame(), 5); }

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
    static BasePopUp* Dialog() {
        auto* popups = PopupManager::Instance();
        return popups ? popups->CurrentActivePopup() : nullptr;
    }
    static bool IsBetweenScenes() {
        auto hits = Canvas::Raycast(Screen::Size() / 2.f);
        return !hits.empty() && hits[0].object->IsBelow(Game().sceneTrantitionManager->GetObject());
    }
    static bool IsOver() { return !Game().CurrentPlayerState() || Scenes::Active().name == "City"; }

    // Until the game waits for the player.
    void Settle() {
        Run(0.5f);
        auto waits = [] {
            auto* popups = PopupManager::Instance();
            if (!popups || popups->IsAnyPopupBeingClosed() || IsBetweenScenes()) return false;
            if (Dialog() || IsOver()) return true;
            if (auto* battle = BattleManager::Instance())
                return battle->Player->isCurrentTurn && battle->GetOutcome() == BattleManager::Outcome::None;
            return Map() && Map()->currentMap && !Map()->BlockInput;
        };
        for (int i = 0; i < 400 && !waits(); i++) Run(0.1f);
        ASSERT_TRUE(waits()) << Tree("", 3);
        Run(1.5f);
    }

    void Step() {
        if (IsBetweenScenes()) return Settle();
        if (Dialog()) Answer(*Dialog());
        else if (BattleManager::Instance()) WinBattle();
        else WalkOn();
        Settle();
    }

    // Whatever a dialog offers, sooner or later something of it closes it.
    void Answer(const BasePopUp& dialog) {
        if (chance.Next(2) && MoveCard(dialog)) return;
        std::vector<Object*> choices;
        for (auto* each : dialog.GetObject().GetAllInChildren<Selectable>())
            if (each->IsInteractable() && (dynamic_cast<Button*>(each) || dynamic_cast<Toggle*>(each)))
                choices.push_back(&each->GetObject());
        while (!choices.empty()) {
            auto choice = choices.begin() + chance.Next(int(choices.size()));
            try {
                auto name = NumberedPath(**choice);
                Tap(name);
                waited = false;
                return Tell("taps " + name);
            } catch (const std::runtime_error& error) { // covered, or scrolled away
                Tell(error.what());
                choices.erase(choice);
            }
        }
        if (!std::exchange(waited, true)) return Run(2); // something is on its way
        FAIL() << "nothing to choose in " << dialog.GetObject().name << "\n" << Tree(dialog.GetObject().name);
    }

    bool MoveCard(const BasePopUp& dialog) {
        auto cards = dialog.GetObject().GetAllInChildren<Item>();
        std::vector<Component*> cells; // or the slime's mouth
        for (auto* cell : dialog.GetObject().GetAllInChildren<InventorySlot>()) cells.push_back(cell);
        for (auto* mouth : dialog.GetObject().GetAllInChildren<AbsorbSlot>()) cells.push_back(mouth);
        if (cards.empty() || cells.empty()) return false;
        auto card = NumberedPath(GetRandom(chance, cards)->GetObject());
        auto cell = NumberedPath(GetRandom(chance, cells)->GetObject());
        try {
            Drag(card, cell);
        } catch (const std::runtime_error&) {
            return false;
        }
        Tell("drags " + card + " to " + cell);
        return true;
    }

    void WinBattle() {
        Tell("wins");
        for (auto* enemy : BattleManager::Instance()->enemyBattleManager->EnemiesAlive())
            enemy->CalculateAndApplyDamage(10000, Element::normal, false, true, false);
        Run(3);
    }

    // To what can be reached, the door last.
    void WalkOn() {
        auto& map = *Map()->currentMap;
        auto worth = [&](MapTile* tile) {
            if (tile == Map()->currentPlayerTile) return tile->type == MapTileType::ENCOUNTER ? 1 : 0;
            if (map.FindWay(*Map()->currentPlayerTile, *tile).empty()) return 0;
            if (tile == map.keyMapTile) return Game().playerState->hasKey ? 0 : 2;
            if (tile == map.doorMapTiles[0]) return Game().playerState->hasKey ? 1 : 0;
            return tile->type == MapTileType::NONE ? 0 : 3;
        };
        auto& tiles = map.AllMapTiles();
        auto best = std::max_element(tiles.begin(), tiles.end(), [&](auto* a, auto* b) { return worth(a) < worth(b); });
        ASSERT_GT(worth(*best), 0) << "there is no way on\n" << Tree("", 3);
        Tell("goes to " + (*best)->GetObject().name);
        Tap("Tiles/" + (*best)->GetObject().name);
    }

    void Tell(const std::string& deed) {
        story.push_back(deed);
        if (story.size() > 40) story.pop_front();
    }
    std::string Story() const {
        std::string all;
        for (auto& deed : story) all += deed + "\n";
        return all;
    }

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
        auto* dialog = Dialog();
        if (!dialog || dialog->GetObject().name != "TowerMapPopup") // it covers the whole floor
            state += "\ntile " + Map()->currentPlayerTile->GetObject().name + "\n";
        if (!Dialog() || Dialog()->GetObject().name == "RewardPopup") return state; // that only tells
        state += Dialog()->GetObject().name;
        for (auto* label : Dialog()->GetObject().GetAllInChildren<Label>()) state += "|" + label->text;
        return state;
    }

    // Whenever the phone ends the game, nothing that has happened since the last save is worth anything.
    void ExpectAllSaved() const {
        auto& hero = Game().CurrentPlayerState();
        if (!hero || BattleManager::Instance() || IsBetweenScenes()) return;
        Game().playerState->WriteObjects();
        EXPECT_EQ(ToSaveText(*hero), Preferences::GetText(SaveManager::CHARACTER_SAVE_PATH)) << Story();
    }

    SeededRandom chance{1};
    std::deque<std::string> story;
    bool waited = false;   // for a dialog that could not be used yet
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
        if (HasFatalFailure()) return;
    }
    EXPECT_LT(steps, 200);
}

TEST_F(PlayedRunTest, LeadsFromTheFirstMapToTheTally) {
    Begin(PlayerClass::BARD, "Ruins_Easy", "5");
    int steps = 0;
    for (; steps < 600 && !IsOver(); steps++) {
        Step();
        ExpectAllSaved();
        if (HasFatalFailure()) return;
    }
    EXPECT_TRUE(IsOver()) << Story();
    EXPECT_EQ(Account().totalRuns, 1);
}

// Up the clock, over its map and past its curses.
class PlayedClimbTest : public PlayedRunTest {
protected:
    PlayedClimbTest() { // the map is made by the clock
        Calendar::SetSource([] { return ParseDate("01/02/2026 03:04:05"); });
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
        if (HasFatalFailure()) return;
    }
    EXPECT_EQ(Tower().CurrentFloor, 4) << Story();
}

TEST_F(PlayedClimbTest, LeadsToTheTopAndIntoTheHallOfFame) {
    Climb("Tower_Easy");
    int steps = 0;
    for (; steps < 600 && !IsOver(); steps++) {
        Step();
        ExpectAllSaved();
        if (HasFatalFailure()) return;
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
    Tap("EndlessRunPopup/Panel/Content/No");
    Settle();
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
