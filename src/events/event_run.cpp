/*
 * Does the arithmetic and bookkeeping that event actions share, for the run being played. The gold
 * functions only compute an amount. Heal and Hurt change the hero and tell the live scene but
 * leave saving to the caller, while AddPerk saves by itself. OpenEvent chains events by playing a
 * copy of the next one on the current tile.
 */
#include "events/event_run.h"

#include "core/current_run.h"
#include "core/game_events.h"
#include "core/live_scene.h"
#include "core/quest_events.h"
#include "engine/numbers.h"
#include "events/map_event_asset.h"
#include "items/item_scriptable.h"
#include "map/map.h"
#include "map/map_ui.h"
#include "map/option_popup.h"
#include "perks/powerups/perk.h"
#include "perks/powerups/power_up.h"
#include "services/crash_report_context.h"
#include "services/game_analytics_manager.h"
#include "zones/tower_manager.h"
#include "zones/zone_definition.h"

MapTile& EventRun::Tile() { return *Map::Instance()->currentPlayerTile; }
void EventRun::Save() { Game().SavePlayerState(); }

// ---- gold

float EventRun::TowerSurcharge(float gold) {
    // Only the surcharge, which the caller adds to the price: 50 gold at 0.1 after two resets
    // gives 10, and without resets 0.
    return float(Round(gold * CurrentZone().extraShopPricePercent * float(TowerManager::Resets())));
}

float EventRun::GreedyExtra(float gold) {
    if (!Hero().baseStats.HasGreedyPerk()) return 0;
    // The multiplier comes from the first GreedyPowerUp among all perks, not from the perk that
    // the hero holds. At 1.5 an event's 40 gold brings 20 extra.
    for (auto& perk : AssetDataManager::Instance()->AllPerks)
        for (auto& powerUp : perk->allPowerUps)
            if (auto* greedy = dynamic_cast<const GreedyPowerUp*>(powerUp.get()))
                return float(Round(gold * greedy->EventsGoldMultiplier() - gold));
    return 0;
}

// ---- life

float EventRun::LifeShare(float share) { return float(Round(Hero().baseStats.MaxHP() * share)); }

void EventRun::Heal(float amount, bool tellsAll) {
    auto& stats = Hero().baseStats;
    // The inner max keeps the upper bound from falling below zero when CurrentHP is above MaxHP,
    // as std::clamp needs. At 95 of 100, healing 20 restores 5: quests hear of 5, or of 20 with
    // tellsAll, and the live scene of 20.
    float restored = std::clamp(amount, 0.f, std::max(stats.MaxHP() - stats.CurrentHP, 0.f));
    stats.CurrentHP += restored;
    QuestEvents::Instance()->OnHealed.Raise(tellsAll ? amount : restored);
    LiveScene::Tell(PlayerReceivedMapEventHealth{.HealAmount = amount});
}

void EventRun::Hurt(float damage, const std::string& eventName) {
    Hero().TakeDamage(damage, "Died by Event: " + eventName);
    ShowLostLife(damage);
}

void EventRun::ShowLostLife(float amount) { LiveScene::Tell(PlayerReceivedMapEventDamage{.damageAmount = amount}); }

void EventRun::AddPerk(const Shared<Perk>& perk, bool isReward, std::string_view source) {
    Hero().AddPerk(perk, isReward);
    CrashReportContext::TrackActionPerkAdded(perk.get(), source);
    if (int life = perk->ExtraFlatHP()) LiveScene::Tell(PlayerReceivedMapEventHealth{.HealAmount = float(life)});
    Save();
    // The save comes before this, so a hidden perk is kept as well; it just isn't acknowledged or
    // counted as a reward.
    if (!isReward) return;
    QuestEvents::Instance()->OnPerkAcknowledged.Raise(perk->ID, Calendar::Now());
    GameAnalyticsManager::TriggerReward("event", "perk_" + std::to_string(perk->ID));
}

// ---- what comes next

void EventRun::OpenEvent(const MapEventAsset& next) {
    // A copy, since Prepare and the actions change the event while it is played.
    auto event = next.GetClone();
    auto* popup = Map::Instance()->mapUI->OpenPopup(event->EventPopupTemplate);
    popup->SetupMapEvent(event);
    popup->Setup(Tile());
}

std::vector<Shared<ItemScriptable>> EventRun::DrawRarity(RewardListType type, SeededRandom& random) {
    auto items =
        AssetDataManager::Instance()->GetItemScriptableRandomList(NameOf(type), Hero().Rules().sameForEverybody);
    auto count = [&](Rarity rarity) {
        return std::count_if(items.begin(), items.end(), [&](auto& item) { return item->rarity == rarity; });
    };
    auto& zone = CurrentZone();
    auto& levels = zone.weightedRarityChestList;
    if (levels.empty()) return items;
    // A copy, because the next step removes chances from it. Levels beyond the end use the last
    // entry: with four entries, level 7 takes the one at index 3.
    auto chances = levels[std::min(size_t(Record().mapLevel), levels.size() - 1)];
    // With five items of one rarity, three of a second and one of a third, the third can't be
    // drawn. If the second comes up, its three items are the result.
    std::erase_if(chances.list, [&](auto& chance) { return count(chance->rarity) < 2; });
    // With no rarity left to draw, the items stay mixed and random isn't advanced.
    if (!chances.HasElements()) return items;
    auto rarity = chances.Get(&random)->rarity;
    std::erase_if(items, [&](auto& item) { return item->rarity != rarity; });
    return items;
}

void EventRun::Acknowledge(const ItemScriptable& item, bool withFamily) {
    auto* quests = QuestEvents::Instance();
    quests->OnItemAcknowledged.Raise(item.ItemID, Calendar::Now());
    if (!withFamily) return;
    for (auto& relative : item.familyItems) quests->OnItemAcknowledged.Raise(relative->ItemID, Calendar::Now());
}
