// Every button, every text. A CuriousPlayer is taken to each scene, panel and dialog, with a new account and with a
// very late one, in both languages, and has nothing to complain of:
//
// - whatever looks touchable does something, or says why not;
// - the back key destroys nothing;
// - no label shows a placeholder, a key or markup;
// - nothing runs off the screen, or shrinks below what can be read.
//
// docs/scripts.md tells how to make it long or different, and how to see what it has found.
#include <cstdlib>
#include <regex>
#include <sstream>

#include "arena/arena_economy_so.h"
#include "arena/arena_manager.h"
#include "arena/arena_report_popup.h"
#include "city/city_manager.h"
#include "city/town_hall_upgrade_scriptable.h"
#include "classes/class_scriptable.h"
#include "core/game_state.h"
#include "core/random_extensions.h"
#include "engine/assets.h"
#include "engine/json.h"
#include "engine/storage/preferences.h"
#include "engine/templates.h"
#include "engine/text/texts.h"
#include "events/event_run.h"
#include "events/map_event_asset.h"
#include "events/run_fixture.h"
#include "gifts/gifts_messages_manager.h"
#include "items/item_scriptable.h"
#include "modes/custom_run_manager.h"
#include "modes/daily_challenge_data.h"
#include "modes/daily_challenge_manager.h"
#include "platform/local/local_cloud_save.h"
#include "platform/local/local_leaderboards.h"
#include "platform/local/local_phone.h"
#include "platform/platform.h"
#include "players/curious_player.h"
#include "players/late_account.h"
#include "run/run.h"
#include "services/report_popup.h"
#include "support/real_service.h"
#include "tutorials/tutorial_data.h"
#include "zones/tower_manager.h"
#include "zones/zone_manager.h"

namespace {

// ---- What is meant to be so

const struct {
    // IsMeant compares what as a whole and searches where within the path, so ^ and $ are needed
    // to pin it down. For "is never visited" the path is just the name of a scene, panel or
    // dialog. The reason is for readers: no code here asks for it.
    const char *what, *where, *reason; // where: a regular expression that fits a part of the path
} meant[]{
    {"is never visited", "^(BattleDebug|Data|Inventory|Items|ArenaItems|LevelUpPopup)$", "only developers get there"},
    {"is never visited", "^(WelcomePopup|TowerVictoryPopup|TowerPreEncounterPopup|UpgradePopup)$",
     "nothing in the game opens them"},
    {"does nothing", "/(PerkView|ModifierView|Perk/Known|Action/Line)$",
     "a text: a tap adds to it only where there is more to say"},
    {"does nothing", "Safe/Center$|Editor/Clear$|Buttons/Check$|Times/TimeButton$|^Battle/Places/",
     "what it would bring about is so already: the hero is in the middle, the only choice is chosen"},
    {"does nothing", "Town/Buildings/", "scenery, which leads somewhere only while it is built and in full view"},
    {"does nothing", "Hero/Tray/Hand(/.*Energy)?$", "in the arena a fight is only watched"},
    {"ignores the back key", "/(PickRewardPopup|NecronomiconCapturedSoulsPopup)/",
     "its cross swallows what is left, which can't be undone"},
    {"lets the finger through", "/Own/(Items|Backpack)Tab over ", "its dialog has given way to the next, and fades"},
    {"lets the finger through", "/Tray/Skill/BardBar/SongList$",
     "a turn is over: its tray pales until the next covers it"},
    {"runs out of sight", "^Credits/.*/Roll/", "it rolls in by itself"},
    {"runs out of sight", "/ItemPreviewPopup/.*/Infos/Strip/", "explanations that are too many for its width pass by"},
    {"doesn't say why not", "/ReportPopup/.*Continue$", "the bar beside it shows how long the warning has to be read"},
};

// A silent tap at "Town/Buildings/Mill" is forgiven, while an error logged there still counts,
// because both parts have to fit the same line. The expression is built just for lines whose what
// fits.
bool IsMeant(const std::string& what, const std::string& where) {
    return std::ranges::any_of(
        meant, [&](auto& line) { return what == line.what && std::regex_search(where, std::regex(line.where)); });
}

// ---- Where the player is taken

int Setting(const char* name) {
    // An unset variable and one that holds no number both give 0, which leaves THOROUGH off and
    // SEED at its first value.
    auto* value = std::getenv(name);
    return value ? std::atoi(value) : 0;
}

class EveryButton;
// A way through the game, with the places it has to come by. The same lists tell the player where
// to touch, so a dialog that no list of the visit names is read but not tried.
struct Visit {
    const char* name;
    void (EveryButton::*make)();
    const char* places;          // that it must have seen in the end
    const char* newPlaces = "";  // with the new account only
    const char* latePlaces = ""; // with the late one only
};
// One test: a visit with one of the two accounts in one language. The pointer leads into visits,
// which lasts as long as the program.
struct Outing {
    const Visit* visit;
    bool isLate;
    std::string language;
};
// GoogleTest finds this by its name and makes the test's name of it, such as Title_late_es. Blanks
// or hyphens aren't allowed there, so a visit's name has to do without them.
void PrintTo(const Outing& outing, std::ostream* out) {
    *out << outing.visit->name << (outing.isLate ? "_late_" : "_new_") << outing.language;
}

// Blanks after a comma go, those within a name stay: "PickItemPopup, UpgradePopup No Ignore" gives
// two names. An empty text gives none, and a last comma with nothing but blanks behind it adds
// none.
std::vector<std::string> Names(const std::string& list) {
    std::vector<std::string> names;
    std::istringstream text(list);
    for (std::string name; std::getline(text >> std::ws, name, ',');) names.push_back(name);
    return names;
}

// Brings a game up on a fixed date and seed and lends visits their steps. Begin has to run first,
// since the others need the game it starts. Touch and finger.Step act on the game itself, while
// player.Explore touches things in copies of it, so a visit goes on from where its own steps have
// led.
class CuriousTest : public RunMapTest {
protected:
    // On the title, as somebody who has been through all lessons.
    void Begin(const std::string& language, int seed, bool hasRealServices = false) {
        // Starts from one fixed moment and moves with the game's clock, so the day of the test run
        // doesn't matter. TearDown takes it away again.
        Calendar::SetSource(
            [] { return Calendar::FromUnix(1'800'000'000 + Clock::unscaledTime); }); // as all copies see it
        options.locale = language;
        finger.chance = SeededRandom(seed);
        options.seed = uint32_t(seed);
        // These two are shared by the whole program and may hold what an earlier test has left.
        TutorialManager::isOn = true;
        CityManager::GameModeCameFrom = GameModeFrom::Story;
        Start([&] {
            auto first = Trial::SetUpGame();
            if (!hasRealServices) return first;
            Platform::Get().cloudSave = std::make_unique<PassesForReal<LocalCloudSave>>();
            Platform::Get().leaderboards = std::make_unique<PassesForReal<LocalLeaderboards>>();
            Platform::Get().storeUpdate = std::make_unique<PassesForReal<LocalStoreUpdate>>();
            return first;
        });
        // The loading screen is gone once the game is ready. Reading on each check is what makes
        // FirstLoadingScreen count as seen and its texts as checked.
        auto isReady = [&] {
            player.Read();
            return Game().Initialized();
        };
        ASSERT_TRUE(finger.WaitUntil(isReady, 60));
        for (auto& lesson : Definitions::Folder<TutorialData>("TutorialData"))
            Account().TutorialsCompleted.push_back(lesson->tutorialID);
        // Claimed just now, so the daily reward doesn't come up in visits that don't want it.
        // Basin sets the time back to get it.
        Account().lastDailyRewardClaimTime = DateText(Calendar::UtcNow());
        finger.WaitUntil([] { return Finger::Find("TapToStart"); });
        finger.Settle();
    }
    void TearDown() override {
        RunMapTest::TearDown();
        Calendar::SetSource(nullptr);
        Texts::SetLocale(0);
    }

    // Throws where no finger reaches the thing. The test catches that as a failure and still
    // reports what was found until then.
    void Touch(const std::string& name) {
        if (!finger.Tap(name)) throw Finger::Stuck("no finger reaches " + name);
        finger.Settle();
    }
    void OpenAtTheBasin(const std::vector<std::string>& way) {
        Touch("TapToStart");
        for (auto& name : way) Touch(name);
        player.Explore();
    }
    void Look(const std::string& occasion = "") {
        finger.Settle();
        player.Explore(occasion);
    }
    // Closes all open dialogs, not just the one looked at, so the next dialog of a loop comes up
    // over a bare scene.
    void LookAndClose(const std::string& occasion = "") {
        Look(occasion);
        PopupManager::Instance()->CloseAllPopups(true);
        finger.Wait(0.2f);
    }
    void PlayUntil(const std::function<bool()>& isThere) {
        // Explore stands before the comma, so it runs ahead of each check and the last place is
        // explored as well. Then the finger takes a step in the game itself; after 400 of them the
        // visit gives up.
        for (int steps = 0; player.Explore(), !isThere(); steps++) {
            if (steps == 400) throw Finger::Stuck("it never gets there");
            finger.Step();
        }
    }

    Trial::PlainScreen screen;
    Finger finger{1};
    CuriousPlayer player{finger, Setting("THOROUGH") ? 8 : 1};
};

// Its public methods are the visits that the table below points to. They prepare an account or a
// hero, bring the game to a place and have the player explore it. SetUp has begun the game by
// then, and GetParam() tells the account and the language.
class EveryButton : public CuriousTest, public testing::WithParamInterface<Outing> {
public:
    void Title() {
        player.Explore();
        // The flag and both copies of the account have to be stored before
        // PresentPendingStateConflicts() asks for them. The copies are alike; what matters is that
        // there are two to choose from.
        Preferences::SetInt(SaveManager::HAS_PENDING_GAME_STATE_KEY, 1); // another phone has played as well
        for (auto* copy : {SaveManager::PENDING_LOCAL_GAME_STATE_KEY, SaveManager::PENDING_CLOUD_GAME_STATE_KEY})
            Preferences::SetText(copy, ToSaveText(Account()));
        Saves().PresentPendingStateConflicts();
        Look();
    }

    // The first run, with its lessons. The late player plays it again.
    void Doorstep() {
        // Undoes what Begin has marked as learned, and does so before the game starts, so that the
        // lessons come up.
        Account().TutorialsCompleted.clear();
        Touch("TapToStart");
        PlayUntil([] { return Game().InCity(); });
    }

    void Basin() {
        Account().lastDailyRewardClaimTime = GameState::minimumDate;
        GiftsMessagesManager::Instance()->TryAddMessageGift({"coin", "coin", 70, false, true, "thanks"});
        Touch("TapToStart");
        player.Explore();
        while (Finger::Dialog()) finger.Step();
        // The second look is for the city itself: while a dialog was open, things behind it
        // counted as part of that dialog's place or couldn't be reached.
        player.Explore();
    }

    void Book() { OpenAtTheBasin({"Around/Book"}); }
    void Wardrobe() { OpenAtTheBasin({"DressUp"}); }
    void Stall() { OpenAtTheBasin({"Bar/Store"}); }
    void Seeds() {
        for (auto& land : ZoneManager::Instance()->allZones) ZoneManager::CompleteZone(*land->zones[0]);
        auto hero = CustomRunManager::CreateDeravData("jam", false);
        hero->Rules().keep(hero); // it is under way
        Touch("TapToStart");
        CustomRunManager::OpenCustomRunPopup("jam");
        LookAndClose();
        for (auto* button : {"Modes/Seeds", "Modes/DailyRun"}) {
            Touch(button);
            LookAndClose();
        }
        Account().PlayerArenaName = "Crumb"; // the new player was asked for one
        Touch("Modes/DailyRun");
        player.Explore();
    }

    // The new player has just built them, and nothing left to spend.
    void Buildings() {
        Build();
        Touch("TapToStart");
        for (auto* tab : {"TownHall", "Armory", "Tavern", "Refinery", "EndlessTower"}) {
            Touch("Bar/" + std::string(tab));
            player.Explore();
        }
    }

    void SettingOut() {
        Touch("TapToStart");
        Touch("NewHero/Go");
        player.Explore();
        Touch("Start");
        // The run is left under way, which is why StartAnew has something to ask about:
        // ConfirmNewGamePopup.
        Game().GoToCity();
        finger.Settle();
        Touch("StartAnew");
        player.Explore();
    }

    void NewLand() {
        Account().zonesCompleted.push_back("Ruins_Easy");
        // Ids 5101 to 5299 go, so that opening the path below is news to the late player too.
        std::erase_if(TownHall().PurchasedUpgrades, [](int id) { return id > 5100 && id < 5300; }); // the ways
        Touch("TapToStart");
        auto way = Definitions::Find<TownHallUpgradeScriptable>("TownHallUpgrades/PathToThePatch");
        way->ApplyUpgrade(TownHall());
        finger.WaitUntil([] { return Finger::DialogName() == "NewItemsUnlockPopup"; }, 20);
        Look();
    }

    void CreditsAndNews() {
        Touch("TapToStart");
        // What only a server brings, or a service that this build has no address of.
        auto& dialogs = *PopupManager::Instance();
        auto name = Account().PlayerArenaName;
        for (auto* dialog : {"SurveyPopup", "SurveyThanksPopup", "SurveyFailedPopup", "DailyRunStatusPopup"}) {
            dialogs.OpenPopup(dialog);
            LookAndClose();
        }
        dialogs.OpenPopup<ReportPopup>("ReportPopup")->Setup(name);
        LookAndClose();
        dialogs.OpenPopup<ArenaReportPopup>("ArenaReportPopup")->Setup("1", "2", name, name);
        LookAndClose();
        Touch("Settings");
        player.Explore();
        Touch("Credits");
        player.Explore();
    }

    void Stops() {
        auto hero = NewHero(AnyClass());
        hero->Gold = 150;
        SetOut(hero);
        player.Explore();
        for (auto* stop : {"ShopPopup", "RestPopup", "ChestPopup", "AscendedChestPopup"}) {
            OpenTileDialog(stop);
            LookAndClose();
        }
    }

    // Those with a dialog of their own, and some of the others.
    void Events() {
        auto hero = NewHero(AnyClass());
        hero->CurrentModifiers = {5012};
        hero->Gold = 100;
        SetOut(hero);
        for (auto& zone : AssetDataManager::Instance()->MapEventsByZone)
            for (auto& event : zone.mapEventAssets) {
                bool isSpecial = event->EventPopupTemplate != "EventPopup";
                // Next(20) gives 0 to 19 and 0 lets the event pass, so about one in twenty of
                // those with the common dialog is looked at. Events with a dialog of their own are
                // taken without a draw.
                if (!isThorough && !isSpecial && finger.chance.Next(20) > 0) continue;
                EventRun::OpenEvent(*event);
                // Many events can share EventPopup. With the event's name as the occasion its
                // buttons count as new for each of them; otherwise they would be left alone after
                // the first.
                LookAndClose(event->name);
            }
        EventRun::OpenEvent(*AssetDataManager::Instance()->GetMapEvent("GearDoctor"));
        Look();
        Touch("Decisions/Decision#1"); // a curse grows worse
        PlayUntil([] { return !Finger::Dialog(); });
    }

    void OwedChoices() {
        // Puts many kinds of debts on the hero before he sets out, so that their dialogs come one
        // after the other. PlayUntil explores the one in front, takes a step in the game and ends
        // when none is left. A new kind of owed choice belongs here, with its dialog in the table
        // of visits.
        auto hero = NewHero(PlayerClass::NECROMANCER);
        hero->CurrentModifiers = {5012};
        hero->pendingModifiersToRemove = 1;
        hero->PendingNecronomiconTrappedSouls = {{302, 1, "GnomeKing", "Ruins_Easy", 0},
                                                 {301, 1, "PantryAnt", "Ruins_Easy", 0}};
        hero->PendingPickPerkOptions = {1101, 1102};
        hero->PendingModifiersToSelect = {5001, 5051};
        hero->pendingBattleItemRewardItemIDs = {104, 113};
        hero->pendingLevelUpSelectionCount = 1;
        hero->noSpacePendingItem = 115;
        hero->pendingPerkSmithsHammerUpgradePopupCount = 1;
        SetOut(hero);
        PlayUntil([] { return !Finger::Dialog(); });
    }

    void BattlesOfEachClass() {
        auto foes = Definitions::Folder<EnemyAIBase>("Enemies");
        std::vector<std::string> met;
        for (auto& heroClass : Game().DeravSelecteableClasses()) {
            SetOut(NewHero(heroClass->Class));
            // A thorough player draws new foes for each class. Otherwise met is filled for the
            // first class and stays as it is: one foe for the new account, three for the late one.
            if (isThorough) met.clear();
            while (met.size() < (isLate ? 3u : 1u)) met.push_back(GetRandom(finger.chance, foes)->name);
            Game().EncounterData = Meet(met, false);
            Game().StartBattle();
            finger.Settle();
            // With the class as the occasion the whole battle is tried again for each. Without it,
            // kinds tried with an earlier class are passed over, which leaves what is new to this
            // one, such as its own skills.
            player.Explore(isThorough ? heroClass->name : "");
            if (!Finger::Dialog()) finger.PlayTurn();
            finger.Settle();
            player.Explore();
        }
    }

    void VictoryAndDefeat() {
        auto hero = NewHero(AnyClass());
        auto& land = *ZoneManager::Instance()->DefaultZone();
        hero->mapLevel = int(land.mapDefinitions.size());
        hero->currentMapData = "Boss_Ruins";
        SetOut(hero);
        finger.realTurns = 0;
        PlayUntil([] { return Game().InCity(); });

        SetOut(NewHero(AnyClass()));
        PlayUntil([] { return Game().InBattle(); });
        Fall();
        Look();
    }

    void Climb() {
        auto hero = NewHero(AnyClass());
        hero->isChampion = true;
        hero->playerTileIndex = -1;
        hero->zoneLevel = TowerManager::Instance()->allTowerZonesByDifficulty.back()->name;
        hero->currentMapData = "Tower_Floor";
        Account().AllTowerStates.push_back({.Champion = hero, .TowerDifficultyLevel = 2});
        SetOut(hero);
        finger.realTurns = 0;
        PlayUntil([] { return TowerManager::SelectedTowerState()->CurrentFloor > 0 && !Finger::Dialog(); });
        OpenTileDialog("RestCursedPopup");
        LookAndClose();
        // Floors count from 0, so their number is one past the last. With the tiles cleared as
        // well there is nothing left to climb, and the dialog expected next is EndlessRunPopup.
        TowerManager::SelectedTowerState()->CurrentFloor =
            int(TowerManager::Instance()->allFloorTowerMapDefinitions.size());
        Record().mapData.tilesData.clear();
        Game().ContinueGame(hero, true);
        Look();
    }

    void Riddle() {
        Account().zonesCompleted.push_back("Ruins_Easy");
        Touch("TapToStart");
        Touch("Modes/Dojo");
        LookAndClose();
        auto& dojo = *DailyChallengeManager::Instance();
        dojo.LoadChallenge(isLate ? GetRandom(finger.chance, dojo.AllDailyChallenges()) : dojo.AllDailyChallenges()[0]);
        Look();
        Fall();
        // Fall has stopped at the first dialog. It is read and not touched, since the question
        // follows it by itself.
        player.Read();
        finger.WaitUntil([] { return Finger::DialogName() == "ConfirmEndChallengePopup"; });
        Look();
    }

    void League() {
        Build();
        if (isLate) { // a week has ended
            Account().pendingElo = 1111;
            Account().PendingWinRateStates["WARRIOR"] = Account().bestArenaWinRateState["BARD"] = {123, 789, 345};
        }
        Touch("TapToStart");
        Touch("Bar/Arena");
        PlayUntil([] { return !Finger::Dialog(); });
        for (bool ranked : {false, true}) {
            ArenaManager::StartRun(*Game().GetArenaDeravClass(AnyClass()), ranked);
            // By way of the shrine and back, so that the arena's panel opens anew and knows of the
            // run begun just now.
            Touch("Bar/Shrine");
            Touch("Bar/Arena");
            PlayUntil([] { return !Finger::Dialog(); });
            // Both kinds of run share ArenaPanel, and the occasion makes its buttons count as new.
            player.Explore(ranked ? "ranked" : "practice");
        }
    }

    void SoupBowl() {
        Build();
        Touch("TapToStart");
        // Two classes, as each has a skill order dialog of its own: the new account must see the
        // sorcerer's, the late one the bard's.
        auto heroClass = isLate ? PlayerClass::BARD : PlayerClass::SORCERER;
        ArenaManager::StartRun(*Game().GetArenaDeravClass(heroClass), isLate);
        auto& arena = ArenaManager::ArenaState();
        auto cards = ArenaEconomySO::Get().allItemsInArena;
        // Cards without an Upgrade go, so that what he is given can be upgraded and the question
        // about it can come up.
        std::erase_if(cards, [](auto& card) { return !card->Upgrade; });
        for (int count = 0; count < 2; count++) arena.playerStateData->AddItem(*GetRandom(finger.chance, cards), {});
        arena.enemyResults.resize(ArenaManager::TOTAL_LIFES - 1); // the next defeat ends the run
        ArenaManager::Instance()->ContinueRun();
        Look();
        PopupManager::Instance()->OpenPopup("ConfirmFightWithoutCardsPopup");
        LookAndClose();
        // Tap and not Touch: a tap that reaches nothing doesn't throw here, and what follows has
        // waits of its own.
        finger.Tap("Ways/Fight");
        finger.Wait(1);
        finger.Tap("ConfirmFightInArenaPopup/Panel/Content/Yes");
        finger.WaitUntil([] { return BattleManager::Instance() && !Finger::IsBetweenScenes(); });
        finger.Wait(3);
        player.Explore();
        Fall();
        Look();
    }

private:
    void SetUp() override {
        // The late account also gets the services that pass for real ones. It is made late after
        // Begin, which seeds finger.chance.
        Begin(GetParam().language, seed, isLate);
        if (isLate) MakeAccountLate(finger.chance);
    }

    // Until a dialog comes of it: he may dodge, or have another life.
    void Fall() {
        // Ten blows at most, each with 5 seconds for a dialog to come. If none does, nothing is
        // thrown: the visit shows it by the places it has missed.
        for (int blows = 0; blows < 10 && !Finger::Dialog(); blows++) {
            auto* battle = BattleManager::Instance();
            if (battle && battle->Player->IsAlive()) finger.FellHero();
            finger.WaitUntil([] { return Finger::Dialog(); }, 5);
        }
    }
    PlayerClass AnyClass() { return GetRandom(finger.chance, Game().GetDeravClassesUnlocked())->Class; }
    void SetOut(const HeroRecord& hero) {
        hero->GameSeed = std::to_string(seed);
        if (isLate) MakeHeroLate(*hero, finger.chance);
        Game().ContinueGame(hero, true);
        finger.Settle();
    }
    void Build() {
        if (isLate) return;
        for (auto* building :
             {"DeeperBasin", "CutleryDrawer", "UpturnedTeacup", "CoffeeMill", "MatchboxStable", "SoupBowl"})
            TownHall().PurchasedUpgrades.push_back(
                Definitions::Find<TownHallUpgradeScriptable>("TownHallUpgrades/" + std::string(building))->upgradeID);
        TownHall().isEndlessTowerUnlocked = true;
    }

protected:
    const bool isLate = GetParam().isLate, isThorough = Setting("THOROUGH");
    // SEED 0 gives 1 to 4 for the four pairs of account and language, SEED 1 gives 5 to 8, so no
    // two outings of a visit share a seed. isLate has to stand above, because members are set in
    // the order of their declaration.
    const int seed = 4 * Setting("SEED") + 2 * isLate + (GetParam().language == "es") + 1;
};

// Fields as in Visit: name, method, places, then those of the new and of the late account. A visit
// isn't made until it has a line here, and a place that no line names fails LeaveNothingOut unless
// meant excuses it.
const Visit visits[]{
    {"Title", &EveryButton::Title,
     "FirstLoadingScreen, Menu, ConfirmLeaveGamePopup, StateSelectionPopup, ConfirmStateSelectionPopup"},
    {"Doorstep", &EveryButton::Doorstep, "EncounterPopup"},
    {"Basin", &EveryButton::Basin, "City, ShrinePanel, DailyRewardPopup, GiftPopup, BulletinBoardPopup", "",
     "UpdateCheckPopup, TamerPostPopup, AllyInfoPopup"},
    {"Book", &EveryButton::Book, "BestiaryPopup", "HowToUnlockPetBestiaryPopup", "PetInfoBestiaryPopup"},
    {"Wardrobe", &EveryButton::Wardrobe, "StylistPanel", "", "StylesPurchasePopup"},
    {"Stall", &EveryButton::Stall, "StorePanel, StoreItemInfoPopup"},
    {"Seeds", &EveryButton::Seeds,
     "CustomRunRequestPopup, CustomRunPopup, ConfirmDeleteRunGamePopup, DailyRunPopup, DailyRunLeaderboardPopup",
     "ChooseYourNamePopup"},
    {"Buildings", &EveryButton::Buildings, "TownHallPanel, ArmoryPanel, TavernPanel, RefineryPanel, EndlessTowerPanel",
     "", "ConfirmRefinePopup, ConfirmDeleteChampionPopup, HallOfFameDeravInfoViewPopup"},
    {"SettingOut", &EveryButton::SettingOut, "Overworld, ShrinePanel, ConfirmNewGamePopup"},
    {"NewLand", &EveryButton::NewLand, "OverworldTownHallUpgrade, NewItemsUnlockPopup"},
    {"CreditsAndNews", &EveryButton::CreditsAndNews,
     "SettingsPopup, ReturnToMenuPopup, Credits, SurveyPopup, SurveyThanksPopup, SurveyFailedPopup, "
     "DailyRunStatusPopup, ReportPopup, ArenaReportPopup"},
    {"Stops", &EveryButton::Stops,
     "MapV2, CharacterInfo, ItemPreviewPopup, ConfirmDiscardPopup, ShopPopup, ConfirmBuyPopup, RestPopup, ChestPopup, "
     "AscendedChestPopup, PickRewardPopup"},
    {"Events", &EveryButton::Events,
     "EventPopup, RewardPopup, BlacksmithEventDeravPopup, CustomItemEventPopup, DoppelgangerSuccessEventPopup, "
     "GreedyChestEventPopup, HustlerDeravEventPopup, HustlerDeravWinEventPopup, HustlerDeravCaughtCheatingEventPopup, "
     "TheSacrificeEventPopup, TwistedGiftEventPopup, ModifierRemovedPopup, ModifierUpgradePopup"},
    {"OwedChoices", &EveryButton::OwedChoices,
     "RemoveModifierPopup, NecronomiconCapturedSoulsPopup, ItemPreviewNecronomicon, PickPerkPopup, PickModifierPopup, "
     "PickItemPopup, ConfirmPickItemPopup, LevelUpPopupV2, NoSpacePopup, UpgradePopup No Ignore"},
    {"BattlesOfEachClass", &EveryButton::BattlesOfEachClass,
     "Battle, ConfirmEndTurnPopup, SkillPreviewPopup, SorcererSkillPreviewPopup, AlchemistSkillPreviewPopup, "
     "BerserkerSkillPreviewPopup, PaladinSkillPreviewPopup, NecromancerSkillPreviewPopup",
     "BardSkillPreviewPopup_1", "BardSkillPreviewPopup_2"},
    {"VictoryAndDefeat", &EveryButton::VictoryAndDefeat,
     "EncounterPopup, GreatMomentPopup, VictoryPopup, TallyScreenPopup, ResurrectPopup"},
    {"Climb", &EveryButton::Climb, "TowerMapPopup, RestCursedPopup, EndlessRunPopup"},
    {"Riddle", &EveryButton::Riddle, "ChallengesPopup, DailyChallengeTallyPopup, ConfirmEndChallengePopup"},
    {"League", &EveryButton::League,
     "ArenaPanel, ArenaLeaderboardPopup, ArenaTierInfoPopup, ConfirmNewArenaRunPopup, ConfirmNewArenaRunPopup Practice",
     "", "ArenaLeaderboardRewardPopup, ArenaTierUpgradePopup, ConfirmDeleteBestArenaStatsPopup, ChooseYourNamePopup"},
    {"SoupBowl", &EveryButton::SoupBowl,
     "ArenaShop, Battle, ConfirmSellItemPopup, ConfirmArenaUpgradePopup, ConfirmFightInArenaPopup, "
     "ConfirmFightWithoutCardsPopup, ArenaEndPopup",
     "ArenaSkillOrderSorcererPopup", "ArenaSkillOrderBardPopup"},
};

// The two accounts share the languages; a thorough player has each in both.
std::vector<Outing> Outings() {
    std::vector<Outing> outings;
    // Without THOROUGH a visit gives two outings. An even SEED pairs the new account with English
    // and the late one with Spanish, an odd one the other way round, so two seeds in a row cover
    // all four.
    for (auto& visit : visits)
        for (bool isLate : {false, true})
            for (bool isSpanish : {false, true})
                if (Setting("THOROUGH") || (isLate == isSpanish) == (Setting("SEED") % 2 == 0))
                    outings.push_back({&visit, isLate, isSpanish ? "es" : "en"});
    return outings;
}

// ---- The tests

TEST_P(EveryButton, AndEveryText) {
    auto& visit = *GetParam().visit;
    auto places = Names(visit.places + std::string(", ") + (isLate ? visit.latePlaces : visit.newPlaces));
    // What has to be seen is also what may be touched; dialogs that come up besides are read and
    // left alone.
    player.places = {places.begin(), places.end()};
    try {
        (this->*visit.make)();
    } catch (const Finger::Stuck& stuck) {
        ADD_FAILURE() << stuck.what() << " after\n" << finger.Story();
    }
    for (auto& [what, where, story] : player.Complaints())
        if (!IsMeant(what, where)) ADD_FAILURE() << where << " " << what << ": " << story;
    for (auto& place : places) EXPECT_TRUE(player.HasSeen(place)) << "it never came to " << place;
}
// With the empty prefix a test is called EveryButton.AndEveryText/Title_new_en, which is what a
// filter has to match.
INSTANTIATE_TEST_SUITE_P(, EveryButton, testing::ValuesIn(Outings()), testing::PrintToStringParamName());

// The player is not fooled by all that moves in the city, nor by a button that sinks or shakes its head.
using EveryButtonTrap = CuriousTest;

TEST_F(EveryButtonTrap, IsFound) {
    Begin("en", 1);
    Touch("TapToStart");
    auto& dialog = PopupManager::Instance()->OpenPopup("WelcomePopup")->GetObject();
    // Four traps for five complaints. Dead is lit and does nothing, Mute is unlit and silent, Raw
    // shows raw markup and is too small besides, and Far is half beyond the edge.
    for (
        auto* trap : {
            R"({"template": "Ui/Button", "name": "Dead", "RectTransform": {"at": [0, 700]}})",
            R"({"template": "Ui/Button", "name": "Mute", "RectTransform": {"at": [0, 500], "size": [400, 90]}, "Button": {"interactable": false}})",
            R"({"name": "Raw", "RectTransform": {"size": [600, 50]}, "Label": {"text": "{0} <i>seed_ok", "size": 21}})",
            R"({"name": "Far", "RectTransform": {"at": [800, 0], "size": [600, 50]}, "Label": {"text": "Half of this is seen"}})",
        })
        Object::Build(Json::parse(trap), &dialog);
    player.places = {"WelcomePopup"};
    Look();
    std::vector<std::string> found;
    for (auto& [what, where, story] : player.Complaints())
        found.push_back(where.substr(where.rfind('/') + 1) + " " + what);
    // A superset, because the dialog and the city around it may give rise to other complaints.
    EXPECT_THAT(found, testing::IsSupersetOf({"Dead does nothing", "Mute doesn't say why not",
                                              "Raw shows a placeholder", "Raw is too small", "Far runs out of sight"}));
}

// Whoever adds a scene, a panel or a dialog names it in the visit that comes by there.
TEST(EveryButtonVisits, LeaveNothingOut) {
    std::set<std::string> places;
    for (auto& file : std::filesystem::directory_iterator(AssetFolder() / "scenes")) places.insert(file.path().stem());
    Templates::SetAssets(AssetFolder());
    // "City/ArenaPanel" counts as ArenaPanel, while templates under City with another ending are
    // no places. Under Popups the ending doesn't matter.
    for (auto& path : Templates::All())
        if (path.starts_with("Popups/") || (path.starts_with("City/") && path.ends_with("Panel")))
            places.insert(path.substr(path.find('/') + 1));
    for (auto& visit : visits)
        for (auto* list : {visit.places, visit.newPlaces, visit.latePlaces})
            for (auto& place : Names(list)) places.erase(place);
    for (auto& place : places) EXPECT_TRUE(IsMeant("is never visited", place)) << place << " is never visited";
}

} // namespace
