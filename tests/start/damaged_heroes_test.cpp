// Wrong values in a save with a hero under way in every mode: each run can be played on, or is gone and a copy is kept.
#include "arena/arena_manager.h"
#include "engine/json.h"
#include "engine/storage/preferences.h"
#include "modes/custom_run_manager.h"
#include "modes/daily_run_manager.h"
#include "run/run.h"
#include "support/battle_player.h"
#include "zones/zone_manager.h"

namespace {

using enum RunKind;
using Kinds = std::vector<RunKind>;

// Sets out once in every mode and keeps the account and the hero played last as JSON. For each
// case PlayWith damages copies of both, stores them, starts the game on them and plays every run
// that is left up to a turn with cards in hand. A run that loads but cannot be fought therefore
// fails as well.
class DamagedHeroesTest : public BattlePlayerTest {
protected:
    DamagedHeroesTest() {
        // Set before SetUp starts the game and kept over every restart, so that the daily run in
        // the save is still the one of today.
        Calendar::SetSource([] { return ParseDate("12/26/2026 10:00:00"); });
    }
    ~DamagedHeroesTest() override { Calendar::SetSource(nullptr); }

    void SetUp() override {
        EnterCity([](GameState& account) {
            account.zonesCompleted = {"Patch_Easy"};
            account.PlayerArenaName = "Dot";
            account.TownHallUpgrades.PurchasedUpgrades = {34868}; // the arena
            account.TownHallUpgrades.isEndlessTowerUnlocked = true;
        });
        // Goes back to the city after two seconds, which leaves the run under way while the next
        // mode sets out.
        auto setOut = [&](auto start) {
            start();
            Run(2);
            GoHome();
        };
        auto& zones = *ZoneManager::Instance();
        auto champion = NewHero(PlayerClass::BARD);
        champion->isChampion = true;
        Account().AllTowerStates = {{{0}, champion, "1", true, 7, 1}};
        setOut([&] { Run::Start(champion, zones.GetZoneByName("Tower_Easy")); });
        setOut([&] { Run::Start(NewHero(PlayerClass::THIEF), zones.DefaultZone()); });
        setOut([] { CustomRunManager::StartRun(CustomRunManager::CreateDeravData("moss", false)); });
        ArenaManager::StartRun(*Game().GetArenaDeravClass(PlayerClass::WARRIOR), false);
        setOut([] { ArenaManager::Instance()->ContinueRun(); });
        // The daily run comes last and is not left for the city, so the record taken below is that
        // of its hero.
        CustomRunManager::StartRun(CustomRunManager::CreateDeravData(DailyRunManager::Instance()->dailySeed, true));
        Run(2);
        account = Json::parse(ToSaveText(Account()));
        playedLast = Json::parse(ToSaveText(Record()));
    }

    // Into every hero, climb and arena run that has this field.
    static void Damage(Json& json, const Json::json_pointer& field, const Json& value) {
        // Goes down into the parts first and sets the field afterwards, so it never searches the
        // value it has just put in.
        if (!json.is_structured()) return;
        for (auto& part : json) Damage(part, field, value);
        // A run is known by one of these fields, and gets the value only where the whole path
        // exists already. So /Champion/currentStats/CurrentHP changes only entries with a
        // Champion, and /savedShopData only those that have a shop.
        bool isRun = json.contains("currentStats") || json.contains("Champion") || json.contains("savedShopData");
        if (isRun && json.contains(field)) json[field] = value;
    }

    // Answers the runs that are left; each was taken up from the city, and has come to a turn of its hero.
    Kinds PlayWith(const std::string& field, const Json& value) {
        // The pairs hold copies, so the damage of one case does not reach the next.
        for (auto [key, saved] : {std::pair{SaveManager::GAME_SAVE_PATH, account},
                                  std::pair{SaveManager::CHARACTER_SAVE_PATH, playedLast}}) {
            Damage(saved, Json::json_pointer(field), value);
            Preferences::SetText(key, saved.dump());
        }
        PlayerTest::Kill();
        StartGame();
        TakeErrors(); // the start may complain
        for (auto* button : {"Local/Choose", "ConfirmStateSelectionPopup/Panel/Content/Yes"}) {
            if (!SaveManager::HasPendingStateConflicts()) break; // else the online copy is offered instead
            Run(3);
            Tap(button);
        }
        Run(3);
        Tap("TapToStart");
        Wait("ShrinePanel");
        Run(1);
        Kinds left;
        // The kinds are written down before the first run is taken up, because playing changes the
        // account that these pointers lead into.
        for (auto* hero : Account().HeroesUnderWay()) left.push_back((*hero)->Kind());
        for (auto kind : left) {
            SCOPED_TRACE("kind " + std::to_string(int(kind)));
            TakeUp(kind);
            Fight(kind);
            GoHome();
        }
        return left;
    }

    void TakeUp(RunKind kind) {
        // The buttons that lead from the city to each run, tapped in this order. A new kind needs
        // a line here, or at() throws.
        const std::map<RunKind, std::vector<const char*>> ways{
            {Story, {"Bar/Shrine", "ShrinePanel/Run/GoOn"}},
            {Tower, {"Bar/EndlessTower", "Some/Climb"}},
            {Daily, {"Bar/Shrine", "Modes/DailyRun", "Onward/GoOn"}},
            {Custom, {"Onward/GoOn"}},
            {Arena, {"Bar/Arena", "Run/GoOn"}},
        };
        // The custom run is found by its seed, which has to be the one SetUp started it with.
        if (kind == Custom) CustomRunManager::OpenCustomRunPopup("moss");
        for (auto* button : ways.at(kind)) {
            Run(0.6f);
            Tap(button);
        }
        Wait(kind == Arena ? "Ways/Fight" : "MapV2/Hud");
        Run(1);
    }

    void Fight(RunKind kind) {
        // The buttons could have led to another run that also works, so the kind is checked first.
        // A failed ASSERT leaves only this method; PlayWith goes on with the next kind.
        ASSERT_EQ(::Hero().Rules().kind, kind);
        PopupManager::Instance()->CloseAllPopups(true);
        if (kind == Arena) ArenaManager::LoadBattle(ArenaManager::ChooseOpponent());
        else {
            // A fixed opponent, so that the fight does not depend on where the hero stands on its
            // map.
            Game().EncounterData = Meet({"Aphid"}, false);
            Game().StartBattle();
        }
        WaitFor([] { return BattleManager::Instance() && Hero().isCurrentTurn && Hero().hand->cardsInHand() > 0; });
    }

    void GoHome() {
        Game().GoToCity();
        Run(1.5f);
        PopupManager::Instance()->CloseAllPopups(true);
    }

    // Written at the end of SetUp and only copied from then on.
    Json account, playedLast;
};

TEST_F(DamagedHeroesTest, AreMendedOrDropped) {
    const Kinds all{Story, Arena, Tower, Daily, Custom};
    // The kinds left are compared with their order, so they have to stand as HeroesUnderWay lists
    // them. A zone that does not exist costs the story, daily and custom runs, but not the arena
    // and the tower; the tutorial class in playerStateData costs only the arena run.
    const struct {
        const char* field;
        Json value;
        Kinds left;
    } cases[]{
        {"/id", "", all},
        {"/IsDailyRun", false, all},
        {"/isChallenge", true, all},
        {"/zoneLevel", "Atlantis", {Arena, Tower}},
        {"/currentStats", Json::object(), all},
        {"/Champion/currentStats/CurrentHP", 0, all},
        {"/savedShopData", std::vector<Json>(9, {{"ItemID", 104}}), all},
        {"/playerStateData/Class", "WARRIOR_TUTORIAL", {Story, Tower, Daily, Custom}},
    };
    for (auto& [field, value, left] : cases) {
        SCOPED_TRACE(field);
        EXPECT_EQ(PlayWith(field, value), left);
        // PlayWith has already taken the errors of the start, so one found here arose while the
        // runs were played.
        EXPECT_THAT(TakeErrors(), testing::IsEmpty());
    }
    // The unknown zone is the first case that loses runs, so its copy has to be the first one
    // kept.
    EXPECT_THAT(Saves().LoadPref("/Game.json.backup1"), testing::HasSubstr("Atlantis"));
}

} // namespace
