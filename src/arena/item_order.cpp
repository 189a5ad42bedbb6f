/*
 * Lets the player plan the card order by tapping badges laid over the cards. Open makes the badges
 * and turns the stored slots into a list of them, OnTapped changes that list, and Close writes it
 * back as slots and saves. ShowNumbers has to follow each change of the list, since the badges
 * don't watch it. Slots are stored, not cards, so the cards can't be grabbed while the editor is
 * open.
 */
#include "arena/item_order.h"

#include "app/audio_system.h"
#include "app/hint.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "items/backpack_inventory.h"
#include "items/inventory_backpack_ui.h"
#include "items/item_data.h"
#include "items/item_scriptable.h"

REFLECTION_TYPE(ItemOrder, Component, button, background, orderNumber)
REFLECTION_TYPE(ItemOrderSelector, Component, itemOrderTemplate, own, editor, badges, buttons, clearButton, doneButton)

void ItemOrder::Awake() {
    button->OnClick.Add(this, [this] { OnTapped.Raise(this); });
}

void ItemOrder::ShowNumbers(const std::vector<int>& numbers) {
    std::string text;
    // Uses 1 and 3 give "1-3". Without numbers the text is empty and the background transparent.
    for (int number : numbers) text += (text.empty() ? "" : "-") + std::to_string(number);
    orderNumber->text = text;
    background->color.a = numbers.empty() ? 0 : 0.65f;
}

void ItemOrderSelector::Awake() {
    own->itemOrderButton->OnClick.Add(this, &ItemOrderSelector::Open);
    clearButton->OnClick.Add(this, [this] {
        itemOrdersActive.clear();
        ShowNumbers();
    });
    doneButton->OnClick.Add(this, &ItemOrderSelector::Close);
}

BackpackInventory& ItemOrderSelector::Grid() const { return *own->mainInventory; }

static void Cover(ItemOrder& badge, const Item& card) {
    // The length of the matrix's first column is the scale on the screen, parents included. A card
    // of size 100 at scale 0.5 needs a badge of size 200 at scale 0.25.
    auto scaleOf = [](const Component& part) { return glm::length(vec3(part.GetTransform().Matrix()[0])); };
    badge.GetTransform().SetPosition(card.GetTransform().Position());
    badge.GetObject().GetRect()->SetSize(card.Size() * scaleOf(card) / scaleOf(badge));
}

void ItemOrderSelector::Open() {
    if (std::ranges::none_of(Grid().Items(), [](auto* card) { return card->CanBeFilled(); }))
        return Hint::Say(own->itemOrderButton->GetObject(), {"Arena", "arena_order_none"});
    // The badges copy the cards' positions, so the main inventory has to be in view first.
    if (!own->IsMainInventoryShown()) own->ChangeInventory();
    editor->SetActive(true);
    for (auto& button : buttons) button->SetActive(false);
    Grid().SetItemsGrabbeable(false);
    for (auto* card : Grid().Items()) {
        if (!card->CanBeFilled()) continue;
        auto* badge = itemOrderTemplate.Instantiate<ItemOrder>(badges.Get());
        Cover(*badge, *card);
        badge->itemAttachTo = card;
        badge->OnTapped.Add(this, &ItemOrderSelector::OnTapped);
        itemOrders.push_back(badge);
    }
    // A slot stored twice adds its badge twice, which restores both uses.
    for (ivec2 slot : Grid().data->OrderSlots) {
        auto found = std::ranges::find_if(
            itemOrders, [&](auto& badge) { return ivec2(badge->itemAttachTo->slotPosition) == slot; });
        if (found != itemOrders.end()) itemOrdersActive.push_back(*found); // else the card is gone
    }
    ShowNumbers();
}

// Once more as long as it can be used again; then it is taken out, and the others close up.
void ItemOrderSelector::OnTapped(ItemOrder* badge) {
    auto planned = std::ranges::count(itemOrdersActive, badge);
    // A card with no uses per turn given still counts as one. With two uses, the first two taps
    // add entries and the third removes both.
    int uses = std::max(badge->itemAttachTo->itemInfo->UsesPerTurn, 1);
    if (planned < uses) itemOrdersActive.push_back(badge);
    else std::erase(itemOrdersActive, badge);
    AudioSystem::TriggerButtonSFX();
    ShowNumbers();
}

void ItemOrderSelector::ShowNumbers() {
    for (auto& badge : itemOrders) {
        std::vector<int> numbers;
        // The place in the list is the number: for A, B, A the badge of A gets 1 and 3, that of B
        // gets 2.
        for (size_t i = 0; i < itemOrdersActive.size(); i++)
            if (itemOrdersActive[i] == badge) numbers.push_back(int(i) + 1);
        badge->ShowNumbers(numbers);
    }
}

// To be called only while the editor is open: with an empty list it stores an empty order.
void ItemOrderSelector::Close() {
    auto& order = Grid().data->OrderSlots;
    order.clear();
    // The slots are read from the badges, so this has to happen before they are destroyed.
    for (auto& badge : itemOrdersActive) order.push_back(ivec2(badge->itemAttachTo->slotPosition));
    itemOrdersActive.clear();
    for (auto& badge : std::exchange(itemOrders, {})) badge->GetObject().Destroy();
    for (auto& button : buttons) button->SetActive(true);
    editor->SetActive(false);
    Grid().SetItemsGrabbeable(true);
    own->SaveInventory();
}
