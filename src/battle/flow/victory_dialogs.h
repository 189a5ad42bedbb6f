// The dialogs after a won battle, as its rules see them. The popups derive from these beside BasePopUp;
// where there is nothing to show them on, the rules go on without.
#pragma once

#include "battle/flow/victory_popup_data.h"
#include "core/common_types.h"
#include "core/item_records.h"
#include "core/player_state_data.h"
#include "engine/event.h"

class Perk;
class Player;
class PlayerState;

// "VictoryPopup"
class IVictoryDialog {
public:
    virtual ~IVictoryDialog() = default;
    Event<> OnExperienceBarFull;
    virtual void Setup(Player& player, const VictoryPopupData& data) = 0;
    virtual void UpdateViewExp(int newExp, int newTotalExp, int newLevel) = 0; // after the level-up
};

// "PickItemPopup"
class IPickItemDialog {
public:
    virtual ~IPickItemDialog() = default;
    Event<std::shared_ptr<const ItemScriptable>> OnItemPicked;
    virtual void Setup(const std::vector<std::shared_ptr<ItemScriptable>>& items, PlayerState& state) = 0;
};

// "NecronomiconCapturedSoulsPopup"
class ICapturedSoulsDialog {
public:
    virtual ~ICapturedSoulsDialog() = default;
    virtual void Setup(std::vector<NecronomiconCapturedSoulData>& chosen) = 0;
};

// "LevelUpPopupV2"
class ILevelUpDialog {
public:
    virtual ~ILevelUpDialog() = default;
    Event<const std::vector<Shared<Perk>>&, const std::vector<EnergyType>&> OnLevelPopupOptionPopulated;
    Event<> OnLevelUpConfirmed, OnEnergiesUpdated, OnPerksUpdated;
    virtual void Setup(PlayerState& state, const HeroRecord& record, const std::vector<Shared<Perk>>& perks) = 0;
};
