// Items as saves hold them.
#pragma once

#include "engine/reflect.h"

class ItemScriptable;

// An item in a grid.
struct ItemSerializableData {
    std::string ItemName; // a note for authors
    vec2 slot{0};         // column and row of its upper left cell
    int id = 0;
    std::shared_ptr<ItemScriptable> itemInfo; // its own copy of the definition, found again by the id
    static constexpr size_t unlisted = 1;

    REFLECTED(ItemSerializableData)

    // A place for an item; itemInfo stays none when the game doesn't know it.
    static ItemSerializableData Create(vec2 slot, int id);
    ItemSerializableData Clone() const { return Create(slot, id); }
};

// What an item in a grid remembers.
struct PersistantItemData {
    vec2 slot{0};
    int inQueueCount = 0;        // uses that wait to be performed
    int currentUses = 0;         // of a consumable, spent
    std::string metadata;        // JSON of its passive: a pet, a captured soul
    bool isStartingCard = false; // its hero set out with it, so nobody pays for it; older saves don't tell

    REFLECTED(PersistantItemData)
};

// A card as it changes hands: its item and what it remembers, in no grid.
struct WholeCard {
    int id = 0;
    int currentUses = 0;
    std::string metadata;
    bool isStartingCard = false;

    REFLECTED(WholeCard)

    bool operator==(const WholeCard&) const = default;
    static WholeCard Of(int id, const PersistantItemData& state) {
        return {id, state.currentUses, state.metadata, state.isStartingCard};
    }
    std::shared_ptr<PersistantItemData> MakeState() const;
    std::shared_ptr<ItemScriptable> MakeItem() const; // a copy of the definition; none when the game doesn't know it
    WholeCard Upgraded() const;                       // the better item, unused, with the same guest or pet
};

// A soul that the necronomicon holds; also the metadata of the item made of it.
struct NecronomiconCapturedSoulData {
    int ItemID = 0;
    int CapturedLevel = 0;
    std::string MonsterID;
    std::string ZoneID;
    float extraHPMultiplier = 0;

    REFLECTED(NecronomiconCapturedSoulData)
};

// What an enemy of the battle in progress may still drop.
struct EnemyDropChanceSerializable {
    float chance = 0;
    int itemID = 0;

    REFLECTED(EnemyDropChanceSerializable)
};
struct PendingEnemyDropChanceSerializable {
    std::string enemyID;
    std::vector<EnemyDropChanceSerializable> drops;

    REFLECTED(PendingEnemyDropChanceSerializable)
};
