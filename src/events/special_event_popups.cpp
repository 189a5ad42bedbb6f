// Events whose dialog chooses something for the player first: a treasure, a perk, a curse, what can be copied.
#include "classes/class_scriptable.h"
#include "core/asset_data_manager.h"
#include "core/player_state.h"
#include "core/quest_events.h"
#include "core/random_extensions.h"
#include "engine/ui/label.h"
#include "engine/ui/layout.h"
#include "events/event_popup.h"
#include "events/event_run.h"
#include "events/map_event_actions.h"
#include "items/item.h"
#include "items/item_data.h"
#include "items/item_scriptable.h"
#include "perks/modifiers/modifier.h"
#include "perks/modifiers/modifier_views.h"
#include "perks/powerups/perk.h"
#include "perks/powerups/perk_view.h"
#include "perks/weighting/perk_offer.h"

namespace {

// The first action of a decision that gives such a thing.
template <class Action> Action* FindFirst(const MapEventAsset& event) {
    // Goes through the decisions in order and gives null if none has such an action, which callers
    // have to check.
    for (size_t i = 0; i < event.ActionList.size(); i++)
        if (auto* action = event.FirstAction<Action>(i)) return action;
    return nullptr;
}

// One treasure, for whoever dares.
class CustomItemEventPopup : public EventPopup {
    REFLECT_TYPE(CustomItemEventPopup, EventPopup)

    bool Prepare(MapEventAsset& event) override {
        // The card on show is made from a clone, while the action below gets the drawn item
        // itself.
        auto item = GetRandomScriptable(Random, AssetDataManager::Instance()->AllAscendedItems);
        auto& card = *Item::MakeAlone(item->Clone(), StatsOf(Hero()), OfferContainer(), false)->GetObject().GetRect();
        // The layout takes the height as it appears on screen, so the container's scale and the
        // card's own are multiplied: a card 200 high at 0.5 and 0.8 reserves 80.
        float scale = OfferContainer()->GetRect()->LocalScale().y * card.LocalScale().y;
        OfferContainer()->Parent()->Need<LayoutElement>().minSize.y = card.Size().y * scale;
        auto* action = FindFirst<MapEventActionGiveCustomItem>(event);
        if (!action) return true;
        action->itemToGive = item;
        EventRun::Acknowledge(*item, false);
        return true;
    }
};

// The reflection leaves something of the hero's behind: a second one of a card, or as much gold again.
class DoppelgangerSuccessEventPopup : public EventPopup {
    REFLECT_TYPE(DoppelgangerSuccessEventPopup, EventPopup)

    bool Prepare(MapEventAsset& event) override {
        auto& hero = Hero();
        if (auto* selection = event.FirstAction<MapEventActionItemsSelection>(0)) {
            // Emptied first, or cards from an earlier Prepare on the same event would still be on
            // offer. Cards without actions are left out, and a card held twice is listed twice.
            selection->itemsToSelectFrom.clear();
            for (auto& item : hero.currentInventory->itemData)
                if (!item.itemInfo->baseStats.actions.empty()) selection->itemsToSelectFrom.push_back(item.itemInfo);
        }
        // Takes the gold the hero has when the dialog is prepared: with 120, the second decision
        // gives 120 more.
        if (auto* gold = event.FirstAction<MapEventActionGiveCustomGold>(1)) gold->goldToGive = hero.Gold;
        return true;
    }
};

// Takes away one curse.
class TheSacrificeEventPopup : public EventPopup {
    REFLECT_TYPE(TheSacrificeEventPopup, EventPopup, modifierViewTemplate)

    bool Prepare(MapEventAsset& event) override {
        auto& curses = Hero().AllModifiers;
        // Without a curse there is nothing to draw from, so the event is refused before GetRandom
        // is asked.
        if (curses.empty()) return false;
        auto curse = GetRandom(Random, curses);
        modifierViewTemplate.Instantiate<ModifierView>(OfferContainer())->Setup(curse, nullptr, false);
        // The curse on show and the one to be removed have to be the same, so it is drawn once and
        // used for both.
        if (auto* action = event.FirstAction<MapEventActionRemoveModifier>(0)) action->modifierToRemove = curse;
        return true;
    }

    TemplateRef modifierViewTemplate;
};

// A perk that has its price. The run remembers which one: a restart must not bring another.
class TwistedGiftEventPopup : public EventPopup {
    REFLECT_TYPE(TwistedGiftEventPopup, EventPopup, perkViewTemplate)

    bool Prepare(MapEventAsset& event) override {
        auto& hero = Hero();
        auto candidates = PerkOffer::NotOwned(hero, hero.currentClassData()->allPosiblePerks);
        if (candidates.empty()) return false;
        // The remembered perk is looked for only among those not owned. If the hero has got it in
        // the meantime, the search fails and another is drawn, so no perk is offered twice.
        auto remembered = std::find_if(candidates.begin(), candidates.end(),
                                       [&](auto& each) { return each->ID == hero.PendingEventCustomPerkID; });
        auto perk = remembered == candidates.end() ? GetRandom(Random, candidates) : *remembered;
        perkViewTemplate.Instantiate<PerkView>(OfferContainer())->Setup(perk);
        auto* action = FindFirst<MapEventActionGiveCustomPerk>(event);
        // With no action to give it, the perk is still shown, but it is neither remembered nor
        // reported to the quests.
        if (!action) return true;
        action->perkToGive = perk;
        hero.PendingEventCustomPerkID = perk->ID;
        QuestEvents::Instance()->OnPerkAcknowledged.Raise(perk->ID, Calendar::Now());
        return true;
    }

    TemplateRef perkViewTemplate;
};

// Adds nothing to EventPopup's behaviour; it is merely a type of its own for reflection.
class BlacksmithEventDeravPopup : public EventPopup {
    REFLECT_TYPE(BlacksmithEventDeravPopup, EventPopup)
};

} // namespace
