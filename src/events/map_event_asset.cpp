#include "events/map_event_asset.h"

REFLECTION(MapEventAction, void)
REFLECTION(MapEventActionList, void, ActionList)
REFLECTION_TYPE(MapEventAsset, Definition, eventData, unlocked, EventPopupTemplate, Banner, Title, Description,
                DesicionID, ButtonsLabels, ActionList)

void MapEventAsset::AfterRead() { eventData.eventName = name; }

std::shared_ptr<MapEventAsset> MapEventAsset::GetClone() const {
    auto clone = Copy(*this);
    for (auto& [actions] : clone->ActionList) std::erase_if(actions, [](auto& action) { return !action; });
    return clone;
}
