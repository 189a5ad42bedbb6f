// Builds an arena rival by shopping automatically: weighted random purchases among those it can pay.
#pragma once

#include <functional>

#include "arena/arena_shop.h"

class PlayerState;

// Something that it may do with its gold.
struct ArenaBotWeight {
    float weight;
    std::function<void()> callback;
    int GoldCost; // below 0: it pays

    float Weight() const { return weight; }
};

class ArenaBot {
public:
    ArenaBot(PlayerState& shopper, SeededRandom& stream) : hero(shopper), random(stream) {}

    void Shop(int gold, int round); // until nothing is left of it; the round counts from 1
    void TakeEnergies();            // that its levels bring, as players do

    bool buysHealth = true; // what is kept for other players to fight forgets it

private:
    std::vector<ArenaBotWeight> Options(int round);
    std::optional<ArenaBotWeight> Buy();
    std::optional<ArenaBotWeight> LevelUp(int round);
    std::optional<ArenaBotWeight> Upgrade();
    std::optional<ArenaBotWeight> CheckForEnergyUpgrade(EnergyType energyType) const;
    std::optional<ArenaBotWeight> GetHealthier(int round);
    std::optional<ArenaBotWeight> Sell();
    ArenaBotWeight Reroll();

    int LevelCost() const;
    void Learn();
    void FillStore();

    PlayerState& hero;
    SeededRandom& random;
    std::vector<ArenaShop::Offer> itemsInStore;
    int currentGold = 0, arenaHpLevel = 0;
};
