/*
 * Turns a seed text into one number and derives a run's random streams from it. StartNewRun fills
 * RunRandom, which then seeds the map and level-up systems. Callers draw through RunStream or
 * TileStream, which return references, so that each draw moves the shared stream on.
 * GenerateCustomRunData uses a stream of its own and leaves the current run untouched.
 */
#include "core/seed_manager.h"

#include "classes/class_scriptable.h"
#include "core/game_manager.h"
#include "core/live_scene.h"
#include "core/random_extensions.h"
#include "engine/device.h"
#include "zones/zone_manager.h"

REFLECTION_TYPE(SeedManager, Component, randomSystems, excludedClasses, excludedZones)

void SeedManager::Awake() { ClaimInstance(this); }

std::string SeedManager::GenerateRandomRunKey() { return std::to_string(Chance::Range(0, 100'000'000)); }

int SeedManager::ConvertSeedToEightDigitInt(std::string_view seed) {
    auto digest = Sha256(seed);
    // The first four bytes, highest first, cut to the last eight decimal digits: hex 12 34 56 78
    // is 305,419,896 and gives 5,419,896.
    uint32_t number = 0;
    for (int i = 0; i < 4; i++) number = number << 8 | digest[size_t(i)];
    return int(number % 100'000'000);
}

void SeedManager::StartNewRun(const std::string& seed) {
    CurrentSeed = SeedInfo{ConvertSeedToEightDigitInt(seed)};
    // Two copies with the same start: the draws below move only RunRandom on.
    RunRandom = MetaGameRandom = SeededRandom(CurrentSeed->NumericSeed);
    if (randomSystems.empty()) AddRandomSystems();
    // Each system takes one number in list order, and the level-up system the next. Another system
    // or another order would change the later seeds and where RunRandom goes on.
    for (auto& system : randomSystems) system->InitializeWithSeed(SeededRandom(RunRandom->Next()));
    LevelUpSeededSystem.emplace(RunRandom->Next());
}

SeededRandom& SeedManager::RunStream() {
    auto* battle = LiveScene::Find(LiveScene::Kind::Battle);
    if (auto* chance = battle ? battle->RunChance() : nullptr) return *chance;
    auto* seeds = Instance();
    if (!seeds || !seeds->RunRandom) throw std::logic_error("no run, and so no seed");
    return *seeds->RunRandom;
}

SeededRandom& SeedManager::TileStream(BaseSubSeedSystem SeedSubSystem::* system) {
    auto* map = LiveScene::Find(LiveScene::Kind::Map);
    auto* tile = map ? map->TileSeeds() : nullptr;
    // Here nothing is restarted: repeated draws go on along the run's stream.
    if (!tile) return RunStream();
    auto& stream = tile->*system;
    stream = BaseSubSeedSystem(stream.seedTest); // from its start: an offer is the same whenever it is drawn
    return stream.Random;
}

CustomRunData SeedManager::GenerateCustomRunData(const std::string& seed) const {
    auto& game = Game();
    auto without = [](auto& all, auto& excluded) {
        std::remove_cvref_t<decltype(excluded)> left;
        for (auto& [key, definition] : all)
            if (std::find(excluded.begin(), excluded.end(), definition) == excluded.end()) left.push_back(definition);
        return left;
    };
    SeededRandom random(ConvertSeedToEightDigitInt(seed));
    auto playerClass = GetRandom(random, without(game.DeravClasses(), excludedClasses));
    auto zone = GetRandom(random, without(ZoneManager::Instance()->ZoneDefinitionsMap(), excludedZones));
    std::string className(NameOf(playerClass->Class));
    int inventory = random.Next(int(game.GetInventories(className + "_1").size()));
    return {seed, className, zone->name, inventory};
}

// Afterwards RunStream throws, unless a battle supplies a stream.
void SeedManager::ResetSeed() {
    RunRandom.reset();
    CurrentSeed.reset();
}

void SeedManager::AddRandomSystems() {
    randomSystems.clear();
    randomSystems.emplace_back(new MapSeededSystem);
    randomSystems.emplace_back(new MapGenerationSeededSystem);
}
