/*
 * Fills the refinery's panel with a row for each refinement definition and one more row for sales,
 * and lets both kinds report to the same handler. A trade is first written to the activity
 * tracker, and then what it brought flies to the counter of its resource or to the gold.
 */
#include "city/city_refinery_ui.h"

#include "city/city_manager.h"
#include "city/city_ui.h"
#include "city/resource_trades.h"

REFLECTION_TYPE(CityRefineryUI, CityFeatureUI, resourceRefinementItemsContainer, refinementRow, saleRow,
                refinementDefinitions)

void CityRefineryUI::Start() {
    for (auto& definition : refinementDefinitions) {
        auto* row = refinementRow.Instantiate<ResourceRefinementItem>(resourceRefinementItemsContainer.Get());
        row->Setup(definition);
        row->OnTradeResource.Add(this, &CityRefineryUI::OnResourceTraded);
    }
    auto* sale = saleRow.Instantiate<ResourceRefinementCoins>(resourceRefinementItemsContainer.Get());
    sale->OnTradeResource.Add(this, &CityRefineryUI::OnResourceTraded);
}

void CityRefineryUI::OnResourceTraded(const ResourceTrade& trade, const RectTransform& from) {
    RefineryTradeActivityTracker record{.ResourcesMap = {}, .GoldMovement = std::nearbyint(trade.goldMovement)};
    // The record is signed: giving 10 for 2 stores -10 and then 2, while a trade that adds no
    // resource stores -10 alone.
    record.ResourcesMap.push_back({std::string(NameOf(trade.removed->resourceType)), -trade.removedAmount});
    if (trade.added) record.ResourcesMap.push_back({std::string(NameOf(trade.added->resourceType)), trade.addedAmount});
    CurrentActivityTracker.TradeActivities.push_back(std::move(record));

    auto& ui = CityManager::Instance()->UI();
    if (trade.added) ui.FlyToWidget(*trade.added, from, trade.addedAmount);
    else ui.FlyToGold(from, trade.goldMovement);
}
