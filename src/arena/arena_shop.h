// The shop between two rounds, as its rules know it: cards on offer, and what else gold can make of a hero.
//
// It sells to the game's current hero and keeps its offers in the account's ArenaState. Nothing is sold to somebody
// who can't pay: the answer is false then, and nothing has changed.
#pragma once

#include "core/common_types.h"
#include "core/item_records.h"
#include "engine/definition.h"

class ItemData;
class ItemScriptable;
class SeededRandom;

// What can be bought as often as there is gold for it.
enum class ArenaGoods { Offers, Experience, Health, Energy };
REFLECT_ENUM(ArenaGoods, Offers, Experience, Health, Energy)

class ArenaShop {
public:
    static constexpr size_t size = 6;

    struct Offer {
        Shared<ItemScriptable> item;
        std::string metadata;  // what the card remembers: whom an invitation is for
        bool isFrozen = false; // stays when the others are replaced, and for the next round

        int Price() const;
        WholeCard Card() const;
    };
    std::vector<Offer> offers;

    void Open(SeededRandom& random); // what was there, or what was kept from the last round and new ones
    void Keep() const;               // the offers and their locks, after any change

    bool BuyCard(size_t index);                          // the card itself is the caller's
    bool Has(ArenaGoods goods) const;                    // new offers only where not all are frozen
    static int Price(ArenaGoods goods, EnergyType type); // the type counts for energies alone
    bool Buy(ArenaGoods goods, EnergyType type, SeededRandom& random);

    // A card of the hero's becomes the better one, on the same cells.
    static std::optional<int> UpgradePrice(const ItemScriptable& item); // none: there is no better one that fits
    static bool UpgradeCard(const ItemData& grid, vec2 slot);

    // Draws new ones until the shop is full. The rarities follow from the stream, the items within them are by chance.
    static void Fill(std::vector<Offer>& offers, std::string_view playerClass, int level, SeededRandom& random);

private:
    void Give(ArenaGoods goods, EnergyType type, SeededRandom& random);
    static void GiveExperience();
    static Shared<ItemScriptable> FindItem(int id);
};
