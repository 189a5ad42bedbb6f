// An event where the hero can sell cards before deciding anything.
#include "core/current_run.h"
#include "events/event_popup.h"
#include "items/inventory_tabs.h"

namespace {

class GreedyChestEventPopup : public EventPopup {
    REFLECT_TYPE(GreedyChestEventPopup, EventPopup, own)

    bool Prepare(MapEventAsset&) override {
        own->ShowItems(Hero());
        return true;
    }

    Ref<InventoryTabs> own;
};

} // namespace
