// What a quest pays when it is claimed. Data files name the kinds.
#pragma once

#include "engine/reflect.h"
#include "engine/text/texts.h"
#include "gifts/giftable_item_definition.h"

enum class PlayerClass;

class QuestReward : public Polymorphic {
public:
    REFLECTED(QuestReward)

    LocalizedText description;

    virtual bool CanBePaid() const { return true; }
    virtual bool IsOwned() const { return false; } // the account has it once and for all, from wherever
    virtual void Claim() = 0;                      // pays, saves and shows it
    virtual void ClaimCheck() {}                   // of a claimed quest: mends what was lost
    virtual std::string GetDescription() const { return description.Text(); }
};

// For the account.
class QuestGiftReward : public QuestReward {
public:
    REFLECTED(QuestGiftReward)

    virtual GiftableItemDefinition Gift() const = 0;

    bool IsOwned() const override;
    void Claim() override;
};

class QuestCoinsReward : public QuestGiftReward {
public:
    REFLECTED_TYPE(QuestCoinsReward)
    int goldToAdd = 0;

    GiftableItemDefinition Gift() const override { return {"coin", "coin", goldToAdd}; }
    std::string GetDescription() const override { return description.With({goldToAdd}).Text(); }
};

// Opens a class to the player.
class QuestClassUnlockReward : public QuestGiftReward {
public:
    REFLECTED(QuestClassUnlockReward)
    explicit QuestClassUnlockReward(::PlayerClass unlocks) : unlocks(unlocks) {}

    const ::PlayerClass unlocks;

    GiftableItemDefinition Gift() const override;
    void ClaimCheck() override;
};

class QuestStylistReward : public QuestGiftReward {
public:
    REFLECTED_TYPE(QuestStylistReward)
    std::string styleItemID;

    GiftableItemDefinition Gift() const override { return {"stylist", styleItemID}; }
    void ClaimCheck() override;
};
