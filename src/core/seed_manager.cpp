#include "core/seed_manager.h"

#include "engine/device.h"

REFLECTION_TYPE(SeedManager, Component, randomSystems)

void SeedManager::Awake() { ClaimInstance(this); }

std::string SeedManager::GenerateRandomRunKey() { return std::to_string(Chance::Range(0, 100'000'000)); }

int SeedManager::ConvertSeedToEightDigitInt(std::string_view seed) {
    auto digest = Sha256(seed);
    uint32_t number = 0;
    for (int i = 0; i < 4; i++) number = number << 8 | digest[size_t(i)];
    return int(number % 100'000'000);
}

void SeedManager::StartNewRun(const std::string& seed) {
    CurrentSeed = SeedInfo{ConvertSeedToEightDigitInt(seed)};
    RunRandom = MetaGameRandom = SeededRandom(CurrentSeed->NumericSeed);
    if (randomSystems.empty()) AddRandomSystems();
    for (auto& system : randomSystems) system->InitializeWithSeed(SeededRandom(RunRandom->Next()));
    LevelUpSeededSystem.emplace(RunRandom->Next());
}

SeededRandom& SeedManager::RunStream() {
    auto* seeds = Instance();
    if (!seeds || !seeds->RunRandom) throw std::logic_error("no run, and so no seed");
    return *seeds->RunRandom;
}

void SeedManager::ResetSeed() {
    RunRandom.reset();
    CurrentSeed.reset();
}

void SeedManager::AddRandomSystems() {
    randomSystems.clear();
    randomSystems.emplace_back(new MapSeededSystem);
    randomSystems.emplace_back(new MapGenerationSeededSystem);
}
