// Twins: at a moment picked by chance one hero stays where he is, and his twin leaves and comes back. From there on
// both meet the same, step for step: foes with all their numbers, offers, prices, quests and the clock.
//
// The one who stays does so in a copy of the process. TWINS=50 in the environment plays by so many seeds, SEED=7 names
// the first one.
#include <regex>

#include "app/popup_manager.h"
#include "app/question_popup.h"
#include "arena/arena_item.h"
#include "arena/arena_manager.h"
#include "battle/combatants/enemy.h"
#include "battle/combatants/player.h"
#include "battle/energy/energy.h"
#include "battle/energy/energy_scriptable.h"
#include "battle/energy/hand.h"
#include "battle/flow/battle_manager.h"
#include "battle/flow/encounter_data.h"
#include "battle/flow/enemy_battle_manager.h"
#include "classes/skill_activation_progress.h"
#include "core/random_extensions.h"
#include "engine/json.h"
#include "engine/storage/preferences.h"
#include "events/event_popup.h"
#include "items/inventory.h"
#include "items/inventory_slot.h"
#include "items/item.h"
#include "items/item_scriptable.h"
#include "map/map.h"
#include "perks/powerups/perk.h"
#include "perks/statuses/status_effect.h"
#include "players/journey.h"
#include "players/sight.h"
#include "players/trial.h"
#include "zones/zone_definition.h"

namespace {

class Twins : public JourneyTest {
protected:
    Twins() { // they lie over what can be tapped else, or nearly
        finger.avoids = [](const Object& button) { return button.name == "Signs"; };
    }

    void Play() {
        SetOut();
        if (kind == RunKind::Challenge) GoOn();
        if (kind != RunKind::Tower && kind != RunKind::Tutorial && Map::Instance() && OneIn(3)) SkipToTheLastMap();
        for (int moment = 0; moment < 3 && IsOut(); moment++) {
            Wander();
            if (IsOut()) Part();
        }
    }
    void SkipToTheLastMap() {
        finger.Tell("---- on the land's last map");
        Map::GoToMap(int(CurrentZone().mapDefinitions.size()));
        finger.Settle();
    }

    // ---- Before they part

    static bool IsOut() { // and not just told how it has ended
        return Finger::HeroOnScreen() && !Finger::Find("TallyScreenPopup") && !Finger::Find("ArenaEndPopup");
    }
    static bool IsFighting() {
        auto* battle = BattleManager::Instance();
        return battle && battle->GetOutcome() == BattleManager::Outcome::None;
    }
    bool IsWatching() const { return kind == RunKind::Arena && IsFighting(); } // nobody waits for him there

    // A fight that is left begins anew, so they part when it has just begun. A question that is left wasn't
    // asked, and what has happened is told once.
    static bool IsAMoment() {
        for (auto* dialog : PopupManager::Instance()->AllActivePopups())
            if (dynamic_cast<QuestionPopup*>(dialog) || Finger::OnlyTells(*dialog)) return false;
        return !BattleManager::Instance() || (IsFighting() && BattleManager::Instance()->Player->TurnsPlayed <= 1);
    }

    void Wander() {
        for (int steps = finger.chance.Next(12); IsOut() && (steps > 0 || !IsAMoment()); steps--) {
            if (IsWatching()) finger.Settle();
            Step();
        }
    }

    void Step() {
        if (Finger::Dialog()) touched.emplace_back(Finger::Dialog());
        if (kind != RunKind::Arena || Finger::Dialog()) return finger.Step();
        if (OneIn(3)) return GoToTheFight();
        BuyACard();
    }
    void BuyACard() {
        if (OneIn(3)) finger.Tap("Freeze");
        auto offers = Finger::Find("Screen/Goods")->GetAllInChildren<Item>();
        auto cells = Finger::Find("Own/Items")->GetAllInChildren<InventorySlot>();
        if (offers.size() < 3) return; // a shop that is nearly empty is filled again for whoever comes back
        finger.Drag(GetRandom(finger.chance, offers)->GetObject(), GetRandom(finger.chance, cells)->GetObject());
        finger.Settle();
    }
    void GoToTheFight() {
        finger.Tap("Ways/Fight");
        finger.WaitUntil([&] { return IsFighting() || (Finger::Dialog() && finger.Tap("Yes")); });
        finger.WaitUntil(IsFighting);
    }

    // Riddles have no way back: they are tried again.
    void GoOn() {
        if (kind != RunKind::Challenge) return JourneyTest::GoOn();
        if (IsOut()) LeaveByTheSettings();
        CloseNews();
        if (Finger::DialogName() != "ChallengesPopup") Touch("Modes/Dojo");
        TryToTouch("ChallengeClassItem#" + std::to_string(1 + seed % 8)); // or its riddles are open still
        if (!TryToTouch("ChallengeItem#1/Open/Play")) Touch("ChallengeItem#1/Open/Again");
    }

    // ---- The twins

    struct Way {
        const char* name;
        void (Twins::*go)(); // ends in the city, or where he was
    };

    void Part() {
        auto way = GetRandom(finger.chance, WaysFromHere());
        int future = finger.chance.Next();
        isAmidstAChoice = Finger::Dialog() && std::ranges::count(touched, Finger::Dialog()) > 0;
        bool isFight = IsFighting(), waitsInTheCity = CanLeaveByTheSettings() && kind != RunKind::Tutorial && OneIn(4);
        if (waitsInTheCity) LeaveByTheSettings();
        finger.Tell("---- one stays, one " + std::string(way.name));
        Notebook notes;
        auto trouble = InACopy([&] {
            if (waitsInTheCity) GoOn();
            if (isFight && Finger::DialogName() == "EncounterPopup") Touch("Fight");
            GoAhead(future, [&](int step, const std::string& met) { notes.Add(std::to_string(step), met); });
        });
        if (!trouble.empty()) throw Finger::Stuck("who stays comes to grief: " + trouble);

        if (kind == RunKind::Challenge) finger.PlayEnergy(); // a turn would end it
        else if (IsFighting() && !IsWatching())
            for (int turns = finger.chance.Next(3); turns > 0 && IsFighting(); turns--) finger.PlayTurn();
        finger.Wait(IsWatching() ? 1 : 20);
        if (isFight && !IsFighting()) return; // decided already, and saved
        double clock = IsOut() ? Clock() : 0;
        (this->*way.go)();
        if (!IsOut()) GoOn();
        if (IsOut() && Clock() < clock)
            throw Finger::Stuck("the clock goes back from " + std::to_string(clock) + " to " + std::to_string(Clock()));
        if (isFight && Finger::DialogName() == "EncounterPopup") Touch("Fight");
        GoAhead(future, [&](int step, const std::string& met) {
            auto difference = Difference(notes.All().at(std::to_string(step)), met);
            if (!difference.empty())
                throw Finger::Stuck("who " + std::string(way.name) + " finds something else after " +
                                    std::to_string(step) + " steps:" + difference);
        });
    }

    void GoAhead(int future, const std::function<void(int, const std::string&)>& note) {
        if (kind == RunKind::Arena) {
            finger.WaitUntil([] { return IsFighting() || Finger::IsAwaited(); });
            note(0, Met());
            if (!IsFighting()) return;
            finger.Settle();
            return note(1, ToSaveText(ArenaManager::ArenaState().enemyResults)); // what comes next is by chance
        }
        for (int step = 0; step < (isAmidstAChoice ? 1 : 5); step++) { // half a choice is forgotten
            finger.chance = SeededRandom(future + step);
            if (step > 0 && IsOut()) Step();
            finger.Wait(2);
            note(step, Met());
        }
    }

    // Nobody else may have the saves open while the process is copied; the copy goes on with saves of its own.
    std::string InACopy(const std::function<void()>& deed) {
        auto ofTheCopy = data / "copy";
        Preferences::Open({});
        std::filesystem::remove_all(ofTheCopy);
        std::filesystem::create_directory(ofTheCopy);
        for (auto& file : std::filesystem::directory_iterator(data))
            if (file.is_regular_file()) std::filesystem::copy(file, ofTheCopy / file.path().filename());
        auto trouble = Trial::Run([&] {
            Preferences::Open(ofTheCopy);
            try {
                deed();
            } catch (const std::exception& stuck) {
                std::cerr << stuck.what() << "\n" << finger.Story();
                throw;
            }
        });
        Preferences::Open(data);
        return trouble;
    }

    // ---- What is met

    static double Clock() {
        auto played = ParseTimeSpan(Record().TotalRunTime) + Game().TimeSpentPlayingFromLastPlayerSave.Elapsed();
        return TotalSeconds(played);
    }

    static std::string Met() {
        std::string met = "scene: " + Scenes::Active().name + "\ndialog: " + Finger::DialogName() + "\n";
        if (Game().playerState) Game().playerState->WriteObjects();
        if (IsOut()) Add(met, Record().isChampion ? "climber" : "hero", ToSaveText(Record()));
        if (IsOut()) met += "skill: " + Game().playerState->skillProgress->ChargeText() + "\n";
        Add(met, "account", ToSaveText(Account()));
        for (auto* offer : Scenes::FindAll<ArenaItem>())
            met += "offer: " + offer->GetObject().GetInChildren<Item>()->itemInfo->Name +
                   (offer->IsLocked() ? ", locked\n" : "\n");
        for (auto* card : Scenes::FindAll<Item>(true))
            if (card->InShop()) met += card->itemInfo->Name + " costs " + std::to_string(card->Price()) + "\n";
        if (dynamic_cast<EventPopup*>(Finger::Dialog()))
            for (auto& words : Sight().Words())
                if (!std::regex_search(words, std::regex("\\d:\\d\\d"))) met += "words: " + words + "\n";
        if (!IsFighting()) return met;
        auto& battle = *BattleManager::Instance();
        met += "boss: " + std::to_string(battle.encounter->IsBossEncounter) + "\n";
        met += "seed: " + std::to_string(battle.encounter->Seed) + "\n";
        Add(met, *battle.Player);
        for (auto* enemy : battle.enemyBattleManager->EnemiesAlive()) Add(met, *enemy);
        return met;
    }
    static void Add(std::string& met, const std::string& name, const std::string& record) {
        static const std::regex mayDiffer(
            "TotalRunTime|lastUpdateDate|totalPlayTime|AppearTime" // the clock is compared by itself
            "|IsKnown|FirstAcknowledged"                           // on his way the city has shown him cards
            "|summonedSlimes"                                      // those who wait there come by chance
            "|Champion/hasKey|climber/hasKey"                      // every floor gives him one
            "|hero/id|hero/playerDeravSkin");                      // each try of a riddle has a hero of its own
        auto values = Json::parse(record).flatten();
        for (auto& [path, value] : values.items())
            if (!std::regex_search(name + path, mayDiffer)) met += name + path + ": " + value.dump() + "\n";
    }
    static void Add(std::string& met, const Character& fighter) {
        auto name = fighter.CharacterName();
        auto& stats = *fighter.currentStats;
        Add(met, name, ToSaveText(stats));
        met += name + "/life: " + std::to_string(stats.MaxHP()) + "\n";
        if (fighter.playerState) met += name + "/plan: " + fighter.playerState->AutoClassSkillData.conditionJson + "\n";
        for (auto& perk : stats.allCurrentPerks) met += name + "/perk: " + perk->name + "\n";
        for (auto& status : stats.statusEffects) met += name + "/status: " + status->name + "\n";
        for (auto* card : fighter.inventory->Items()) met += name + "/card: " + card->itemInfo->Name + "\n";
        for (auto* energy : fighter.hand->energies)
            met += name + "/energy: " + std::to_string(int(energy->energyData->EnergyType)) + "\n";
    }

    static std::string Difference(const std::string& one, const std::string& other) {
        auto lines = [](const std::string& text) {
            std::multiset<std::string> all;
            std::istringstream stream(text);
            for (std::string line; std::getline(stream, line);) all.insert(line);
            return all;
        };
        auto a = lines(one), b = lines(other);
        std::string difference;
        auto add = [&](const char* mark, const auto& from, const auto& without) {
            std::vector<std::string> left;
            std::ranges::set_difference(from, without, std::back_inserter(left));
            for (auto& line : left) difference += mark + line;
        };
        add("\n    - ", a, b);
        add("\n    + ", b, a);
        return difference;
    }

    // ---- Ways out, and back

    std::vector<Way> WaysFromHere() const {
        std::vector<Way> ways{
            {"closes the game", &Twins::Close},
            {"is put aside, and ended by the phone", &Twins::BePutAside},
        };
        if (!IsFighting()) ways.push_back({"sleeps for a night", &Twins::Sleep}); // a fight would go on
        if (kind != RunKind::Tutorial) ways.push_back({"comes back the next day", &Twins::ComeBackTomorrow});
        if (kind != RunKind::Tutorial && !(kind == RunKind::Arena && ArenaManager::ArenaState().isRanked)) // it is over
            ways.push_back({"comes back after a week", &Twins::ComeBackNextWeek});
        if (CanLeaveByTheSettings()) ways.push_back({"leaves by the settings", &Twins::LeaveByTheSettings});
        return ways;
    }
    static bool CanLeaveByTheSettings() { return IsOut() && !Finger::Dialog(); } // it would cover them

    void Close() {
        Quit();
        StartGameAgain();
    }
    void BePutAside() {
        App::Pause(true);
        KillGame();
    }
    void Sleep() {
        App::Pause(true);
        now += 9h;
        App::Pause(false);
    }
    void ComeBackTomorrow() { ComeBackAfter(24h); }
    void ComeBackNextWeek() { ComeBackAfter(7 * 24h); }
    void ComeBackAfter(TimeSpan absence) {
        App::Pause(true);
        PlayerTest::Kill();
        now += absence;
        StartGameAgain();
    }
    void LeaveByTheSettings() {
        if (!IsOut()) return;                           // he has already
        for (auto* name : {"Settings", "Leave", "Yes"}) // a fight in the arena goes on meanwhile
            if (!finger.WaitUntil([&] { return finger.Tap(name); }, 3))
                throw Finger::Stuck("no finger reaches " + std::string(name));
        finger.Settle();
        if (kind == RunKind::Tutorial) Touch("TapToStart");
    }

    Trial::PlainScreen screen;
    std::vector<Ref<BasePopUp>> touched;
    bool isAmidstAChoice = false; // in an open dialog, or at another tab of it
};

TEST_P(Twins, MeetTheSame) {
    try {
        Play();
    } catch (const std::exception& wrong) {
        if (std::getenv("SHOT")) Shot(std::getenv("SHOT"));
        FAIL() << wrong.what() << "\nafter\n" << finger.Story();
    }
}

// Unless the environment tells others, those whose seeds have noticed what twins are there for: a fight that was left
// is dealt as before (the story, a word, the Doorstep), a tile offers the same (the climb), a rival keeps his plan and
// the health that he has bought (the arena's 10), locked cards stay locked (its 12), and what was gathered is counted
// behind the next dialog, too (the day's road, 1011).
std::vector<Journey> Journeys() {
    if (std::getenv("TWINS") || std::getenv("SEED")) return Journey::All("TWINS");
    using enum RunKind;
    return {{Story, "Story", 4}, {Custom, "Custom", 4},  {Tutorial, "Tutorial", 1},
            {Tower, "Tower", 4}, {Arena, "Arena", 10},   {Arena, "Arena", 12},
            {Daily, "Daily", 1}, {Daily, "Daily", 1011}, {Challenge, "Riddle", 1}};
}

INSTANTIATE_TEST_SUITE_P(Players, Twins, testing::ValuesIn(Journeys()),
                         [](auto& journey) { return journey.param.name + std::to_string(journey.param.seed); });

} // namespace
