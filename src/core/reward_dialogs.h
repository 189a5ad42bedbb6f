// Interfaces of the popups that show or ask about a reward, so that the rules can open them without including events/.
#pragma once

#include "core/resource_definition.h"

class ItemScriptable;
class Perk;
class PlayerState;
struct WholeCard;

// "RewardPopup"
class IRewardDialog {
public:
    virtual ~IRewardDialog() = default;
    virtual void Setup(std::shared_ptr<ItemScriptable> item) = 0;
    virtual void Setup(const Shared<Perk>& perk) = 0;
    virtual void Setup(const std::vector<ResourceRequirement>& resources, float gold, float extraGold) = 0;
};

// "UpgradePopup"
class IUpgradeDialog {
public:
    virtual ~IUpgradeDialog() = default;
    // This dialog is the first of so many; the run counts them, so that a restart brings the rest.
    virtual void SetupOwed(const std::string& popupName, int count) = 0;
};

// "NoSpacePopup"
class INoSpaceDialog {
public:
    virtual ~INoSpaceDialog() = default;
    virtual void SetupItem(const WholeCard& card, PlayerState& state) = 0; // one that waits for room
};
