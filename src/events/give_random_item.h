// A card by chance, for the hero of the run.
#pragma once

#include "core/asset_data_manager.h"
#include "events/map_event_actions.h"

class MapEventActionGiveRandomItem : public MapEventActionRewardBase {
public:
    REFLECTED_TYPE(MapEventActionGiveRandomItem)

    bool classItems = false; // out of a chest, instead of these
    std::vector<Shared<ItemScriptable>> allItems;
    RewardListType rewardType = RewardListType::NormalChest;

    void Setup(MapEventButton& button) override;
    void Execute() override;
};
