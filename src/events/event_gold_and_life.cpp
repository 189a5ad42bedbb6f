// Consequences of map events for the hero's gold and life.
#include "core/game_manager.h"
#include "core/player_state.h"
#include "core/purse.h"
#include "core/reward_dialogs.h"
#include "engine/numbers.h"
#include "events/event_run.h"
#include "events/map_event_actions.h"
#include "events/map_event_button.h"
#include "perks/powerups/perk.h"
#include "perks/powerups/power_up.h"
#include "services/crash_report_context.h"
#include "zones/zone_definition.h"

REFLECTION(MapEventActionRewardBase, MapEventAction)
REFLECTION_TYPE(MapEventActionGiveCustomGold, MapEventAction, goldToGive)

// ---- gold

void MapEventActionGiveCustomGold::Setup(MapEventButton& button) {
    button.AddNote({"Events", "event_gold", {goldToGive}});
}

// A negative goldToGive takes gold; the last argument is true for real gifts only.
void MapEventActionGiveCustomGold::Execute() { Hero().AddResources({}, goldToGive, 0, goldToGive > 0); }

namespace {

// The amount is rolled in Setup, because the button has to name it. The popup and Execute use the
// stored sums, so all three agree.
class MapEventActionGiveCoinReward : public MapEventActionRewardBase {
    REFLECT_TYPE(MapEventActionGiveCoinReward, MapEventActionRewardBase, goldReward, localizedString)

    void Setup(MapEventButton& button) override {
        float base =
            float(EventRun::Tile().SeedSubSystem().ResourcesSeededSystem.Random.Next(goldReward.x, goldReward.y));
        auto& zone = CurrentZone();
        // The zone's share is cut to whole gold, not rounded: a base of 25 with a share of 0.15
        // gives 3.75, so 3 are added and it makes 28, before the tower's surcharge on the 25.
        goldToGive = base + std::trunc(zone.extraShopPricePercent * base) + EventRun::TowerSurcharge(base);
        // Taken from the full sum, so zone and tower raise the extra gold as well.
        extraGoldToGive = EventRun::GreedyExtra(goldToGive);
        if (extraGoldToGive == 0) button.AddNote(localizedString.With({goldToGive}));
        else button.AddNote({"Events", "event_gold_extra", {goldToGive, extraGoldToGive}});
        // Runs when the button is tapped, after Setup has returned. It captures this, so it reads
        // the sums from the action, which must still exist then.
        button.OnTapButton.Add(this, [this](auto&, auto&) {
            if (auto* dialog = EventRun::OpenDialog<IRewardDialog>("RewardPopup"))
                dialog->Setup({}, goldToGive, extraGoldToGive);
        });
    }

    void Execute() override {
        Purse::OfRun().Earn({.gold = goldToGive + extraGoldToGive});
        EventRun::Save();
    }

    ivec2 goldReward{0}; // the second one never comes
    LocalizedText localizedString{"Events", "event_gold"};
    float goldToGive = 0, extraGoldToGive = 0;
};

// What a decision costs. The tower's prices grow with every climb.
class PaidAction : public MapEventAction {
protected:
    // Keeps the price for Pay, so it has to be called in Setup. The text names the sum on its own,
    // so callers must put the same gold into it.
    void SetPrice(MapEventButton& button, float gold, const LocalizedText& text) {
        price.gold = gold;
        button.AddPrice(text, price);
    }
    void Pay() const {
        Purse::OfRun().Pay(price);
        EventRun::Save();
    }

    Price price;
};

class MapEventActionSetupItemPrice : public PaidAction {
    // PaidAction has nothing to load, since its price is worked out in each Setup. That is why
    // MapEventAction is named as the base.
    REFLECT_TYPE(MapEventActionSetupItemPrice, MapEventAction, goldRequirement, localizedString)

    void Setup(MapEventButton& button) override {
        float gold = goldRequirement + EventRun::TowerSurcharge(goldRequirement);
        SetPrice(button, gold, localizedString.With({gold}));
    }
    void Execute() override { Pay(); }

    float goldRequirement = 0;
    LocalizedText localizedString{"Events", "event_price"};
};

// ---- life

class MapEventActionHealForCoins : public PaidAction {
    REFLECT_TYPE(MapEventActionHealForCoins, MapEventAction, goldRequirement, healPercent, localizedString)

    void Setup(MapEventButton& button) override {
        healAmount = EventRun::LifeShare(healPercent);
        float gold = goldRequirement + EventRun::TowerSurcharge(goldRequirement);
        SetPrice(button, gold, localizedString.With({healAmount, gold}));
        auto& stats = Hero().baseStats;
        // At full life the hero would pay for nothing, so the choice is closed.
        if (stats.CurrentHP >= stats.MaxHP()) button.Disable({"Popups", "why_healthy"});
    }
    void Execute() override {
        // Before Pay, because Pay saves: a single save then holds both the life gained and the
        // gold spent.
        EventRun::Heal(healAmount);
        Pay();
    }

    float goldRequirement = 0, healPercent = 0, healAmount = 0;
    LocalizedText localizedString{"Events", "event_heal_paid"};
};

class MapEventActionHealPercent : public MapEventAction {
    REFLECT_TYPE(MapEventActionHealPercent, MapEventAction, healPercent, localizedString)

    void Setup(MapEventButton& button) override {
        button.AddNote(localizedString.With({EventRun::LifeShare(healPercent)}));
    }
    void Execute() override {
        // Worked out again instead of kept from Setup. It matches the note as long as the hero's
        // life values haven't changed since.
        EventRun::Heal(EventRun::LifeShare(healPercent));
        EventRun::Save();
    }

    float healPercent = 0;
    LocalizedText localizedString{"Events", "event_heal"};
};

class MapEventActionTakePercentDamage : public MapEventAction {
public:
    REFLECT_TYPE(MapEventActionTakePercentDamage, MapEventAction, damagePercent, localizedString)

    void Setup(MapEventButton& button) override {
        // Asks Percent() and not the field, so a derived class can supply another share and keep
        // the rest.
        damage = EventRun::LifeShare(Percent());
        eventName = button.eventName;
        // The note shows the bare amount even for healing, while WarnOf gets the signed one.
        button.AddNote(Hero().WarnOf(damage, localizedString.With({std::abs(damage)})));
    }
    void Execute() override {
        // A damage of -12 heals 12; zero goes to Hurt.
        if (damage < 0) EventRun::Heal(-damage);
        else EventRun::Hurt(damage, eventName);
        EventRun::Save();
    }

protected:
    virtual float Percent() const { return damagePercent; }
    LocalizedText localizedString{"Events", "event_hurt"};

private:
    float damagePercent = 0, damage = 0; // negative: heals
    std::string eventName;
};

struct DamageByModifierRarityData {
    Rarity rarity = Rarity::COMMON;
    float damagePercent = 0;

    REFLECT(DamageByModifierRarityData, void, rarity, damagePercent)
};

class MapEventActionTakePercentDamageByModifierRarity : public MapEventActionTakePercentDamage {
    // With MapEventAction as the base, the parent's damagePercent isn't loaded, as Percent() here
    // doesn't use it. localizedString has to be listed again for the same reason.
    REFLECT_TYPE(MapEventActionTakePercentDamageByModifierRarity, MapEventAction, damageByRarity, localizedString)

    float Percent() const override { return damageByRarity.empty() ? 0 : damageByRarity[0].damagePercent; }

    std::vector<DamageByModifierRarityData> damageByRarity; // the first one counts
};

class MapEventActionReduceMaxHP : public MapEventAction {
    REFLECT_TYPE(MapEventActionReduceMaxHP, MapEventAction, hpReductionValue, localizedString)

    float Amount() const { return float(Round(Hero().baseStats.BaseMaxHp * hpReductionValue)); }

    void Setup(MapEventButton& button) override { button.AddNote(localizedString.With({Amount()})); }
    void Execute() override {
        // Kept before the base shrinks. Asking again afterwards would show 7 instead of 8 for a
        // hero who fell from 80 to 72.
        float amount = Amount();
        auto& stats = Hero().baseStats;
        stats.BaseMaxHp -= amount;
        // MaxHP() is read after the reduction. Without perks, a hero with 80 of 80 who loses 8
        // ends at 72 of 72, while one with 50 keeps his 50.
        stats.CurrentHP = std::min(stats.CurrentHP, stats.MaxHP());
        EventRun::ShowLostLife(amount);
        EventRun::Save();
    }

    float hpReductionValue = 0; // of what the hero has before perks
    LocalizedText localizedString{"Events", "event_less_max_hp"};
};

class MapEventActionGiveMaxHP : public MapEventAction {
    REFLECT_TYPE(MapEventActionGiveMaxHP, MapEventAction, maxHPHiddenPerk, localizedString)

    void Setup(MapEventButton& button) override {
        // The amount comes from the perk itself, so the note can't differ from what the perk
        // states.
        button.AddNote(localizedString.With({std::abs(maxHPHiddenPerk->ExtraFlatHP())}));
    }
    void Execute() override { EventRun::AddPerk(maxHPHiddenPerk, false, "Map Event Action Give Max HP"); }

    // Must be set: both Setup and Execute use it without asking.
    Shared<Perk> maxHPHiddenPerk;
    LocalizedText localizedString{"Events", "event_max_hp"};
};

} // namespace
