/*
 * Completes an event's definition after it is read, and makes the copies that are played.
 */
#include "events/map_event_asset.h"

REFLECTION(MapEventAction, void)
REFLECTION(MapEventActionList, void, ActionList)
REFLECTION_TYPE(MapEventAsset, Definition, eventData, weight, unlocked, conditions, EventPopupTemplate, Banner, guest,
                guestPicture, Title, Description, DesicionID, ButtonsLabels, ActionList)

void ReadCustom(const Json& json, MapEventActionList& list, JsonForm form) { ReadValue(json, list.ActionList, form); }
void WriteCustom(const MapEventActionList& list, std::string& out, JsonForm form) {
    out += WriteValue(list.ActionList, form);
}

void MapEventAsset::AfterRead() {
    eventData.eventName = name;
    if (!Title) Title = {"Events", name + "_title"};
    if (!Description) Description = {"Events", name + "_desc"};
    // Only the missing labels are added: with three decisions and one label given, "_opt2" and
    // "_opt3" follow.
    for (size_t i = ButtonsLabels.size(); i < DesicionID.size(); i++)
        ButtonsLabels.push_back({"Events", name + "_opt" + std::to_string(i + 1)});
    // Grows but never shrinks, so each decision has a list, if an empty one.
    ActionList.resize(std::max(ActionList.size(), DesicionID.size()));
}

std::shared_ptr<MapEventAsset> MapEventAsset::GetClone() const {
    auto clone = Copy(*this);
    // Empty entries are dropped from the copy only, so an action's index there can differ from the
    // definition's.
    for (auto& [actions] : clone->ActionList) std::erase_if(actions, [](auto& action) { return !action; });
    return clone;
}
