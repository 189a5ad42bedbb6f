// All cards of the game, those that the player has met first.
#include "bestiary/bestiary_events.h"
#include "bestiary/bestiary_main_tab.h"
#include "bestiary/bestiary_order_drop_down.h"
#include "bestiary/discoveries.h"
#include "engine/text/localized_label.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "engine/ui/recycling_list.h"
#include "items/item_manager.h"
#include "items/item_scriptable.h"

namespace {

// A row of the card list, which may be given one card after another. The state of the card in the
// book decides between the known view and the unknown one.
class BestiaryItemButtonView : public Component {
    REFLECT_TYPE(BestiaryItemButtonView, Component, notificationIcon, knownItemExtraInfoButton, knownItemName,
                 knownItemIcon, unknownView, knownView, rarityView, rarityFrames)

    void Setup(Shared<ItemScriptable> newItem) {
        item = std::move(newItem);
        // May be null when the book has no entry for the card; isKnown covers that, so HasSeenItem
        // is read below only when there is a state.
        auto* state = Discoveries::Of(*item);
        bool isKnown = state && state->IsKnown;
        knownView->SetActive(isKnown);
        unknownView->SetActive(!isKnown);
        notificationIcon->SetActive(isKnown && !state->HasSeenItem);
        // The picture, name and frame of an unknown card aren't updated: they stay as the row last
        // had them.
        if (!isKnown) return;
        knownItemIcon->sprite = item->sprite;
        knownItemIcon->color = item->spriteTint;
        LocalizedLabel::Show(*knownItemName, {"Items", item->Name, {}});
        // Needs a frame for each rarity, in the order of the enum; at() throws when one is
        // missing.
        rarityView->sprite = rarityFrames.at(size_t(item->rarity));
    }

private:
    void Awake() override {
        // Added once, and it reads the item at the time of the tap, so it follows whatever card
        // the row shows then.
        knownItemExtraInfoButton->OnClick.Add(this, [this] {
            CityBus().Dispatch(OnBestiaryOpenItemExtraInfoRequestEvent{{}, item});
            Discoveries::Of(*item)->HasSeenItem = true;
            notificationIcon->SetActive(false);
        });
    }

    Shared<ItemScriptable> item;
    Ref<Object> notificationIcon, unknownView, knownView;
    Ref<Button> knownItemExtraInfoButton;
    Ref<Label> knownItemName;
    Ref<Image> knownItemIcon, rarityView;
    std::vector<SpriteRef> rarityFrames; // by Rarity
};

class BestiaryItemsTabContent : public BestiaryMainTab {
    REFLECT_TYPE(BestiaryItemsTabContent, BestiaryMainTab, bestiaryDropDown, items)

    static bool HasPendingKnownItemToConfirm() {
        return std::ranges::any_of(ItemManager::AllItemsByID(), [](auto& entry) { return IsNew(*entry.second); });
    }
    bool HasToShowNotificationIcon() const override { return HasPendingKnownItemToConfirm(); }

    void OpenTab() override {
        BestiaryMainTab::OpenTab();
        Populate(bestiaryDropDown->Chosen());
    }

    void CloseTab() override {
        bestiaryDropDown->TurnOffDropdown();
        // Leaving the tab marks all new cards as seen, tapped or not, so their marks last for one
        // visit. IsNew is true only with a state, which makes the dereference valid.
        for (auto& [id, item] : ItemManager::AllItemsByID())
            if (IsNew(*item)) Discoveries::Of(*item)->HasSeenItem = true;
        BestiaryMainTab::CloseTab();
    }

private:
    // The known flag and the localized name are worked out once for each card here, and not again
    // in every comparison of the sort.
    struct Entry {
        Shared<ItemScriptable> item;
        bool isKnown;
        std::string name;
    };

    // A card that is hidden from the bestiary or has no state is never new.
    static bool IsNew(const ItemScriptable& item) {
        auto* state = item.ShowsInBestiary ? Discoveries::Of(item) : nullptr;
        return state && state->IsKnown && !state->HasSeenItem;
    }

    void Awake() override { bestiaryDropDown->OnValueChange.Add(this, &BestiaryItemsTabContent::Populate); }

    void Populate(OrderType order) {
        std::vector<Entry> entries;
        for (auto& [id, item] : ItemManager::AllItemsByID())
            if (item->ShowsInBestiary) entries.push_back({item, Discoveries::Knows(*item), item->LocalizedName()});
        std::ranges::stable_sort(entries, [order](const Entry& a, const Entry& b) {
            // Known cards come first in any order: with RarityDesending, a known card of the
            // lowest rarity still stands before an unknown one of the highest. Cards that compare
            // equal keep the order of the item map.
            if (a.isKnown != b.isKnown) return a.isKnown;
            switch (order) {
            case OrderType::RarityDesending: return a.item->rarity > b.item->rarity;
            case OrderType::RarityAsending: return a.item->rarity < b.item->rarity;
            // Descending swaps the arguments instead of negating the result, so that equal names
            // give false both ways, as the sort requires.
            case OrderType::NameDesending: return Texts::ComesBefore(b.name, a.name);
            case OrderType::NameAsending: return Texts::ComesBefore(a.name, b.name);
            }
            return false;
        });
        items->Show(std::move(entries),
                    [](Object& row, const Entry& entry) { row.Need<BestiaryItemButtonView>().Setup(entry.item); });
        items->Refill(); // from the top
    }

    Ref<BestiaryOrderDropDown> bestiaryDropDown;
    Ref<RecyclingList> items;
};

} // namespace
