// Map events that lead to others on the same tile, for nothing, for gold or for life.
#include "core/game_manager.h"
#include "core/player_state.h"
#include "core/purse.h"
#include "core/random_extensions.h"
#include "engine/numbers.h"
#include "events/event_run.h"
#include "events/map_event_button.h"
#include "zones/weighted_tiles.h"
#include "zones/zone_definition.h"

namespace {

SeededRandom& EventsStream() { return EventRun::Tile().SeedSubSystem().EventsSeededSystem.Random; }

// The variants with a price settle it first and then call this Execute for the draw.
class MapEventActionTriggerRandomEvent : public MapEventAction {
public:
    REFLECT_TYPE(MapEventActionTriggerRandomEvent, MapEventAction, mapEventAssets)

    void Execute() override {
        // Unset entries go before the draw, so that none can be picked and dereferenced. If
        // nothing is left, no event opens.
        std::erase(mapEventAssets, nullptr);
        if (!mapEventAssets.empty()) EventRun::OpenEvent(*GetRandom(EventsStream(), mapEventAssets));
    }

private:
    std::vector<Shared<MapEventAsset>> mapEventAssets;
};

class MapEventActionTriggerRandomEventWithGold : public MapEventActionTriggerRandomEvent {
    REFLECT_TYPE(MapEventActionTriggerRandomEventWithGold, MapEventActionTriggerRandomEvent, goldRequirement,
                 localizedString)

    void Setup(MapEventButton& button) override {
        auto& zone = CurrentZone();
        // The zone's share is rounded to whole gold before it is added: 50 with a share of 0.25
        // gives 50 + 13 or 50 + 12, depending on how Round treats halves, and the tower's
        // surcharge on the 50 comes on top.
        price.gold = goldRequirement + float(Round(goldRequirement * zone.extraShopPricePercent)) +
                     EventRun::TowerSurcharge(goldRequirement);
        button.AddPrice(localizedString.With({price.gold}), price);
    }
    void Execute() override {
        // Pays the price that Setup worked out, so the sum on the button is the sum taken.
        Purse::OfRun().Pay(price);
        EventRun::Save();
        MapEventActionTriggerRandomEvent::Execute();
    }

    float goldRequirement = 0;
    LocalizedText localizedString{"Events", "event_price"};
    Price price;
};

class MapEventActionTriggerRandomEventWithHP : public MapEventActionTriggerRandomEvent {
    REFLECT_TYPE(MapEventActionTriggerRandomEventWithHP, MapEventActionTriggerRandomEvent, damagePercent,
                 localizedString)

    void Setup(MapEventButton& button) override {
        damage = EventRun::LifeShare(damagePercent);
        // Kept for Execute, which gets no button but has to name the cause of the damage.
        eventName = button.eventName;
        button.AddNote(localizedString.With({damage}));
        // Equality counts, too: 12 life against 12 damage would leave nothing. A negative damage
        // heals and never disables the button.
        if (Hero().baseStats.CurrentHP <= damage) button.Disable({"Popups", "why_weak"});
    }
    void Execute() override {
        // Heal expects a positive amount, hence the change of sign: -8 heals 8.
        if (damage < 0) EventRun::Heal(-damage, true);
        else EventRun::Hurt(damage, eventName);
        EventRun::Save();
        MapEventActionTriggerRandomEvent::Execute();
    }

    float damagePercent = 0, damage = 0;
    LocalizedText localizedString{"Events", "event_hurt"};
    std::string eventName;
};

class MapEventActionTriggerWeightedEvent : public MapEventAction {
    REFLECT_TYPE(MapEventActionTriggerWeightedEvent, MapEventAction, weightedEventTile, coinCostLocalizedString,
                 coinsCountToToss)

    void Setup(MapEventButton& button) override {
        // Only the tower's surcharge is added here; the zone's share isn't part of this price.
        price.gold = coinsCountToToss + EventRun::TowerSurcharge(coinsCountToToss);
        button.AddPrice(coinCostLocalizedString.With({price.gold}), price);
    }
    void Execute() override {
        // Drawn before paying and saving. With an empty list next is null: the coins are still
        // spent, but no event follows.
        auto next = weightedEventTile.HasElements() ? weightedEventTile.Get(&EventsStream()) : nullptr;
        Purse::OfRun().Pay(price);
        EventRun::Save();
        if (next) EventRun::OpenEvent(*next->mapEvent);
    }

    WeightedList<WeightedEventTile> weightedEventTile;
    LocalizedText coinCostLocalizedString{"Events", "event_toss"};
    float coinsCountToToss = 0;
    Price price;
};

} // namespace
