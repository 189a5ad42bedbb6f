// A run: its hero, the battle at hand, and what becomes of both. GameManager has the one that is on the screen and on
// the disk, and the names by which the game calls it. Others are played beside it, without either, by the thousand.
#pragma once

#include <memory>
#include <optional>

#include "core/run_kind.h"
#include "engine/definition.h"
#include "engine/random.h"
#include "engine/task.h"

class EncounterData;
class PlayerState;
class ZoneDefinition;
struct RunResult;

class Run : public Referable {
public:
    Run() = default; // the game's own
    Run(std::shared_ptr<PlayerState> hero, std::shared_ptr<EncounterData> encounter, int seed);

    std::shared_ptr<PlayerState> hero;        // outside battles and the arena; none without a run
    std::shared_ptr<EncounterData> encounter; // of the battle to come or in progress
    std::optional<SeededRandom> chance;       // of a run beside the game; the game's is the SeedManager's

    bool IsSaved() const { return !chance; }

    // ---- The ways in, and the one to give it up: announced, counted and saved. All kinds of run take them.

    static void Start(const HeroRecord& hero, const Shared<ZoneDefinition>& zone); // on the first map of a land
    static void Continue(const HeroRecord& hero);                                  // where it was left
    static void GiveUp(const HeroRecord& hero, const std::string& reason);

    void Begin(std::shared_ptr<PlayerState> hero);
    void TakeVictory(const PlayerState* fought, int experience, float gold); // while the battle still stands
    void Save(); // after every change; sees to a hero who has fallen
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
