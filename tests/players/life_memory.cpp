/*
 * Remembers what a player has seen happen and complains where the game's records say otherwise.
 * Watch gathers after each frame: lessons as they are shown, kills when a battle is won, lands
 * when a tally tells of a victory. Complaints then runs the checks on waiting heroes, quests,
 * Who's Who and the save, hands over what was found and empties the list. Expect takes over the
 * game's number after a mismatch, and missed keeps what was told, so that an error doesn't repeat
 * at each step.
 */
#include "players/life_memory.h"

#include "app/popup_manager.h"
#include "battle/combatants/enemy.h"
#include "battle/combatants/enemy_ai_base.h"
#include "battle/flow/battle_manager.h"
#include "battle/flow/enemy_battle_manager.h"
#include "classes/class_scriptable.h"
#include "core/account.h"
#include "core/save_manager.h"
#include "engine/json.h"
#include "engine/storage/preferences.h"
#include "map/map.h"
#include "quests/quest_manager.h"
#include "quests/quest_tracker.h"
#include "run/run_result.h"
#include "support/finger.h"
#include "tutorials/tutorial_manager.h"
#include "tutorials/tutorial_popup.h"
#include "zones/zone_manager.h"

namespace {

using enum TutorialType;

// Whenever their moment comes, or until they are heeded.
const std::set<TutorialType> hints = {Warrior_Tutorial_Idle_Use_Energy, Warrior_Tutorial_Idle_End_Turn,
                                      Warrior_Tutorial_Battle_Heal, Battle_Warrior_Final, Map_Door_Step_1};
// For the pupil at the Doorstep alone.
const std::set<TutorialType> pupils = {Map_Start_Step_1,
                                       Battle_Start_Step_1,
                                       Battle_Start_Step_3,
                                       Battle_Start_Step_4,
                                       Battle_Victory_Step_1,
                                       Battle_Victory_Step_2,
                                       Battle_Victory_Step_3,
                                       Battle_Start_Step_ItemInfo,
                                       Battle_Real_Step_1,
                                       Map_Inventory_Step_1,
                                       Map_Inventory_Step_2,
                                       Map_Inventory_Step_3,
                                       Map_Inventory_Step_4,
                                       Map_Key_Step_1,
                                       Map_Door_Step_1,
                                       Warrior_Tutorial_Idle_Use_Energy,
                                       Warrior_Tutorial_Idle_End_Turn,
                                       Warrior_Tutorial_Battle_Heal};

constexpr auto HeroOnScreen = Finger::HeroOnScreen;

bool IsAtTheDoorstep() { return HeroOnScreen() && HeroOnScreen()->Kind() == RunKind::Tutorial; }

bool IsForHeroOnScreen(TutorialType lesson) {
    if (pupils.contains(lesson)) return IsAtTheDoorstep();
    auto* hero = HeroOnScreen();
    if (NameOf(lesson).starts_with("Arena")) return hero && hero->Kind() == RunKind::Arena;
    if (NameOf(lesson).starts_with("Tower")) return hero && hero->Kind() == RunKind::Tower;
    // Of the lessons that are left, one tied to no class suits anybody, even with no hero on
    // screen; one tied to a class needs a hero of just that class.
    bool isOfClass =
        std::ranges::any_of(Game().DeravClasses(), [&](auto& each) { return each.second->tutorialType == lesson; });
    return !isOfClass || (hero && Game().GetDeravClass(hero->Class)->tutorialType == lesson);
}

// The fields in which two records differ.
std::string FieldsChanged(const std::string& before, const std::string& after) {
    std::string fields;
    // The diff is a list of changes, each with the path of its field. A single change to Gold
    // gives " /Gold", with the space in front, which CheckSaved relies on when it compares the
    // whole text.
    for (auto& change : Json::diff(Json::parse(before), Json::parse(after)))
        fields += " " + change["path"].get<std::string>();
    return fields;
}

} // namespace

void LifeMemory::Watch() {
    WatchLesson();
    WatchBattle();
    WatchRun();
}

std::vector<std::string> LifeMemory::Complaints() {
    CheckWaitingHeroes();
    CheckQuests();
    CheckWhosWho();
    CheckSaved();
    if (Map::Instance() && !Finger::Dialog() && !IsAtTheDoorstep() && Finger::Find("MapArrow"))
        complaints.push_back("the pupil's arrow is shown to somebody else");
    return std::exchange(complaints, {});
}

void LifeMemory::Expect(const std::string& what, int counted, int& remembered) {
    // Counted 3 against a remembered 2 is told as "3, not 2"; then 3 is written back through the
    // reference, and the next check is quiet unless the two part again.
    if (counted != remembered)
        complaints.push_back(what + ": " + std::to_string(counted) + ", not " + std::to_string(remembered));
    remembered = counted;
}

// A kill would lose nothing. A battle is saved when it is won, Who's Who when it is closed, the champion on
// show with whatever comes next.
void LifeMemory::CheckSaved() {
    if (Game().InBattle() || Finger::DialogName() == "BestiaryPopup") return;
    auto live = ToSaveText(Account()), saved = Preferences::GetText(SaveManager::GAME_SAVE_PATH);
    if (saved.empty() || live == saved) return;
    auto fields = FieldsChanged(saved, live);
    // That field is passed over only when it is the sole change; together with another, both are
    // told.
    if (fields != " /LastTowerStateSelectedIndex") complaints.push_back("the account isn't saved:" + fields);
}

// ---- Lessons

void LifeMemory::WatchLesson() {
    auto* shown = Finger::Lesson();
    if (!shown || lesson == shown) return;
    lesson = shown;
    // Another root object means another scene, so the lessons of the last one no longer count as
    // given here.
    if (auto* root = &shown->GetObject().Root(); !(std::exchange(scene, root) == root)) givenHere.clear();
    auto type = shown->Tutorial();
    auto name = "the lesson " + std::string(NameOf(type));
    if (!IsForHeroOnScreen(type)) complaints.push_back(name + " is given to the wrong hero");
    // The insert stands first so that hints are recorded too; whether a repeat is a complaint is
    // asked only after it fails.
    if (!given.insert(type).second && !hints.contains(type)) complaints.push_back(name + " comes twice");
    givenHere.insert(type);
}

void LifeMemory::BreaksOff() {
    // Forgets nothing once the scene is gone, so it must be called before the game is closed or
    // the run is left. Finished lessons stay in given and would be told if they came again.
    for (auto type : std::exchange(givenHere, {}))
        if (scene && !TutorialManager::HasCompletedTutorial(type)) given.erase(type);
}

void LifeMemory::BeginsAtTheDoorstep() {
    for (auto type : pupils) given.erase(type);
}

// ---- Heroes who wait

void LifeMemory::MayChange(const std::string& id) { excused.insert(id); }
// Unlike the excuses, which last for one check, this holds for the rest of the life.
void LifeMemory::Expires(const std::string& id) { expired.insert(id); }

void LifeMemory::CheckWaitingHeroes() {
    std::map<std::string, std::string> now;
    for (auto* hero : Account().HeroesUnderWay())
        if (!excused.contains((*hero)->id)) now[(*hero)->id] = ToSaveText(**hero);
    // A hero still under way must match his old record; one who is missing must have been let go
    // by Expires. Excused heroes are left out of now as well, so their record is taken up anew
    // only at the next check without an excuse.
    for (auto& [id, before] : waiting) {
        if (excused.contains(id) || (now.contains(id) ? now[id] == before : expired.contains(id))) continue;
        auto name = "the hero who waits in " + Json::parse(before).value("zoneLevel", "");
        complaints.push_back(name + (now.contains(id) ? " has changed:" + FieldsChanged(before, now[id]) : " is gone"));
    }
    waiting = std::move(now);
    excused.clear();
}

// ---- What has happened

void LifeMemory::WatchBattle() {
    auto* battle = BattleManager::Instance();
    if (!battle || !HeroOnScreen() || RunResult::IsForNothing(*HeroOnScreen())) return;
    // The exchange is reached only once the battle is won, so a battle still being fought isn't
    // marked as counted, and the fallen are counted on one frame only.
    if (battle->GetOutcome() != BattleManager::Outcome::Won || std::exchange(countedBattle, battle) == battle) return;
    for (auto* enemy : battle->enemyBattleManager->enemiesDied) {
        kills[enemy->Brain()->enemyID]++;
        Count("QuestKillMonsterTracker", enemy->Brain()->enemyID);
        if (enemy->Brain()->enemyType == EnemyType::Boss) Count("QuestKillBossesTracker");
    }
}

void LifeMemory::WatchRun() {
    if (auto* hero = HeroOnScreen()) excused.insert(hero->id);
    // Noted on the open map and kept, since the tally comes when a dialog covers it. A run that is
    // for nothing leaves it empty, and then no win is counted.
    if (auto* hero = HeroOnScreen(); hero && Map::Instance() && !Finger::Dialog())
        land = hero->Rules().countsForStory && !RunResult::IsForNothing(*hero) ? hero->zoneLevel : "";
    if (Finger::DialogName().empty()) return;
    auto* tally = &PopupManager::Instance()->AllActivePopups().back()->GetObject();
    if (tally->name != "TallyScreenPopup" || std::exchange(countedTally, tally) == tally) return;
    if (land.empty() || !tally->Find("Panel/Banner/Won")->IsActive()) return; // it may still be to come
    wins[land]++;
    for (auto* tracker : {"QuestAnyClearZoneTracker", "QuestClearZoneTracker", "QuestTowerZoneCompletedTracker"})
        Count(tracker, land);
}

// ---- Quests

// For each possible quest with such a tracker, unless that names another land or other foes.
void LifeMemory::Count(std::string_view tracker, const std::string& what) {
    for (auto& quest : QuestManager::Instance()->allQuests) {
        if (!quests.contains(quest->name) || quest->questTracker->GetType().name != tracker) continue;
        auto* hunt = dynamic_cast<const QuestKillMonsterTracker*>(quest->questTracker.Get());
        if (hunt && !hunt->monstersToKill.empty() && !std::ranges::count(hunt->monstersToKill, what)) continue;
        // The written tracker is searched for the land with its slash and closing quote, so that a
        // win in "Wood" doesn't count for "Zones/Woodland". A tracker that names no land counts
        // everywhere.
        auto written = WriteValue(quest->questTracker);
        if (written.find("Zones/") == written.npos || written.find("/" + what + '"') != written.npos)
            quests[quest->name]++;
    }
}

void LifeMemory::CheckQuests() {
    static const std::set<std::string_view> counted = {"QuestKillMonsterTracker", "QuestKillBossesTracker",
                                                       "QuestClearZoneTracker", "QuestTowerZoneCompletedTracker"};
    auto& manager = *QuestManager::Instance();
    for (auto& quest : manager.allQuests) {
        // A quest that is no longer possible is forgotten, so it starts from 0 again if it
        // returns.
        if (!TownHall().isTavernUnlocked() || !quest->CanBeActivated()) {
            quests.erase(quest->name);
            continue;
        }
        // What becomes possible on a run counts from the return to the city on.
        bool isNew = Game().InCity() && quests.try_emplace(quest->name, 0).second;
        if (isNew && !std::ranges::count(manager.activeQuests, quest))
            complaints.push_back(quest->name + " is possible, but nobody counts for it");
        if (!quests.contains(quest->name) || !counted.contains(quest->questTracker->GetType().name)) continue;
        // Both sides are capped at the target, so 7 fallen for a target of 5 compare as 5 and 5.
        // Being a reference, progress lets Expect correct the memory itself.
        int& progress = quests[quest->name] = std::min(quests[quest->name], quest->targetProgress);
        Expect(quest->name, std::min(quest->CurrentProgress(), quest->targetProgress), progress);
    }
}

// ---- Who's Who; whoever has no page in it is passed over

void LifeMemory::CheckWhosWho() {
    if (auto* hero = HeroOnScreen(); hero && hero->Rules().hasMap) {
        for (auto* grid : {&hero->Inventory, &hero->backPack})
            for (auto& card : *grid) cards.insert(card.id);
        perks.insert(hero->CurrentPerks.begin(), hero->CurrentPerks.end());
    }
    auto& book = Account().BestiaryGameState;
    auto expectKnown = [&](const std::string& what, auto& pages, int id) {
        auto* page = pages.Find(std::to_string(id));
        // The insert comes last, so only an unknown page is noted, and it is told once.
        if (page && !page->IsKnown && missed.insert(what + std::to_string(id)).second)
            complaints.push_back("Who's Who doesn't know the " + what + " " + std::to_string(id));
    };
    for (int id : cards) expectKnown("card", book.BestiaryItemsGameState.ItemsStateByItemID, id);
    for (int id : perks) expectKnown("perk", book.BestiaryPerksGameState.PerksStateByPerkID, id);

    for (auto& [foe, page] : book.BestiaryAdventureZonesGameState.EnemiesDatabaseByEnemyIDMap) {
        // This has to run first: it sets kills to the game's own count, so the two checks below
        // hold the page against itself and don't repeat the same error.
        Expect("Who's Who counts as fallen " + foe, page.KillCount, kills[foe]);
        if (kills[foe] > 0 && !page.IsKnown && missed.insert(foe).second)
            complaints.push_back("Who's Who doesn't know " + foe);
        for (auto& [name, story] : page.LoreQuestStatesByQuestID)
            if (name.ends_with("Index: 0") && !story.IsCompleted && story.CurrentProgress != kills[foe] &&
                missed.insert(name).second)
                complaints.push_back("the story of " + foe + " hasn't counted all who fell");
    }
    auto& groups = book.BestiaryAdventureZonesGameState.AllBestiaryZoneGameStateDataByZoneGroupNameMap;
    // wins is filled under the hero's zoneLevel and read here under the zone's name, so the two
    // must be the same text.
    for (auto& group : ZoneManager::Instance()->allZones)
        for (auto& zone : group->zones)
            Expect("Who's Who counts as won " + zone->name,
                   groups.Find(group->zoneGroupName)->AllBestiaryZoneGameStateDataByZoneMap.Find(zone->zoneName)->Wins,
                   wins[zone->name]);
}
