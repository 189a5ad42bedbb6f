/*
 * Draws a card from its Item and keeps the picture in step with it. ShowItem fills the frame, the
 * picture and the name, while other parts are made from templates when Part is first asked for
 * them, then switched on and off. Refresh only marks the view as stale; LateUpdate redraws uses
 * and effects for that mark, or when one of the counts it watches has changed. FitWords runs
 * before that in LateUpdate, because it decides isReadable, on which name, uses and effects
 * depend.
 */
#include "items/item_view.h"

#include "app/audio_system.h"
#include "core/item_records.h"
#include "engine/palette.h"
#include "engine/text/localized_label.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "engine/ui/layout.h"
#include "items/item.h"
#include "items/item_detail_widgets.h"
#include "items/item_energy.h"
#include "items/item_scriptable.h"
#include "items/item_tool_tip.h"

REFLECTION_TYPE(ItemView, Component, item, animator, canvasGroup, rarityView, itemIcon, itemNameLabel, slots,
                rarityFrames, showsName)

void ItemView::Awake() {
    if (item) item->OnItemShowInfo.Add(this, &ItemView::ShowToolTip);
}

// Only opening is handled; the false that a release raises first does nothing here.
void ItemView::ShowToolTip(Item* card, bool on) {
    if (on) ItemToolTip::OpenFor(*card);
}

void ItemView::Setup() {
    ShowItem();
    appearance = StartRoutine(Appear());
}

void ItemView::ShowItem() {
    auto& info = *item->itemInfo;
    canvasGroup->alpha = 1;
    // Needs a frame for each rarity in use: at() throws when the list is too short.
    rarityView->sprite = rarityFrames.at(size_t(info.rarity));
    itemIcon->sprite = info.sprite;
    itemIcon->color = info.spriteTint;
    LocalizedLabel::Show(*itemNameLabel, {"Items", info.Name});
    ShowName();
}

void ItemView::ShowCopyOf(Item& card) {
    // From here on LateUpdate follows the counts of the original card, so the copy keeps up with
    // its uses.
    item = &card;
    ShowItem();
    if (auto* own = card.GetView()) { // a guest's card has a face and a name that no definition knows
        itemIcon->sprite = own->itemIcon->sprite;
        LocalizedLabel::Show(*itemNameLabel, own->itemNameLabel->Need<LocalizedLabel>().text);
        if (auto* guest = own->GetObject().Find("Guest"))
            Part("Guest").Need<Image>().sprite = guest->Need<Image>().sprite;
    }
    // Its parent gives the scale, and stands in a place that is as high as the card becomes.
    auto& frame = *GetObject().Parent()->GetRect();
    frame.SetSize(card.Size());
    // The layout does not see the scale, so the height is multiplied by it: a card 400 high at
    // scale 0.5 reserves 200.
    if (auto* place = frame.GetObject().Parent()->Get<LayoutElement>())
        place->preferredSize.y = card.Size().y * frame.LocalScale().y;
    auto energyClass = card.EnergyClass();
    auto copies = Slots(card.currentCost.size());
    for (size_t i = 0; i < card.currentCost.size(); i++)
        copies[i]->Setup(card.currentCost[i]->type, card.currentCost[i]->percent, energyClass);
    // A copy stands there at once, without waiting for its turn in the wave.
    SkipAppearance();
    Refresh();
}

void ItemView::HideName() {
    showsName = false;
    ShowName();
}

// Whoever scales a card down, its words are large enough on the screen, or left out.
void ItemView::FitWords() {
    constexpr float leastScale = 0.55f, leastType = 22;
    float scale = glm::length(vec2(GetObject().Parent()->GetTransform().Matrix()[0])); // its own only moves it
    // The least type size that is still 22 on the screen, rounded up to an even number: at scale
    // 0.55 that is 40, and from 0.65 upwards 34. The 0.01 keeps a rounding error just above 40
    // from giving 42.
    if (scale >= leastScale) itemNameLabel->minSize = 2 * std::ceil(leastType / std::min(scale, 0.65f) / 2 - 0.01f);
    // The rest is done only when the scale crosses the limit, not in each frame.
    if (isReadable == (scale >= leastScale)) return;
    isReadable = !isReadable;
    ShowName();
    Refresh();
}

// Cards come in as a wave from the upper left one.
Task<> ItemView::Appear() {
    vec2 cell = item->slotPosition;
    // A row counts as much as two columns: the first cell waits 0.15 seconds, the cell at x 2, y 1
    // waits 0.55.
    co_await Seconds((cell.x + 2 * cell.y) * 0.1f + 0.15f);
    animator->SetTrigger("Popup");
    AudioSystem::TriggerEvent("OnCardAppear");
}
void ItemView::SkipAppearance() {
    // Stopped first, or a card still waiting would pop up later, with its sound.
    StopTask(appearance);
    animator->SetTrigger("skipPopup");
}

void ItemView::Act() {
    // An opposite trigger that still waits is withdrawn, so that it cannot undo this one; ComeBack
    // does the same the other way round.
    animator->ResetTrigger("Reset");
    animator->SetTrigger("Use");
}
void ItemView::ComeBack() {
    animator->ResetTrigger("Use");
    animator->SetTrigger("Reset");
}

void ItemView::Nudge() {
    auto* grid = item->GetObject().Parent();
    // A punch still running is finished first, so that quick landings do not add up to a lasting
    // tilt.
    Tween::CompleteAll(grid);
    Tween::PunchRotation(grid, 1, 0.2f);
}

void ItemView::ShakeHead() {
    Tween::CompleteAll(item);
    Tween::PunchRotation(item, 3, 0.3f);
}

void ItemView::SetAlpha(float alpha, float duration) {
    // A fade still running would overwrite the new value.
    Tween::KillAll(canvasGroup);
    if (duration > 0) Tween::Fade(canvasGroup, alpha, duration);
    else canvasGroup->alpha = alpha;
}

// A card of more rows has a larger picture, and one without a name as well.
void ItemView::ShowName() {
    bool named = showsName && isReadable;
    itemNameLabel->GetObject().SetActive(named);
    constexpr float bar = 163; // of the slots, along the bottom
    float head = named ? 94 : 36;
    auto& rect = *itemIcon->GetObject().GetRect();
    constexpr float sides = 240; // for its uses and effects
    // A square. With a name and two rows it wants 172 + 380 = 552, but a card 600 wide leaves it
    // 360.
    rect.SetSize(vec2(std::min((named ? 172 : 212) + 380 * (item->itemInfo->size.y - 1), item->Size().x - sides)));
    rect.SetAnchoredPosition({0, (bar - head) / 2});
}

// Slots are added but not removed; those beyond count are switched off. The answer can therefore
// be longer than count, and callers must index below it.
std::vector<ItemEnergy*> ItemView::Slots(size_t count) {
    while (energies.size() < count) {
        auto* slot = Object::Instantiate("Items/Slot", slots.Get());
        energies.push_back(slot->Get<ItemEnergy>());
    }
    for (size_t i = 0; i < energies.size(); i++) energies[i]->GetObject().SetActive(i < count);
    return energies;
}

// Relies on the new object bearing the name of its template, by which Find meets it next time.
Object& ItemView::Part(std::string_view name) {
    if (auto* part = GetObject().Find(name)) return *part;
    return *Object::Instantiate("Items/Card/" + std::string(name), &GetObject());
}

void ItemView::ShowPart(std::string_view name, bool on) {
    // Switching off makes nothing: a part that was never shown stays unmade.
    if (on) Part(name).SetActive(true);
    else if (auto* part = GetObject().Find(name)) part->SetActive(false);
}

void ItemView::Refresh() { stale = true; }

void ItemView::LateUpdate() {
    if (!item || !item->itemInfo) return;
    FitWords();
    auto& info = *item->itemInfo;
    auto& memory = item->persistanData();
    std::array uses{int(item->Exhausted()), info.currentTurnUses, memory.inQueueCount + memory.currentUses};
    // The exchange stands on the left so that the new counts are stored even when the view is
    // stale anyway.
    if (std::exchange(shownUses, uses) == uses && !stale) return;
    stale = false;
    ShowPart("Effects", isReadable);
    if (isReadable) Part("Effects").Need<ItemEffectsView>().UpdateView(*item->itemInfo);
    ShowUses();
    ShowPart("Exhausted", item->Exhausted());
}

void ItemView::ShowUses() {
    auto& info = *item->itemInfo;
    bool limited = info.UsesPerTurn > 0 && isReadable;
    ShowPart("Uses", limited);
    if (limited)
        Part("Uses").Need<Label>().text = std::to_string(info.currentTurnUses) + "/" + std::to_string(info.UsesPerTurn);

    ShowPart("Pips", info.isConsumable());
    if (!info.isConsumable()) return;
    auto& pips = Part("Pips");
    if (limited) { // side by side
        pips.GetRect()->SetAnchoredPosition({68, 34});
        Part("Uses").GetRect()->SetAnchoredPosition({132, 34});
        Part("Uses").Need<Label>().size = 40;
    }
    while (pips.ChildCount() < info.currentStats.Uses) Object::Instantiate("Items/Card/Pip", &pips);
    // Queued uses count as gone already: of 3 uses with 1 queued and 1 spent, the first two pips
    // are empty and the last is full.
    int index = 0, gone = item->persistanData().inQueueCount + item->persistanData().currentUses;
    for (auto* pip : pips.Children()) {
        pip->SetActive(index < info.currentStats.Uses);
        pip->Need<ConsumableQuantity>().Setup(index++ >= gone);
    }
}

void ItemView::ShowHover(bool active, bool willComplete) {
    ShowPart("Glow", active);
    if (active) Part("Glow").Need<Image>().color.a = willComplete ? 1 : 0.45f;
}

void ItemView::ShowOutline(bool on) { ShowPart("Outline", on); }

void ItemView::ShowHold(float share) {
    bool shown = share > 0.5f && share < 1;
    ShowPart("Hold", shown);
    // Fills over the second half of the press: a share of 0.75 gives 0.5. Shares of 0 and 1 hide
    // it, which is how StopHold clears it.
    if (shown) Part("Hold").Find("Fill")->Need<Image>().fillAmount = (share - 0.5f) / 0.5f;
}

void ItemView::ShowPrice(int coins, bool affordable) {
    auto& price = Part("Price");
    price.SetActive(true);
    price.Find("Text")->Need<Label>().text = std::to_string(coins);
    price.Need<Image>().color = Palette::Get(affordable ? "Affordable" : "TooDear");
}
void ItemView::HidePrice() { ShowPart("Price", false); }
