// What a quest pays when it is claimed. Data files name the kinds.
#pragma once

#include "engine/reflect.h"
#include "engine/text/texts.h"

enum class PlayerClass;

class QuestReward : public Polymorphic {
public:
    REFLECTED(QuestReward)

    LocalizedText description;

    virtual bool CanBePaid() const { return true; }
    virtual void Claim() = 0;    // pays, saves and shows it
    virtual void ClaimCheck() {} // of a claimed quest: mends what was lost
    virtual std::string GetDescription() const { return description.Text(); }
};

class QuestCoinsReward : public QuestReward {
public:
    REFLECTED_TYPE(QuestCoinsReward)
    int goldToAdd = 0;

    void Claim() override;
    std::string GetDescription() const override { return description.With({goldToAdd}).Text(); }
};

// Opens a class to the player.
class QuestClassUnlockReward : public QuestReward {
public:
    REFLECTED(QuestClassUnlockReward)
    explicit QuestClassUnlockReward(::PlayerClass unlocks) : unlocks(unlocks) {}

    const ::PlayerClass unlocks;

    void Claim() override;
    void ClaimCheck() override;
};

class QuestStylistReward : public QuestReward {
public:
    REFLECTED_TYPE(QuestStylistReward)
    std::string styleItemID;

    void Claim() override;
    void ClaimCheck() override { Claim(); }
};
