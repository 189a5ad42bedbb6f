// The run that is played: its hero, the battle at hand, and what becomes of both. GameManager has it, and the names
// by which the game calls it.
#pragma once

#include <memory>

#include "core/run_kind.h"
#include "engine/definition.h"
#include "engine/task.h"

class EncounterData;
class PlayerState;
class ZoneDefinition;
struct RunResult;

class Run : public Referable {
public:
    std::shared_ptr<PlayerState> hero;        // a battle plays on a copy of him; none without a run
    std::shared_ptr<EncounterData> encounter; // of the battle to come or in progress

    // The player leaves the city with this hero, on a run of any kind: he is the current one from here on, and the
    // city will open his mode again.
    static void Choose(const HeroRecord& hero);

    // ---- The ways into a run with a map, and the one to give it up: announced, counted and saved. The arena and
    // the riddles have their own (ArenaManager, DailyChallengeManager).

    static void Start(const HeroRecord& hero, const Shared<ZoneDefinition>& zone); // on the first map of a land
    static void Continue(HeroRecord hero);                                         // where it was left
    static void GiveUp(const HeroRecord& hero, const std::string& reason);

    void Begin(std::shared_ptr<PlayerState> hero);
    void TakeVictory(const PlayerState* fought, int experience, float gold); // while the battle still stands
    void Save();      // after every change; sees to a hero who has fallen
    void CountTime(); // what was played since the last time belongs to the run, whichever way it is left
    void Finish(bool won);
    bool IsHeroDown() const { return IsRunning(deathFlow); } // until it is clear whether he gets up

private:
    Task<> DieAndShowResurrectPopup();
    void Revive(float health);
    void ShowTally(const RunResult& result);
    void UnlockFreedPets();

    TaskHandle deathFlow; // of the hero who has fallen on the map
    bool ended = false;
};
