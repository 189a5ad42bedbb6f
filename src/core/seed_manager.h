// Makes all chance of a run out of its seed text: the same text gives the same run everywhere.
#pragma once

#include "core/run_mode_records.h"
#include "core/seeded_systems.h"
#include "engine/definition.h"
#include "engine/scenes.h"

class ClassScriptable;
class ZoneDefinition;

struct SeedInfo {
    int NumericSeed = 0;
};

class SeedManager : public Component, public Single<SeedManager> {
public:
    REFLECTED_TYPE(SeedManager)

    static std::string GenerateRandomRunKey(); // up to eight digits, by chance
    static bool IsSeedValid(std::string_view seed) { return !seed.empty(); }
    static int ConvertSeedToEightDigitInt(std::string_view seed);

    void StartNewRun(const std::string& seed); // also when one is resumed
    void ResetSeed();
    // Hero, place and starting items of a run for everybody who knows its seed.
    CustomRunData GenerateCustomRunData(const std::string& seed) const;
    void AddRandomSystems(); // the standard ones; their order is part of what a seed means

    std::optional<SeededRandom> RunRandom; // battles, hands, brains, decks
    static SeededRandom& RunStream();      // the same; throws without a run
    // One of the streams of the map tile that the hero stands on; away from the map the run's.
    static SeededRandom& TileStream(BaseSubSeedSystem SeedSubSystem::* system);
    std::optional<SeededRandom> MetaGameRandom; // heroes of seeded runs
    std::optional<LevelUpSubSeedSystem> LevelUpSeededSystem;
    std::optional<SeedInfo> CurrentSeed;

protected:
    void Awake() override;

private:
    std::vector<Owned<ISeededSystem>> randomSystems;
    // Never part of a seeded run.
    std::vector<Shared<ClassScriptable>> excludedClasses;
    std::vector<Shared<ZoneDefinition>> excludedZones;
};
