// The mill's panel: makes planks and bricks, and buys what is left over.
#pragma once

#include "city/activity_trackers.h"
#include "city/city_feature_panel.h"
#include "core/game_events.h"
#include "engine/definition.h"

class ResourceRefinementItemDefinition;
class ResourceTradeRow;
struct ResourceTrade;

class CityRefineryUI
    : public VisitedFeatureUI<OnRefineryPanelOpenedEvent, OnRefineryPanelClosedEvent, RefineryActivityTracker> {
public:
    REFLECTED_TYPE(CityRefineryUI)

protected:
    void Start() override;

private:
    // Serves both kinds of row. trade.removed has to be set; trade.added may be null, and then the
    // gain flies to the gold.
    void OnResourceTraded(const ResourceTrade& trade, const RectTransform& from);

    Ref<Object> resourceRefinementItemsContainer;
    // Both go under the same container: refinementRow once for each definition, then saleRow once,
    // below them.
    TemplateRef refinementRow, saleRow;
    std::vector<Shared<ResourceRefinementItemDefinition>> refinementDefinitions;
};
