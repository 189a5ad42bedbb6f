/*
 * Splits one seed into separate streams, so that draws from one don't shift the numbers of
 * another. Each stream is seeded with a number drawn from its parent, which makes the order of the
 * draws part of the result. The two map systems also register themselves as the shared instance
 * when they are first seeded.
 */
#include "core/seeded_systems.h"

REFLECTION(ISeededSystem, void)
REFLECTION(BasedSeededSystem, ISeededSystem)
REFLECTION_TYPE(MapSeededSystem, BasedSeededSystem)
REFLECTION_TYPE(MapGenerationSeededSystem, BasedSeededSystem)

void BasedSeededSystem::InitializeWithSeed(SeededRandom generator) {
    SystemRandom = generator;
    CachedRandom = SystemRandom.Next();
}

MapSeededSystem::~MapSeededSystem() {
    // A copy that was never registered may go without taking the instance with it.
    if (instance == this) instance = nullptr;
}

void MapSeededSystem::InitializeWithSeed(SeededRandom generator) {
    if (!instance) instance = this;
    // This draws CachedRandom first, so the ten level seeds are the stream's second to eleventh
    // numbers.
    BasedSeededSystem::InitializeWithSeed(generator);
    MapRandomsByLevel.clear();
    while (MapRandomsByLevel.size() < levels) MapRandomsByLevel.push_back(SystemRandom.Next());
}

MapGenerationSeededSystem::~MapGenerationSeededSystem() {
    if (instance == this) instance = nullptr;
}

void MapGenerationSeededSystem::InitializeWithSeed(SeededRandom generator) {
    if (!instance) instance = this;
    BasedSeededSystem::InitializeWithSeed(generator);
}

LevelUpSubSeedSystem::LevelUpSubSeedSystem(int seed) : BaseSubSeedSystem(seed) {
    for (int level = 0; level < levels; level++) RandomByLevel.emplace_back(Random.Next());
}

SeededRandom& LevelUpSubSeedSystem::GetRandomForLevel(int level) {
    // Level 35 gets the stream of index 29, and a negative level that of index 0.
    return RandomByLevel[size_t(std::clamp(level, 0, levels - 1))];
}

// Members are made in the order of their declaration.
SeedSubSystem::SeedSubSystem(SeededRandom random)
    : ItemsSeededSystem(random.Next()), EnemySeededSystem(random.Next()), PerksSeededSystem(random.Next()),
      EventsSeededSystem(random.Next()), ModifiersSeededSystem(random.Next()), ResourcesSeededSystem(random.Next()),
      StatusEffectsSeededSystem(random.Next()), LevelUpSeededSystem(random.Next()), DropsSeededSystem(random.Next()) {}
