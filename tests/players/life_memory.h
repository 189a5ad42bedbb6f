// What a player remembers of a life, and holds the game to: the heroes who were left waiting, the foes that fell and
// the lands that were won, the lessons that were given.
#pragma once

#include <map>
#include <set>

#include "engine/object.h"

class BattleManager;
class TutorialPopup;
enum class TutorialType : int;

class LifeMemory {
public:
    void Watch(); // after each frame

    void BreaksOff();                      // the scene is left in the middle: its unfinished lessons may come again
    void MayChange(const std::string& id); // in the next step: a waiting hero is given something, or given up
    void Expires(const std::string& id);   // the run may be gone from now on
    void BeginsAtTheDoorstep();            // whose lessons are all given anew

    std::vector<std::string> Complaints(); // each is told once

private:
    void WatchLesson();
    void WatchBattle();
    void WatchRun();
    void Count(std::string_view tracker, const std::string& what = "");
    void CheckWaitingHeroes();
    void CheckSaved();
    void CheckQuests();
    void CheckWhosWho();
    void Expect(const std::string& what, int counted, int& remembered);

    std::vector<std::string> complaints;

    std::map<std::string, std::string> waiting; // by id: the record as it was left
    std::set<std::string> excused, expired;     // ids

    std::set<TutorialType> given, givenHere; // ever; in this scene
    Ref<TutorialPopup> lesson;
    Ref<Object> scene;

    std::map<std::string, int> quests; // progress of those that are possible
    std::map<std::string, int> kills;  // by foe
    std::map<std::string, int> wins;   // by land
    std::set<std::string> missed;      // by Who's Who, and told
    std::set<int> cards, perks;        // that a hero has had
    std::string land;                  // of the run that is played; empty where it doesn't count for the story
    Ref<BattleManager> countedBattle;
    Ref<Object> countedTally;
};
