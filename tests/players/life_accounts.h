// A player's own sums of gold, resources and tokens: of the account, and of each hero on a map. They begin at nothing
// and change only by what the screen has said: a price, a reward, a tally.
#pragma once

#include <map>

#include "engine/object.h"

class BattleManager;
class MapTile;

class LifeAccounts {
public:
    using Amounts = std::map<std::string, float>; // "gold", and resources by name

    void Watch();                                                // after each frame
    void Reckon(Object& control);                                // that is about to be tapped
    void PassOn(const Amounts& gift, const std::string& heroId); // it was shown to the account, but is for this hero

    static bool IsBeingPaid();              // a dialog has yet to say what it brings
    std::vector<std::string> Differences(); // to what the game has; each is told once

private:
    Amounts& OfHero();
    void Read(const Object& dialog);
    void ReadTally(const Object& tally);
    void WatchLesson();
    void WatchTile();
    void WatchLeague();
    void WatchBattle();

    Amounts account;
    std::map<std::string, Amounts> heroes; // by id
    std::vector<float> mayCost;            // the numbers on the decision of an event; not every number is a price
    std::vector<std::string> wrongTallies;
    std::string wanderer; // the id of who was on a map last
    bool isClimbing = false;
    float shareOfRanked = 0; // of the run in the arena

    std::vector<Ref<Object>> read; // dialogs
    Ref<BattleManager> paidBattle;
    Ref<MapTile> gathering; // the hero is on the way there
    Amounts liesThere;
};
