// A run: its hero, the battle at hand, and what becomes of both. GameManager has the one that is on the screen and on
// the disk, and the names by which the game calls it. Others are played beside it, without either, by the thousand.
#pragma once

#include <memory>
#include <optional>

#include "engine/random.h"
#include "engine/task.h"

class EncounterData;
class PlayerState;

class Run : public Referable {
public:
    Run() = default; // the game's own
    Run(std::shared_ptr<PlayerState> hero, std::shared_ptr<EncounterData> encounter, int seed);

    std::shared_ptr<PlayerState> hero;        // outside battles and the arena; none without a run
    std::shared_ptr<EncounterData> encounter; // of the battle to come or in progress
    std::optional<SeededRandom> chance;       // of a run beside the game; the game's is the SeedManager's

    bool IsSaved() const { return !chance; }

    void Begin(std::shared_ptr<PlayerState> hero);
    void TakeVictory(const PlayerState* fought, int experience, float gold); // while the battle still stands
    void Save(); // after every change; sees to a hero who has fallen
    void Finish(bool won);

private:
    Task<> DieAndShowResurrectPopup();
    void Revive(float health);
    void OpenTallyPopup(bool won);
    void UnlockFreedPets();

    TaskHandle deathFlow; // of the hero who has fallen on the map
    bool ended = false;
};
