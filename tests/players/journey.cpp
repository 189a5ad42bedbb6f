/*
 * Lists the journeys to test and walks a hero through them: into a run of the given kind, out of
 * it when the game is killed, and back in through the city's buttons. SetOut prepares the account
 * once, starts the run and checks that the right kind is on record. KillAndComeBack restarts the
 * game, and GoOn then picks the way back by kind. The seed decides class, account and word, while
 * a touch that finds nothing throws Finger::Stuck and so ends the journey.
 */
#include "players/journey.h"

#include <cstdlib>

#include "arena/arena_manager.h"
#include "classes/class_scriptable.h"
#include "core/seed_manager.h"
#include "run/run.h"
#include "run/tutorial_run.h"
#include "zones/zone_manager.h"

std::vector<Journey> Journey::All(const char* countVariable) {
    // An unset variable counts as 1, so with nothing set there is one seed, 1, and one journey of
    // each kind. With SEED=5 and a count of 2, seeds 5 and 6 run.
    auto setting = [](const char* name) { return std::getenv(name) ? std::atoi(std::getenv(name)) : 1; };
    std::vector<Journey> all;
    using enum RunKind;
    for (int seed = setting("SEED"); seed < setting("SEED") + setting(countVariable); seed++)
        for (auto [kind, name] : {std::pair{Story, "Story"},
                                  {Tutorial, "Tutorial"},
                                  {Tower, "Tower"},
                                  {Daily, "Daily"},
                                  {Custom, "Custom"},
                                  {Arena, "Arena"},
                                  {Challenge, "Riddle"}})
            all.push_back({kind, name, seed});
    return all;
}

JourneyTest::JourneyTest() {
    options.seed = seed;
    // The game's clock reads this object's member, so a test moves time by changing now. The
    // destructor has to take the source back, or the calendar would call into a dead object.
    Calendar::SetSource([this] { return now; });
}
JourneyTest::~JourneyTest() { Calendar::SetSource(nullptr); }

// ---- Into the run

void JourneyTest::SetOut() {
    // The flag belongs to the test object and outlives KillGame, so a second SetOut keeps the
    // account.
    if (!std::exchange(hasAccount, true)) OpenAccount();
    auto* heroClass = ClassOfTheJourney();
    if (kind == RunKind::Arena) {
        ArenaManager::StartRun(*Game().GetArenaDeravClass(heroClass), false);
        // Seeds 2, 3, 6 and 7 are ranked, 1, 4 and 5 are not; so both the odd and the even seeds
        // get each sort.
        ArenaManager::ArenaState().isRanked = seed % 4 > 1;
        finger.Wait(0.1f); // it is saved
        KillAndComeBack();
    } else if (kind == RunKind::Daily || kind == RunKind::Custom) {
        // Kept in a member because GoOn types the same word again to find this run after a
        // restart.
        if (kind == RunKind::Custom) word = WordFor(heroClass);
        OpenSeededRun();
        Touch("Actions/Setout/Start");
    } else if (kind == RunKind::Tutorial) StartTutorialRun(std::to_string(seed));
    else {
        auto hero = SaveManager::CreateStateData(*Game().GetDeravClass(heroClass));
        hero->GameSeed = std::to_string(seed);
        // Set before the lines below, which read it to choose between tower and story. A riddle
        // takes the story's side, hence the exception in the check at the end.
        hero->isChampion = kind == RunKind::Tower;
        if (hero->isChampion) Account().AllTowerStates.push_back({.Champion = hero});
        if (hero->isChampion) hero->playerTileIndex = -1;
        Saves().InitBaseState(hero);
        ::Run::Start(hero, ZoneManager::Instance()->GetZoneByName(hero->isChampion ? "Tower_Easy" : "Ruins_Easy"));
    }
    finger.Settle();
    while (kind == RunKind::Tower && Finger::DialogName() != "TowerMapPopup") finger.Step(); // the climb begins
    if (Record().Kind() != (kind == RunKind::Challenge ? RunKind::Story : kind))
        throw Finger::Stuck("it is another run");
}

// All modes are open. Every other account has the deeper basin, which changes the numbers on cards.
void JourneyTest::OpenAccount() {
    EnterCity([&](GameState& account) {
        if (kind != RunKind::Tutorial) account.zonesCompleted = {"Ruins_Easy", "Patch_Easy"};
        account.PlayerArenaName = "Crumb";
        account.TownHallUpgrades.isEndlessTowerUnlocked = true;
        account.TownHallUpgrades.PurchasedUpgrades = {34868};
        // Integer division pairs the seeds: 2 and 3 give 1 and get the upgrade, 4 and 5 give 0 and
        // don't.
        if (seed / 2 % 2) account.TownHallUpgrades.PurchasedUpgrades.push_back(38614);
    });
}

// Only the Necromancer has guests, so every other journey is his.
const char* JourneyTest::ClassOfTheJourney() const {
    static constexpr const char* others[]{"WARRIOR", "THIEF", "SORCERER", "ALCHEMIST", "BERSERKER", "BARD", "PALADIN"};
    // Even seeds go through the list in turn: 6 / 2 = 3 is the alchemist, and 14 / 2 = 7 wraps
    // round to the warrior.
    return seed % 2 ? "NECROMANCER" : others[size_t(seed / 2) % std::size(others)];
}
std::string JourneyTest::WordFor(const std::string& heroClass) const {
    // Tries walk3x0, walk3x1 and so on until the generator answers with the wanted class. There is
    // no upper limit, so a class that no word yields would loop forever.
    for (int number = 0;; number++) {
        auto each = "walk" + std::to_string(seed) + "x" + std::to_string(number);
        if (SeedManager::Instance()->GenerateCustomRunData(each).ClassName == heroClass) return each;
    }
}

void JourneyTest::OpenSeededRun() {
    if (kind == RunKind::Daily && Finger::DialogName() == "DailyRunPopup") return; // he comes from there
    if (kind == RunKind::Daily) return Touch("Modes/DailyRun");
    Touch("Modes/Seeds");
    Touch("CustomRunRequestPopup/Panel/Content/Word");
    finger.Type(word);
    Touch("CustomRunRequestPopup/Panel/Content/Plant");
}

// ---- And back

void JourneyTest::StartGameAgain() {
    Start();
    if (!finger.WaitUntil([] { return Game().Initialized(); }, 60)) throw Finger::Stuck("the game doesn't start");
    Touch("TapToStart");
}

void JourneyTest::KillGame() {
    finger.Tell("the game is killed");
    PlayerTest::Kill();
    StartGameAgain();
}

void JourneyTest::KillAndComeBack() {
    KillGame();
    GoOn();
}

// What the city has to tell after a while covers its buttons.
void JourneyTest::CloseNews() {
    static const std::set<std::string> waysIn{"DailyRunPopup", "CustomRunPopup", "ChallengesPopup"};
    // The ways in stay open because OpenSeededRun can continue from the daily one.
    while (Game().InCity() && Finger::Dialog() && !waysIn.contains(Finger::DialogName())) {
        finger.Back();
        finger.Settle();
    }
}

void JourneyTest::GoOn() {
    CloseNews();
    switch (kind) {
    case RunKind::Tutorial: return; // the title leads there
    case RunKind::Story:
    case RunKind::Challenge: return Touch("Run/GoOn");
    case RunKind::Tower: Touch("Bar/EndlessTower"); return Touch("Some/Climb");
    case RunKind::Daily:
    case RunKind::Custom: OpenSeededRun(); return Touch("Actions/Onward/GoOn");
    case RunKind::Arena: // perhaps to a fight, which waits for nobody
        Touch("Bar/Arena");
        CloseNews();
        // Taps directly, since Touch would also settle after the tap.
        if (!finger.WaitUntil([&] { return finger.Tap("Run/GoOn"); })) throw Finger::Stuck("no run goes on");
    }
}

// ---- Touches

bool JourneyTest::TryToTouch(std::string_view name) {
    // Only a tap that lands is followed by settling; false leaves it to the caller whether a
    // missing button matters.
    if (!finger.WaitUntil([&] { return finger.Tap(name); }, 3)) return false;
    finger.Settle();
    return true;
}
void JourneyTest::Touch(std::string_view name) {
    if (!TryToTouch(name)) throw Finger::Stuck("no finger reaches " + std::string(name));
}
