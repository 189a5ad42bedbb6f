// What a player is taught after the first run: the town, and each building, clock and arena when its time has come.
#include "app/hint.h"
#include "app/popup_manager.h"
#include "arena/arena_manager.h"
#include "city/city_bus.h"
#include "city/city_manager.h"
#include "city/city_ui.h"
#include "city/town_hall_upgrade_scriptable.h"
#include "classes/skill_activation_progress.h"
#include "core/player_state.h"
#include "core/quest_events.h"
#include "core/run_mode_records.h"
#include "engine/script/names.h"
#include "engine/ui/pointer_system.h"
#include "items/item_manager.h"
#include "items/item_scriptable.h"
#include "modes/tower_map_popup.h"
#include "modes/tower_map_views.h"
#include "perks/statuses/status_effect.h"
#include "tutorials/pupil.h"
#include "tutorials/tutorial_steps.h"

using enum TutorialType;

namespace {

// Plays the game with a scripted player and checks that the later lessons come when they are due,
// end when they are followed, and hold back while the player is busy. Arrive starts the game,
// completes the first lessons, lets a test change the account, saves, and enters through GoIn.
// From there a test taps, lets time run and calls Follow, or goes on to a battle with Kill and
// Fight. Progress has to survive in the save, so tests that restart call Kill, StartGame and GoIn
// in this order.
class LaterLessonsTest : public PupilTest {
protected:
    // Only fills in the options, so it belongs before Arrive, which starts the game.
    void PlayOn(const std::string& locale, int width, int height) {
        options.locale = locale;
        options.width = width;
        options.height = height;
    }
    // After the first run, or with more lessons than that.
    void Arrive(std::vector<TutorialType> completed = {}, const std::function<void(GameState&)>& prepare = nullptr) {
        StartGame();
        TutorialManager::isOn = true;
        // Today's gift counts as claimed, so that it can't come between a test and the lesson it
        // waits for.
        Account().lastDailyRewardClaimTime = DateText(Calendar::UtcNow());
        TutorialManager::Instance()->CompleteFirstTutorials();
        for (auto lesson : completed) TutorialManager::Instance()->CompleteTutorial(lesson);
        // Runs after the defaults above and before the save: a test can overrule them, and what it
        // changes is saved too.
        if (prepare) prepare(Account());
        Saves().SaveGameState();
        GoIn();
    }
    void GoIn() {
        // Set here again because tests that restart the game come in without Arrive.
        TutorialManager::isOn = true;
        Tap("TapToStart");
        Run(4);
    }
    static std::string OpenPanel() { return CityManager::Instance()->UI().CurrentOpenFeature()->name; }
    void FightKnowing(const std::vector<std::string>& foes, PlayerClass heroClass,
                      std::vector<TutorialType> completed) {
        // The way leads through the town because Arrive is what completes the lessons and saves
        // the account.
        Arrive(std::move(completed));
        Kill();
        Fight(foes, false, heroClass);
    }
};

// In the order in which they are followed. Tests rely on it: they walk through the list from front
// to back and take back() for the end of the town's lessons.
const std::vector<TutorialType> town = {City_IntroTutorial_Step_1, City_BuildArmory_Step_1, City_ArmoryUpgrade,
                                        City_IntroTutorial_Step_2};

TEST_F(LaterLessonsTest, LeadFromTheFirstArrivalIntoTheFirstFreeRun) {
    Arrive({}, [](auto& account) {
        // Exactly what the first building costs: after its lesson nothing may be left of the 10.
        account.Gold = 10;
        account.lastDailyRewardClaimTime = ""; // gifts have to wait
    });
    Follow(City_IntroTutorial_Step_1);
    EXPECT_EQ(OpenPanel(), "TownHall");
    Follow(City_BuildArmory_Step_1);
    EXPECT_TRUE(TownHall().isArmoryUnlocked());
    EXPECT_EQ(Account().Gold, 0);
    Follow(City_ArmoryUpgrade);
    // This lesson begins with an empty purse, so it must work without the player's money and leave
    // none behind.
    EXPECT_EQ(Account().Gold, 0);
    Follow(City_IntroTutorial_Step_2);
    Run(3);
    Follow(ZoneSelection_Tutorial);
    Tap("Start");
    Wait("MapV2/Hud");
    for (auto lesson : town) EXPECT_TRUE(Knows(lesson)) << NameOf(lesson);
}

TEST_F(LaterLessonsTest, WaitForWhoeverLooksAroundFirst) {
    Arrive({City_IntroTutorial_Step_1});
    Follow(City_BuildArmory_Step_1);
    while (OpenPanel() != "Armory" || !PointerSystem::IsEnabled()) Run(0.1f);
    // Leaves the armory as soon as touches count again, before its lesson is followed. The lesson
    // still has to come, although another panel is open by then.
    Tap("Bar/Shrine");
    EXPECT_EQ(OpenPanel(), "Shrine");
    Follow(City_ArmoryUpgrade);
    EXPECT_TRUE(Knows(City_ArmoryUpgrade));
}

TEST_F(LaterLessonsTest, LeaveWhoeverDressesUpInPeace) {
    auto known = town;
    known.push_back(Stylist_Step_1);
    Arrive(known, [](auto& account) { account.TownHallUpgrades.PurchasedUpgrades = {38618}; });
    Tap("NewHero/DressUp");
    Run(1);
    // The lesson was known on arrival so that it couldn't come before the panel was open.
    // Forgotten now, and with the event raised by hand, it is due while the player is dressing up,
    // and has to wait until the panel is closed.
    TutorialManager::Instance()->Forget(City_IntroTutorial_Step_2);
    QuestEvents::Instance()->OnReachedCity.Raise();
    Run(3);
    EXPECT_FALSE(Lesson());
    Tap("StylistPanel/Safe/Close");
    Follow(City_IntroTutorial_Step_2);
}

TEST_F(LaterLessonsTest, WaitForWhoeverChoosesAHeroFirst) {
    auto known = town;
    known.insert(known.end(), {City_ShrineUpgrade_Step_1, Stylist_Step_1});
    Arrive(known, [](auto& account) { account.TownHallUpgrades.PurchasedUpgrades = {38618, 38614}; });
    Tap("NewHero/Class");
    Run(1);
    // The same trick as with the stylist, but no event is raised here: closing the panel has to be
    // enough to bring the lesson.
    TutorialManager::Instance()->Forget(City_ShrineUpgrade_Step_1);
    Run(3);
    EXPECT_FALSE(Lesson());
    Tap("ShrinePanel/Classes/Panel/Close");
    Follow(City_ShrineUpgrade_Step_1);
}

TEST_F(LaterLessonsTest, LetWhoeverWavesThemAwayGoOnWithHisOwnMoney) {
    Arrive({City_IntroTutorial_Step_1, Stylist_Step_1});
    WaitFor([] { return IsShown(City_BuildArmory_Step_1); });
    Run(1);
    // Five touches beside the hand wave a lesson away. The next one to come is the second step of
    // the intro, not the upgrade of an armory that isn't built.
    for (int taps = 0; taps < 5; taps++) {
        finger.Tap(vec2(540, 20));
        Run(0.5f);
    }
    Follow(City_IntroTutorial_Step_2);
    // Without money and after a restart, opening the town hall may neither bring the lesson back
    // nor give the player any gold.
    Account().Gold = 0;
    Saves().SaveGameState();
    Kill();
    StartGame();
    GoIn();
    Tap("Bar/TownHall");
    Run(2);
    EXPECT_EQ(Account().Gold, 0);
    EXPECT_FALSE(Lesson());

    Account().Gold = 50;
    // Gold was changed directly in the account, so the event that tells the town about it is sent
    // by hand.
    CityBus().Dispatch(OnStateModificatedEvent());
    Tap("UpgradeRow#1/Open/Build");
    Follow(City_ArmoryUpgrade); // now that there is a Drawer
    // Building and lesson together have to use up the 50 exactly.
    EXPECT_EQ(Account().Gold, 0);
}

// Before a lesson is followed and right after it.
TEST_F(LaterLessonsTest, GoOnWhereTheGameWasKilled) {
    PlayOn("es", 1080, 2400);
    Arrive();
    auto killed = [&] {
        Kill();
        StartGame();
        GoIn();
    };
    for (auto lesson : town) {
        // Together with the kill after each lesson, the game is killed twice in a row between two
        // lessons, so a restart in which nothing happened is covered too.
        killed();
        Follow(lesson);
        if (lesson != town.back()) killed();
    }
    EXPECT_TRUE(TownHall().isArmoryUnlocked());
}

TEST_F(LaterLessonsTest, ReachWhoeverTouchesEverything) {
    PlayOn("en", 1536, 2048);
    Arrive();
    // Each seed is another series of random touches, up to 39 of them, and the last lesson of the
    // town ends the search early. A player who quit or wandered out of the city is brought back by
    // a restart; otherwise the next series goes on where the last one stopped.
    for (int seed = 1; seed < 40 && !Knows(town.back()); seed++) {
        PlayRestlessly(seed, 5);
        if (!Application::quitting && Scenes::Active().name == "City") continue;
        Kill();
        StartGame();
        GoIn();
    }
    for (auto lesson : town) {
        bool hasTime = lesson == City_ArmoryUpgrade && !TownHall().isArmoryUnlocked(); // nothing is sold there yet
        EXPECT_TRUE(hasTime || Knows(lesson)) << NameOf(lesson);
    }
}

TEST_F(LaterLessonsTest, ExplainTheBasinOnceAndWhenAsked) {
    Arrive(town, [](auto& account) { account.TownHallUpgrades.PurchasedUpgrades = {38618, 38614}; });
    Follow(City_ShrineUpgrade_Step_1);
    Follow(Stylist_Step_1);
    Wait("StylistPanel");
    Kill();
    StartGame();
    GoIn();
    // A lesson that was followed before the restart doesn't come by itself again. Only the help
    // button brings it, although it counts as known.
    EXPECT_FALSE(Lesson());
    Tap("Modes/Help");
    Run(0.5f);
    Follow(City_ShrineUpgrade_Step_1);
    EXPECT_TRUE(Knows(City_ShrineUpgrade_Step_1));
}

TEST_F(LaterLessonsTest, ExplainBuildingsAtTheFirstVisit) {
    Arrive(town, [](auto& account) {
        // Taken from the definitions instead of a list of numbers, so an upgrade that is added
        // later is bought here as well.
        for (auto& upgrade : Definitions::Folder<TownHallUpgradeScriptable>("TownHallUpgrades"))
            account.TownHallUpgrades.PurchasedUpgrades.push_back(upgrade->upgradeID);
    });
    Follow(City_ShrineUpgrade_Step_1);
    Follow(Stylist_Step_1);
    Run(1);
    Tap("StylistPanel/Safe/Close");
    for (auto [button, lesson] :
         {std::pair{"Bar/Tavern", City_TavernUpgrade}, {"Bar/Refinery", City_RefineryUpgrade}}) {
        Run(2);
        Tap(button);
        Follow(lesson);
    }
}

TEST_F(LaterLessonsTest, ExplainTheClockToTheFirstChampion) {
    PlayOn("es", 1536, 2048);
    auto known = town;
    // Known beforehand, because the climb leads to the same Start button and no lesson is expected
    // there.
    known.push_back(ZoneSelection_Tutorial);
    Arrive(known, [](auto& account) {
        auto champion = NewHero();
        champion->isChampion = true;
        champion->playerTileIndex = -1;
        account.AllTowerStates.push_back({.Champion = champion});
        account.TownHallUpgrades.isEndlessTowerUnlocked = true;
    });
    EXPECT_EQ(OpenPanel(), "EndlessTower");
    Follow(City_Tower_Step_1);
    Tap("Some/Climb");
    Run(4);
    EXPECT_FALSE(Lesson());
    Tap("Start");
    Wait("MapV2/Hud");
    Run(3);
    // Opens the map of the tower in the middle of the run, with new paths. It is called twice:
    // once for a player who is too quick for the lesson and once for one who stays.
    auto leaveTheHall = [] {
        auto* climb = PopupManager::Instance()->OpenPopup<TowerMapPopup>("TowerMapPopup");
        climb->GenerateNewMap();
        return climb;
    };
    auto& way = leaveTheHall()->Choices()[0]->GetObject();
    Run(0.6f);
    Tap(NumberedPath(way)); // sooner than anybody can explain it
    Run(5);
    // Choosing a path before the lesson appeared doesn't count as having learned it, so it must
    // come at the next map.
    EXPECT_FALSE(Knows(Tower_Revamp_Step_1));
    auto* climb = leaveTheHall();
    Run(0.6f);
    Tap("Row/Signs"); // somebody is curious
    WaitFor([] { return IsShown(Tower_Revamp_Step_1); });
    Run(0.3f);
    // The tap on the signs may not leave the legend half folded while the lesson speaks: its width
    // has to be at full scale.
    EXPECT_EQ(climb->GetObject().Find("Legend")->GetTransform().LocalScale().x, 1);
    Follow(Tower_Revamp_Step_1);
    EXPECT_TRUE(Knows(Tower_Revamp_Step_1));
}

TEST_F(LaterLessonsTest, LetTheOldChampionSpeakEachTime) {
    Arrive(town);
    // The second round starts after the lesson has already been followed once, and it has to come
    // all the same.
    for (int time : {1, 2}) {
        SCOPED_TRACE(time);
        Kill();
        Fight({"tower_warrior_unlock_enemy_derav"});
        Follow(Battle_Warrior_Final);
    }
}

TEST_F(LaterLessonsTest, BringThePlayerBackFromTheCardsOfAFoe) {
    Arrive(town);
    Kill();
    Fight({"PantryAnt"}, false, PlayerClass::THIEF);
    // A reference, not a copy: it is read again at the end, after the lesson has changed the flag.
    auto& looksAtFoe = BattleManager::Instance()->enemyBattleManager->playerOpensEnemyInventory;
    Run(0.4f);
    Tap("Places/Enemy1/PantryAnt");
    ASSERT_TRUE(looksAtFoe);
    // Touches one fixed spot instead of the fingertip, as somebody does who is busy with the foe's
    // cards. When the lesson is over, the foe's inventory has to be closed.
    while (!Knows(Thief_Tutorial)) {
        finger.Tap(vec2(540, 700));
        Run(0.8f);
    }
    EXPECT_FALSE(looksAtFoe);
}

TEST_F(LaterLessonsTest, FireTheWarriorsSkillAtTheFingertip) {
    // The status lesson is known already. If it came first, Follow would meet the wrong lesson and
    // fail.
    FightKnowing({"PantryAnt"}, PlayerClass::WARRIOR, {Battle_Status_Effect_1});
    auto& meter = *Hero().playerState->skillProgress;
    // Enough health to live through all the turns that fill the meter.
    Hero().currentStats->CurrentHP = 999;
    while (!meter.IsFulfilled() && !HasFailure()) EndTurn();
    Follow(Warrior_Tutorial);
    // An emptied meter shows that the touch at the fingertip really used the skill.
    EXPECT_FALSE(meter.IsFulfilled());
    EXPECT_FALSE(PopupManager::Instance()->ArePopupsOpen());
}

TEST_F(LaterLessonsTest, OpenTheBardsSongsAtTheFingertip) {
    FightKnowing({"PantryAnt"}, PlayerClass::BARD, {});
    Follow(Bard_Tutorial);
    EXPECT_TRUE(Find("Songs/Valor").IsActiveInTree());
    EXPECT_FALSE(PopupManager::Instance()->ArePopupsOpen());
}

TEST_F(LaterLessonsTest, ExplainTheOtherSkillsWithoutTouchingThem) {
    PlayOn("es", 1080, 2400);
    for (auto [heroClass, lesson] : {std::pair{PlayerClass::THIEF, Thief_Tutorial},
                                     {PlayerClass::PALADIN, Paladin_Tutorial},
                                     {PlayerClass::SORCERER, Sorcerer_Tutorial},
                                     {PlayerClass::ALCHEMIST, Alchemist_Tutorial},
                                     {PlayerClass::BERSERKER, Berserker_Tutorial}}) {
        FightKnowing({"TutorialGnome"}, heroClass, {Battle_Status_Effect_1});
        // Plays energy onto cards until the lesson comes or no energy is left to drag. Each round
        // gives the game two seconds to react.
        for (Run(2); !Lesson() && TutorialSteps::Find("Energy"); Run(2))
            Drag(NumberedPath(*TutorialSteps::Find("Energy")), NumberedPath(*TutorialSteps::Find("Card")));
        Follow(lesson);
        EXPECT_FALSE(PopupManager::Instance()->ArePopupsOpen());
        Kill();
    }
}

TEST_F(LaterLessonsTest, AimAtTheFoeUnderEachFingertip) {
    for (size_t foe : {0, 1, 2}) {
        FightKnowing({"PantryAnt", "TutorialGnome", "PantryAnt"}, PlayerClass::WARRIOR, {});
        WaitFor([] { return IsShown(Battle_Multiple_Enemies); });
        Run(1);
        ASSERT_EQ(Finger::Fingertips().size(), 3u);
        finger.Tap(Finger::Fingertips()[foe]);
        Run(1);
        auto& foes = *BattleManager::Instance()->enemyBattleManager;
        // Two of the foes have the same name, so the foes themselves are compared. The fingertips
        // have to be in the order of Enemies: the second one must choose the gnome in the middle.
        EXPECT_EQ(foes.Enemy(), foes.Enemies[foe]);
        EXPECT_FALSE(foes.playerOpensEnemyInventory);
        Kill();
        // Each round waits for the same lesson, which would already be known in the second one if
        // the save were kept.
        SaveManager::DeleteAllData();
    }
}

TEST_F(LaterLessonsTest, TellWhatTheStatusAtTheFingertipDoes) {
    FightKnowing({"PantryAnt"}, PlayerClass::WARRIOR, {});
    auto poison = Definitions::Find<StatusEffect>("Statuses/Poison_1");
    // A clone is applied, so that the shared definition stays as it is.
    Hero().ApplyStatusEffect(Character::StatusEffects(2, poison->Clone()), &Hero());
    Follow(Battle_Status_Effect_1);
    // Compares addresses: the hint has to be about this very icon, not just about one like it.
    EXPECT_EQ(Hint::CurrentlyAbout(), &Find("Icons/StatusIcon"));
}

TEST_F(LaterLessonsTest, ShowWhereACardTooManyGoes) {
    Arrive(town);
    Game().ContinueGame(NewHero(), true);
    Wait("MapV2/Hud");
    Run(3);
    auto knife = ItemManager::GetClone(211);
    // Fills the backpack until AddItem refuses. The call after it differs only in its last
    // argument, and that one has to bring the lesson.
    while (::Hero().AddItem(*knife, false, false)) {}
    ::Hero().AddItem(*knife, false, true);
    Follow(Map_No_Space_Step_1);
}

TEST_F(LaterLessonsTest, ExplainTheArenaWithoutSpendingAnything) {
    PlayOn("es", 720, 1280);
    Arrive(town, [](auto& account) { account.TownHallUpgrades.PurchasedUpgrades = {38618, 34868}; });
    ArenaManager::StartRun(*Game().GetArenaDeravClass(PlayerClass::WARRIOR), false);
    ArenaManager::Instance()->ContinueRun();
    Wait("ArenaShop/Shop/Screen");
    for (int time : {1, 2}) {
        float gold = Game().playerState->Gold;
        // Counts through the enum, so the twelve steps must follow one another in it. Follow
        // compares names and would notice another lesson in between.
        for (int lesson = int(Arena_Intro_Step_1); lesson <= int(Arena_Intro_Step_12); lesson++)
            Follow(TutorialType(lesson));
        Run(1);
        EXPECT_FALSE(Lesson());
        EXPECT_TRUE(Knows(Arena_Intro_Step_12));
        EXPECT_EQ(Game().playerState->Gold, gold);
        if (time == 2) break;
        // The second round begins on another tab, so the lessons have to find their way from there
        // as well.
        Tap("Own/BackpackTab");
        Run(0.5f);
        Tap("Safe/Help");
    }
}

} // namespace
