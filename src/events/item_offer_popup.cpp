#include "events/item_offer_popup.h"

#include "core/game_manager.h"
#include "core/player_state.h"
#include "items/absorb_slot.h"
#include "items/backpack_inventory.h"
#include "items/inventory_slot.h"
#include "items/inventory_tabs.h"
#include "items/item_data.h"
#include "items/item_scriptable.h"

REFLECTION_TYPE(ItemOfferPopup, BasePopUp, offers, own, absorbSlot)

namespace {

constexpr ivec2 offerSize{3, 7};

// The first free place, row by row.
std::optional<vec2> FreePlace(const ItemData& content, vec2 size) {
    auto isFree = [&](vec2 place) {
        return std::none_of(content.itemData.begin(), content.itemData.end(), [&](auto& other) {
            return glm::all(glm::lessThan(place, other.slot + other.itemInfo->size)) &&
                   glm::all(glm::lessThan(other.slot, place + size));
        });
    };
    for (float y = 0; y + size.y <= float(offerSize.y); y++)
        for (float x = 0; x + size.x <= float(offerSize.x); x++)
            if (isFree({x, y})) return vec2(x, y);
    return std::nullopt;
}

} // namespace

void ItemOfferPopup::ShowOffers(const std::vector<Offer>& shown) {
    auto& run = *GameManager::Instance()->playerState;
    auto content = ItemData::CreateInstance(offerSize, {});
    for (auto& offer : shown) {
        auto place = offer.item ? FreePlace(*content, offer.item->size) : std::nullopt;
        if (!place) continue;
        auto state = std::make_shared<PersistantItemData>();
        state->metadata = offer.metadata;
        content->AddItem(ItemSerializableData::Create(*place, offer.item->ItemID), state);
    }
    auto stats = std::make_shared<const CharacterStats>(run.baseStats);
    offers->Setup(*content, offerSize.x, offerSize.y, nullptr, stats, true);
    offers->ForcedItemsDisallowDeposit = true;
    for (auto* card : offers->Items()) card->CanSwapItems = false;
    HideFreeCells();
    FitOffers();
    own->ShowItems(run);

    offers->OnItemRemoved.Add(this, &ItemOfferPopup::OnOfferRemoved);
    own->OnItemMoved.Add(this, [this](Item* card) {
        card->CanSwapItems = true; // it is the hero's now
        Tell(&ItemOfferPopup::OnKept);
    });
    absorbSlot->OnAbsorb.Add(this, [this] { Tell(&ItemOfferPopup::OnSwallowed); });
}

// As large as there is room for the rows in use. Room that they leave is taken from the dialog.
void ItemOfferPopup::FitOffers() {
    float rows = 1;
    for (auto* card : offers->Items()) rows = std::max(rows, card->slotPosition.y + card->itemInfo->size.y);
    auto& rect = *offers->GetObject().GetRect();
    vec2 room = offers->GetObject().Parent()->GetRect()->Size();
    vec2 size = rect.Size();
    size.y *= rows / float(offerSize.y);
    float scale = std::min(room.x / size.x, room.y / size.y);
    rect.SetLocalScale(scale);
    auto& panel = *GetObject().FindBelow("Panel")->GetRect();
    panel.SetHeight(panel.Size().y - room.y + size.y * scale);
}

// Nothing can be put there.
void ItemOfferPopup::HideFreeCells() {
    for (auto* cell : offers->GetObject().GetAllInChildren<InventorySlot>(true))
        cell->GetObject().SetActive(cell->ocupate);
}

void ItemOfferPopup::OnOfferRemoved(Item* card) {
    removed = Offer{card->itemInfo, card->persistanData().metadata};
    HideFreeCells();
}

void ItemOfferPopup::Tell(void (ItemOfferPopup::*what)(const Offer&)) {
    if (auto offer = std::exchange(removed, std::nullopt)) (this->*what)(*offer);
}
