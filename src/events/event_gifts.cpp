// Consequences of map events that the hero takes along: cards, perks, resources.
#include "core/game_manager.h"
#include "core/player_state.h"
#include "core/quest_events.h"
#include "core/random_extensions.h"
#include "core/resource_definition.h"
#include "events/event_run.h"
#include "events/give_random_item.h"
#include "events/map_event_actions.h"
#include "events/map_event_button.h"
#include "events/pick_item_popup.h"
#include "events/upgrade_popup.h"
#include "items/item_data.h"
#include "items/item_manager.h"
#include "items/item_scriptable.h"
#include "map/map.h"
#include "map/map_ui.h"
#include "perks/powerups/perk.h"
#include "perks/weighting/perk_offer.h"
#include "services/game_analytics_manager.h"
#include "zones/weighted_tiles.h"

REFLECTION_TYPE(MapEventActionGiveCustomItem, MapEventAction, itemToGive)
REFLECTION_TYPE(MapEventActionGiveCustomPerk, MapEventAction, perkToGive)
REFLECTION_TYPE(MapEventActionItemsSelection, MapEventAction, itemsToSelectFrom)
REFLECTION_TYPE(MapEventActionGiveRandomItem, MapEventActionRewardBase, classItems, allItems, rewardType)

// ---- cards

void MapEventActionGiveCustomItem::Setup(MapEventButton& button) {
    if (itemToGive) button.AddNote({"Items", itemToGive->Name});
}
void MapEventActionGiveCustomItem::Execute() {
    if (!itemToGive) return;
    // The card is added before it is shown and saved last, so the save holds it.
    Hero().AddItem(*itemToGive, true, true);
    EventRun::Acknowledge(*itemToGive, false);
    EventRun::Save();
}

// Fills two lists in the same order: the IDs, which the run saves, and clones, which the dialog
// shows. The IDs of an earlier choice are cleared first.
void MapEventActionItemsSelection::Execute() {
    auto& hero = Hero();
    std::vector<std::shared_ptr<ItemScriptable>> items;
    hero.PendingBattleRewardsPickItemOptions.clear();
    for (auto& item : itemsToSelectFrom) {
        hero.PendingBattleRewardsPickItemOptions.push_back(item->ItemID);
        items.push_back(ItemManager::GetClone(item->ItemID));
    }
    // Saved ahead of both early returns, so the IDs are on record even if the dialog doesn't open,
    // and an empty selection still clears the old ones.
    EventRun::Save();
    if (items.empty()) return;
    auto* dialog = EventRun::OpenDialog<PickItemPopup>("PickItemPopup");
    if (!dialog) return;
    auto* mapUI = Map::Instance()->mapUI.Get();
    // Hidden only after the dialog is known to exist. Here it is a pick that brings the button
    // back, so hiding it earlier could leave the map without it.
    mapUI->ShowBackpackButton(false); // those cards are part of the dialog
    // The lambda runs long after this method has returned, so it captures the pointer by value.
    dialog->OnItemPicked.Add(mapUI, [mapUI](auto) { mapUI->ShowBackpackButton(true); });
    dialog->Setup(items, hero);
}

void MapEventActionGiveRandomItem::Setup(MapEventButton& button) {
    button.AddNote({"Events", rewardType == RewardListType::AscendedChest ? "event_treasure" : "event_card"});
}
void MapEventActionGiveRandomItem::Execute() {
    // A reference, so the draws advance the tile's stream. A copy would let the next card action
    // on this tile draw the same again.
    auto& random = EventRun::Tile().SeedSubSystem().ItemsSeededSystem.Random;
    // With classItems, allItems is ignored and rewardType decides what is drawn from; otherwise
    // rewardType matters only for the note on the button.
    auto items = classItems ? EventRun::DrawRarity(rewardType, random) : allItems;
    // Nothing to draw from means no card, no save and no report.
    if (items.empty()) return;
    auto item = GetRandomScriptable(random, items);
    Hero().AddItem(*item, true, true);
    EventRun::Save();
    GameAnalyticsManager::TriggerReward("event", "item_" + std::to_string(item->ItemID));
}

namespace {

class MapEventActionUpgradeItem : public MapEventAction {
    REFLECT_TYPE(MapEventActionUpgradeItem, MapEventAction, ItemsToUpgrade, upgradePopup)

    void Setup(MapEventButton& button) override {
        button.AddNote({"Events", "event_upgrade", {ItemsToUpgrade}});
        // A card without an Upgrade has reached its last form. An empty grid counts as perfect, so
        // the button is disabled only if neither inventory nor backpack holds a card that can
        // still be improved.
        auto isPerfect = [](auto& card) { return !card.itemInfo->Upgrade; };
        auto arePerfect = [&](auto& grid) { return std::ranges::all_of(grid->itemData, isPerfect); };
        if (arePerfect(Hero().currentInventory) && arePerfect(Hero().currentBackpack))
            button.Disable({"Popups", "why_perfect"}); // since the road was laid out
    }
    void Execute() override {
        // Added, not assigned, so that upgrades still owed from elsewhere remain: 1 owed and 2 new
        // make 3. The debt is saved before the popup opens, so closing the game there doesn't lose
        // it.
        Hero().PendingPerkSmithsHammerUpgradePopupCount += ItemsToUpgrade;
        EventRun::Save();
        UpgradePopup::OpenForOwed(upgradePopup, ItemsToUpgrade);
    }

    int ItemsToUpgrade = 1;
    std::string upgradePopup = "UpgradePopup No Ignore";
};

// ---- perks

class MapEventActionGiveRandomPerk : public MapEventActionRewardBase {
    REFLECT_TYPE(MapEventActionGiveRandomPerk, MapEventActionRewardBase, allPerks)

    void Setup(MapEventButton& button) override { button.AddNote({"Events", "event_perk"}); }
    void Execute() override {
        auto& hero = Hero();
        auto& random = EventRun::Tile().SeedSubSystem().PerksSeededSystem.Random;
        // Perks the hero already has are left out first. If he owns them all, nothing is drawn and
        // the event gives nothing.
        auto drawn = PerkOffer::Draw(hero, PerkOffer::NotOwned(hero, allPerks), 1, random);
        if (!drawn.empty()) EventRun::AddPerk(drawn[0], true, "Map Event Action Give Random Perk");
    }

    std::vector<Shared<Perk>> allPerks;
};

class MapEventActionGiveRandomPerks : public MapEventAction {
    REFLECT_TYPE(MapEventActionGiveRandomPerks, MapEventAction)

    void Setup(MapEventButton& button) override { button.AddNote({"Events", "event_perk_choice"}); }
    void Execute() override { EventRun::OpenDialog<BasePopUp>("PickPerkPopup"); }
};

// ---- the rest

class MapEventActionGiveResources : public MapEventActionRewardBase {
    REFLECT_TYPE(MapEventActionGiveResources, MapEventActionRewardBase, resources, goldToReward)

    void Setup(MapEventButton& button) override {
        // Shows the range and not the amount, which is rolled in Execute.
        for (auto& [resource, range] : resources)
            button.AddNote({"Events", "event_resource", {range.min, range.max, resource->resourceName}});
        if (goldToReward > 0) button.AddNote({"Events", "event_gold", {goldToReward}});
    }
    void Execute() override {
        std::vector<ResourceRequirement> amounts;
        auto& random = EventRun::Tile().SeedSubSystem().ResourcesSeededSystem.Random;
        // One roll per resource, in the order of the list. Another order would give other amounts
        // for the same seed.
        for (auto& [resource, range] : resources) amounts.push_back({resource, float(range.CalculateAmount(random))});
        // The extra share is passed on its own and not added to goldToReward.
        Hero().AddResources(amounts, goldToReward, EventRun::GreedyExtra(goldToReward), true);
    }

    std::vector<ResourceRandomQuantity> resources;
    float goldToReward = 0;
};

// Setup picks one of the rewards, and from then on this action passes the calls on to it. The text
// on the button therefore belongs to the reward that is given.
class MapEventActionRandomReward : public MapEventAction {
    REFLECT_TYPE(MapEventActionRandomReward, MapEventAction, rewardToGive)

    void Setup(MapEventButton& button) override {
        // reward stays at -1 here, which turns Execute and OnEventDestroyed into calls without
        // effect.
        if (rewardToGive.empty()) return;
        auto& random = EventRun::Tile().SeedSubSystem().ResourcesSeededSystem.Random;
        // The upper bound is exclusive: three rewards give an index from 0 to 2.
        reward = int(random.Next(0, int(rewardToGive.size())));
        // Comes after the draw above, as the chosen reward may roll its own amount from the same
        // stream in its Setup, as MapEventActionGiveCoinReward does.
        rewardToGive[size_t(reward)]->Setup(button);
    }
    void Execute() override {
        if (reward >= 0) rewardToGive[size_t(reward)]->Execute();
    }
    void OnEventDestroyed() override {
        if (reward >= 0) rewardToGive[size_t(reward)]->OnEventDestroyed();
    }

    std::vector<Owned<MapEventActionRewardBase>> rewardToGive;
    // Index into rewardToGive; -1 until Setup has picked one.
    int reward = -1;
};

class MapEventActionBardHelpAction : public MapEventAction {
    REFLECT_TYPE(MapEventActionBardHelpAction, MapEventAction)

    void Execute() override { QuestEvents::Instance()->OnBardHelped.Raise(); }
};

} // namespace

void MapEventActionGiveCustomPerk::Setup(MapEventButton& button) {
    if (perkToGive) button.AddNote(perkToGive->Title);
}
void MapEventActionGiveCustomPerk::Execute() {
    // Leaves early, before the pending ID is reset, so an action without a perk changes nothing.
    if (!perkToGive) return;
    Hero().PendingEventCustomPerkID = 0;
    EventRun::AddPerk(perkToGive, true, "Map Event Action Give Custom Perk");
}
