// The separate random streams (map, rewards, curses ...) that are derived from a run's seed.
#pragma once

#include "core/random_extensions.h"

class ISeededSystem : public Polymorphic {
public:
    REFLECTED(ISeededSystem)
    virtual std::string_view SystemKey() const = 0;
    virtual void InitializeWithSeed(SeededRandom generator) = 0;
};

class BasedSeededSystem : public ISeededSystem {
public:
    REFLECTED(BasedSeededSystem)
    void InitializeWithSeed(SeededRandom generator) override;

    SeededRandom SystemRandom;
    int CachedRandom = 0; // the first number of the stream
};

// Which map each level of the run gets.
class MapSeededSystem : public BasedSeededSystem {
public:
    REFLECTED_TYPE(MapSeededSystem)
    static constexpr size_t levels = 10;
    static MapSeededSystem* Instance() { return instance; }

    MapSeededSystem() = default;
    MapSeededSystem(const MapSeededSystem& other) = default;
    ~MapSeededSystem() override;

    std::string_view SystemKey() const override { return "RandomMapSystem"; }
    void InitializeWithSeed(SeededRandom generator) override;

    // The same map whenever the same level asks.
    template <class Map> const Map& GetRandomMapData(int level, const std::vector<Map>& maps) {
        // Of zones with more levels than seeds, the others follow from the last one.
        int beyond = std::max(0, level + 1 - int(MapRandomsByLevel.size()));
        MapLevelRandom = SeededRandom(MapRandomsByLevel.at(size_t(level - beyond)));
        while (beyond-- > 0) MapLevelRandom = SeededRandom(MapLevelRandom.Next());
        return GetRandom(MapLevelRandom, maps);
    }

    std::vector<int> MapRandomsByLevel;
    SeededRandom MapLevelRandom;

private:
    static inline MapSeededSystem* instance = nullptr;
};

// The layout of the run's maps, which starts at CachedRandom plus the map's level.
class MapGenerationSeededSystem : public BasedSeededSystem {
public:
    REFLECTED_TYPE(MapGenerationSeededSystem)
    static MapGenerationSeededSystem* Instance() { return instance; }

    MapGenerationSeededSystem() = default;
    MapGenerationSeededSystem(const MapGenerationSeededSystem& other) = default;
    ~MapGenerationSeededSystem() override;

    std::string_view SystemKey() const override { return "RandomGenerationSystem"; }
    void InitializeWithSeed(SeededRandom generator) override;

private:
    static inline MapGenerationSeededSystem* instance = nullptr;
};

// One stream that knows what it was made from.
class BaseSubSeedSystem {
public:
    explicit BaseSubSeedSystem(int seed) : seedTest(seed), Random(seed) {}

    int seedTest;
    SeededRandom Random;
};

// The perk offers of each level.
class LevelUpSubSeedSystem : public BaseSubSeedSystem {
public:
    static constexpr int levels = 30;
    explicit LevelUpSubSeedSystem(int seed);

    SeededRandom& GetRandomForLevel(int level); // beyond the last one: the last one's

    std::vector<SeededRandom> RandomByLevel;
};

// The nine streams of one battle, map tile or arena run, seeded in this order.
class SeedSubSystem {
public:
    explicit SeedSubSystem(int seed) : SeedSubSystem(SeededRandom(seed)) {}

    BaseSubSeedSystem ItemsSeededSystem, EnemySeededSystem, PerksSeededSystem, EventsSeededSystem,
        ModifiersSeededSystem, ResourcesSeededSystem, StatusEffectsSeededSystem, LevelUpSeededSystem, DropsSeededSystem;

private:
    explicit SeedSubSystem(SeededRandom random);
};
