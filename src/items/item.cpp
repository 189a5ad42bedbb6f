/*
 * Runs one card: it sets up the slots, takes energies, fires, counts uses and carries statuses.
 * SetupItem must come first, as it sets itemInfo and remembered. AddEnergy hands a token to the
 * slots; these report back through OnChargedConfirmed, where CheckItemUsage counts the use, and
 * OnCharge, where CheckEnergies empties the slots and raises OnUseItem. OnItemTriggered books the
 * use of a consumable and may deplete it. The view is null for a card without pictures, so it is
 * tested before it is used.
 */
#include "items/item.h"

#include "app/audio_system.h"
#include "battle/combatants/character.h"
#include "battle/energy/energy.h"
#include "battle/energy/energy_scriptable.h"
#include "battle/energy/hand.h"
#include "core/game_events.h"
#include "core/game_manager.h"
#include "core/live_scene.h"
#include "core/player_state.h"
#include "items/backpack_inventory.h"
#include "items/item_energy.h"
#include "items/item_passive.h"
#include "items/item_scriptable.h"
#include "items/item_view.h"
#include "perks/statuses/status_effect.h"

REFLECTION_TYPE(Item, Component, view, statusEffectsParent, timeToShowInfo)

Item* Item::Make(const ItemScriptable& item, Object* parent, bool withPictures) {
    static const TemplateRef usual{"Items/Item"};
    if (!withPictures) return &Object::Create("Item", parent)->Add<Item>();
    return (item.itemTemplate ? item.itemTemplate : usual).Instantiate<Item>(parent);
}

Item* Item::MakeAlone(std::shared_ptr<ItemScriptable> item, std::shared_ptr<const CharacterStats> stats, Object* parent,
                      bool grabbeable) {
    auto* card = Make(*item, parent);
    card->SetupItem(std::move(item), nullptr, stats, nullptr, vec2(0), grabbeable);
    card->WorkOutFor(std::move(stats));
    // Shrinks the card to fit its parent but doesn't enlarge it: 300 wide in a room of 150 gives
    // 0.5, in a room of 600 still 1. The parent needs a rect.
    vec2 room = parent->GetRect()->Size() / card->Size();
    card->GetTransform().SetLocalScale(std::min({1.f, room.x, room.y}));
    return card;
}

Item* Item::MakeAlone(const WholeCard& whole, std::shared_ptr<const CharacterStats> stats, Object* parent,
                      bool grabbeable) {
    auto* card = MakeAlone(whole.MakeItem(), std::move(stats), parent, grabbeable);
    card->SetupPersistanData(whole.MakeState());
    for (auto& passive : card->itemInfo->baseStats.Passives) passive->Setup(*card);
    card->UpdateView();
    return card;
}

WholeCard Item::Whole() const { return WholeCard::Of(itemInfo->ItemID, *remembered); }

void Item::SetupItem(std::shared_ptr<ItemScriptable> item, Character* host,
                     std::shared_ptr<const CharacterStats> hostStats, BackpackInventory* currentInventory, vec2 slot,
                     bool grabeable) {
    // A card can be set up again. Without this, the item that it showed before could still deplete
    // it.
    if (itemInfo) itemInfo->OnItemDepleted.Remove(this, &Item::Deplete);
    itemInfo = std::move(item);
    itemInfo->OnItemDepleted.Add(this, &Item::Deplete);
    itemInfo->currentStats = itemInfo->baseStats;
    Host = host;
    HostStats = std::move(hostStats);
    inventory = currentInventory;
    slotPosition = slot;
    Grabbeable = grabeable;
    remembered = std::make_shared<PersistantItemData>();
    remembered->slot = slot;
    RemoveAllStatusEffects();
    InitLocalSlotPositions();

    // Needs itemInfo for the cost and Host for the class of the energies, so both are set above.
    SetupSlots();
    if (auto* rect = GetObject().GetRect()) rect->SetSize(Size());
    if (view) view->Setup();
    UpdateView();
}

void Item::WorkOutFor(std::shared_ptr<const CharacterStats> stats, bool canUseShrineUpgrade) {
    HostStats = std::move(stats);
    itemInfo->WorkOutFor(HostStats.get(), canUseShrineUpgrade);
    UpdateView();
}

void Item::SetupSlots() {
    auto colours = *itemInfo->cost; // shared by all copies: sorted only here
    std::stable_sort(colours.begin(), colours.end());
    if (view) allEnergies = view->Slots(colours.size());
    while (allEnergies.size() < colours.size()) allEnergies.push_back(&GetObject().Add<ItemEnergy>());

    auto energyClass = view ? EnergyClass() : "";
    currentCost.clear();
    for (size_t i = 0; i < colours.size(); i++) {
        auto* slot = allEnergies[i];
        slot->Setup(colours[i], 0, energyClass);
        // A later setup can use the same slots. Without the clearing, one charge would then be
        // handled twice.
        slot->OnChargedConfirmed.Clear();
        slot->OnChargedConfirmed.Add(this, &Item::CheckItemUsage);
        slot->OnCharge.Clear();
        slot->OnCharge.Add(this, &Item::CheckEnergies);
        currentCost.push_back(slot);
    }
}

std::string Item::EnergyClass() const {
    if (Host) return Host->className;
    auto* game = GameManager::Instance();
    auto* run = game ? game->RealCurrentPlayerState() : nullptr; // in the arena that is the arena's
    return run ? run->playerClass : "";
}

void Item::SetEnergyType(const std::string& className) {
    for (auto* slot : currentCost) slot->Setup(slot->type, 0, className);
}

void Item::SetupPersistanData(std::shared_ptr<PersistantItemData> data) {
    remembered = std::move(data);
    UpdateView();
    OnItemPersistantDataSetup.Raise();
    IsPersistantDataSetup = true;
}

void Item::InitLocalSlotPositions() {
    localSlotsPositions.clear();
    for (float x = 0; x < itemInfo->size.x; x++)
        for (float y = 0; y < itemInfo->size.y; y++) localSlotsPositions.push_back({x, y});
}

// The gap between cells is 12 wide: two cells and one gap are covered exactly.
vec2 Item::Size() const {
    // Each of several cells brings half a gap along, a single one just 1 more. With a cell of 100,
    // one gives 101 and two give 212.
    auto along = [](float cells, float cell) { return cells * (cell + (cells > 1 ? 6 : 1)); };
    return {along(itemInfo->size.x, SIZE_X), along(itemInfo->size.y, SIZE_Y)};
}

bool Item::Covers(vec2 cell) const {
    vec2 offset = cell - slotPosition, size = itemInfo->size;
    // The far edge is excluded: a card of 2 by 1 at (1, 0) covers (1, 0) and (2, 0), but not (3,
    // 0).
    return offset.x >= 0 && offset.y >= 0 && offset.x < size.x && offset.y < size.y;
}

void Item::OnEnable() {
    if (view && itemInfo) view->SkipAppearance();
}

// ---- energies

bool Item::CanBeFilled() const { return !itemInfo->cost->empty(); }

float Item::EnergyMultiplier() const {
    float product = 1;
    for (auto& multiplier : energyMultipliers)
        if (multiplier) product *= multiplier->EnergyMultiplier();
    return product;
}

bool Item::FullyCharged() const {
    return std::all_of(currentCost.begin(), currentCost.end(), [](auto* slot) { return slot->percent >= 1; });
}

bool Item::FullyProyected() const {
    return std::all_of(currentCost.begin(), currentCost.end(),
                       [](auto* slot) { return slot->projectPercent >= 1 || slot->percent >= 1; });
}

// Where an energy goes first: its own colour before white slots, empty ones before started ones, and one
// of another colour into the fullest. With a preview, what that fills counts as well.
static std::vector<ItemEnergy*> GetEnergiesByPriority(const std::vector<ItemEnergy*>& slots, EnergyType colour,
                                                      bool preview) {
    struct Choice {
        ItemEnergy* slot;
        int rank;
        float fill;
    };
    std::vector<Choice> choices;
    choices.reserve(slots.size());
    for (auto* slot : slots) {
        if (slot->percent >= 1 || (preview && slot->projectPercent >= 1)) continue;
        float fill = preview ? slot->projectPercent + slot->percent : slot->percent;
        bool own = slot->type == colour, white = slot->type == EnergyType::WhiteEnergy;
        // The lowest rank goes first. For a coloured token, its own empty slot is 0, an empty
        // white one 1, its own started one 2, a started white one 3, and others are 5. For a white
        // token, white slots are 0 when empty and 2 when started; an empty slot of another colour
        // is 4, a started one 5.
        int rank = 5;
        if (own && fill == 0) rank = 0;
        else if (white && fill == 0) rank = 1;
        else if (own) rank = 2;
        else if (white) rank = 3;
        else if (colour == EnergyType::WhiteEnergy && fill == 0) rank = 4;
        choices.push_back({slot, rank, preview ? slot->projectPercent : slot->percent});
    }
    std::stable_sort(choices.begin(), choices.end(), [](const Choice& a, const Choice& b) {
        return a.rank != b.rank ? a.rank < b.rank : a.fill > b.fill;
    });
    std::vector<ItemEnergy*> sorted;
    sorted.reserve(choices.size());
    for (auto& choice : choices) sorted.push_back(choice.slot);
    return sorted;
}

bool Item::AddEnergy(Energy* energy, bool animated) {
    if (!CanBeFilled() || Exhausted() || FullyCharged() || !Host->IsAlive()) return false;
    // Runs over a copy, because a status may take itself off the card while it is told. This comes
    // before the fill is worked out, so a multiplier that changes here counts already.
    for (auto& status : std::vector(statusEffects)) status->OnUseEnergy(*Host, *this, *energy);

    auto colour = energy->energyData->EnergyType;
    float fill = energy->fillPercent * EnergyMultiplier();
    int usesBefore = itemInfo->currentTurnUses;
    int filled = 0;
    energy->IsCharging = fill > 1;
    // One round serves one slot: a fill of 0.5 gets one round, 1.5 and 2 get two, and even 0 gets
    // one. It stops early once CheckItemUsage has counted a use, so what is left of the token
    // doesn't begin the next one.
    for (float left = std::max(fill, 1.f); left > 0 && itemInfo->currentTurnUses == usesBefore; left -= 1) {
        // True while another round is due, which makes CheckItemUsage hold its report back.
        energy->IsCharging = left > 1;
        auto slots = GetEnergiesByPriority(currentCost, colour, false);
        if (slots.empty()) break;
        LastEnergyTypeUsed = colour;
        lastEnergyWasDouble = energy->fillPercent > 1;
        slots[0]->AddEnergy(energy, animated, fill);
        filled++;
    }
    energy->IsCharging = false;
    if (filled == 0) return false;
    if (animated) ConsumeAfterBursts(*energy, filled);
    else energy->UseEnergy();
    return true;
}

// The token is spent when it has burst in every slot that it fills.
void Item::ConsumeAfterBursts(Energy& energy, int bursts) {
    arriving.push_back(&energy);
    // Shared, since the handler runs once for each burst and the runs count down together: with
    // two bursts the first leaves 1 and returns, the second leaves 0 and spends the token.
    auto left = std::make_shared<int>(bursts);
    energy.OnEnergyAnimationEnd.Add(this, [this, left](Energy* landed) {
        if (--*left > 0) return;
        // Off the list before it is spent, or ForceStopEnergies could discard it as well.
        std::erase(arriving, landed);
        landed->OnEnergyAnimationEnd.RemoveAllOf(this);
        landed->UseEnergy();
    });
}

void Item::ProjectEnergy(Energy* energy) {
    if (Exhausted()) return;
    for (auto& status : std::vector(statusEffects)) status->OnProyectEnergy(*Host, *this, energy);
    float fill = energy->fillPercent * EnergyMultiplier();
    for (float left = fill; left > 0; left -= 1) {
        auto slots = GetEnergiesByPriority(currentCost, energy->energyData->EnergyType, true);
        if (slots.empty()) break;
        slots[0]->ProjectEnergyLogic(*energy, fill);
        for (size_t i = 1; i < slots.size(); i++) slots[i]->StopPulse();
    }
    HighlightHover(true);
}

void Item::ClearEnergies() {
    // Comes before the previews are cleared: it still has to see whether the card would have been
    // complete.
    HighlightHover(false);
    for (auto* slot : currentCost) slot->ClearProyection();
    for (auto& status : std::vector(statusEffects)) status->OnProyectEnergy(*Host, *this, nullptr);
}

void Item::HighlightHover(bool active) {
    bool complete = FullyProyected();
    if (view) view->ShowHover(active, complete);
    if (complete) OnItemHoverEnergyWillActivate.Raise(true);
    OnItemHoverEnergyWillActivate.Raise(active && complete);
}

void Item::ForceStopEnergies() {
    for (auto* slot : allEnergies) slot->StopEnergyAnimation();
    // Tokens whose bursts are cut short wouldn't be spent by their handler, so they are discarded
    // here. The list is emptied first, so a call that leads back here finds none.
    for (auto* energy : std::exchange(arriving, {})) Host->hand->Discard(energy);
    isBeenUsed = false;
    // What was filled by energies that never arrive would neither fire nor take others.
    if (FullyCharged() || !Host->IsAlive())
        for (auto* slot : currentCost) slot->Empty();
}

// ---- firing and uses

void Item::CheckItemUsage(Energy* energy) {
    bool full = FullyCharged();
    // A token that goes on to another slot is reported once, at its last one or when the card is
    // full: with a fill of 2 on three empty slots, after the second.
    if (energy->IsCharging && !full) return;
    LiveScene::Tell(OnPlayerUseEnegyOnAnItem{.playerID = Host ? Host->EventID() : "",
                                             .item = this,
                                             .usedEnergy = energy->energyData->EnergyType,
                                             .efficiency = energy->fillPercent * EnergyMultiplier()});
    if (!full) return;
    // Charged but not yet played. OnItemTriggered moves it over to currentUses, so the sum of both
    // stays the same.
    if (itemInfo->isConsumable()) remembered->inQueueCount++;
    itemInfo->currentTurnUses++;
}

void Item::CheckEnergies(EnergyType energyType, float efficiency) {
    OnEnergyCharge.Raise(this, energyType, efficiency);
    if (view) view->Nudge();
    ClearEnergies();
    if (!FullyCharged()) return;
    // The statuses are told while the slots are still full. The slots are emptied before
    // OnUseItem, so its listeners meet a card that can be charged again.
    for (auto& status : std::vector(statusEffects)) status->OnUseItem(*Host, *this);
    for (auto* slot : currentCost) slot->Empty();
    isBeenUsed = false;
    OnUseItem.Raise(this);
}

bool Item::AllUsesInQueue() const {
    auto& stats = itemInfo->currentStats;
    // With 3 uses, 1 of them played and 2 waiting, the card takes no further energy.
    return stats.isConsumable() && remembered->inQueueCount + remembered->currentUses >= stats.Uses;
}

bool Item::Exhausted() const {
    if (forcedExhaust) return true;
    if (itemInfo->isConsumable() && AllUsesInQueue()) return true;
    // A UsesPerTurn of 0 sets no limit. currentTurnUses rises when the card is charged, so a card
    // at its limit refuses energies even before its last use has been played.
    return itemInfo->UsesPerTurn > 0 && itemInfo->currentTurnUses >= itemInfo->UsesPerTurn;
}

bool Item::LastActivationBeforeExhaustion() const {
    return itemInfo->UsesPerTurn > 0 && CurrentActivations == itemInfo->UsesPerTurn;
}

void Item::ResetTurnUses() {
    CurrentActivations = 0;
    itemInfo->currentTurnUses = 0;
}

void Item::OnItemTriggered() {
    if (!itemInfo->isConsumable()) return;
    remembered->inQueueCount--;
    remembered->currentUses++;
    bool unlimited = HostStats && HostStats->HasUnlimitedConsumablesPerk();
    if (remembered->currentUses >= itemInfo->baseStats.Uses && !unlimited) Deplete();
}

void Item::Deplete() {
    // Taken off first, so that a further call from the item can't report the same card twice.
    itemInfo->OnItemDepleted.Remove(this, &Item::Deplete);
    OnItemDepleted.Raise(this);
}

void Item::ItemInvoked() {
    if (view) view->Act();
}
void Item::ItemComback() {
    if (view) view->ComeBack();
}

void Item::UpdateView() {
    if (view) view->Refresh();
    OnItemViewUpdated.Raise();
}

void Item::Refuse() {
    if (!view) return;
    view->ShakeHead();
    AudioSystem::TriggerEvent("OnRefused");
    // An exhausted card takes no energy, so no slot is shown as wanting one.
    if (Exhausted()) return;
    for (auto* slot : currentCost)
        if (slot->percent < 1) slot->Flash();
}

void Item::SetOutlineActive(bool on) {
    if (view) view->ShowOutline(on);
}

// ---- the double tap

void Item::AutoUseItem() {
    // Chooses all tokens before it spends one: where a colour is missing, the card refuses and the
    // hand is unchanged. With two empty slots of a colour and one such token, nothing moves.
    std::vector<Energy*> candidates, chosen;
    for (auto* energy : Host->hand->energies)
        if (!energy->IsBeenUse && energy->fillPercent <= 1) candidates.push_back(energy);
    for (auto* slot : currentCost) {
        if (slot->percent > 0) continue;
        // The exact colour only: a white slot takes just a white token here, unlike in AddEnergy.
        auto fits = [&](Energy* energy) { return energy->energyData->EnergyType == slot->type; };
        auto found = std::find_if(candidates.begin(), candidates.end(), fits);
        if (found == candidates.end()) return Refuse();
        chosen.push_back(*found);
        candidates.erase(found);
    }
    if (chosen.empty()) return; // it is full, or started everywhere
    isBeenUsed = true;
    for (auto* energy : chosen) {
        // Marked before it flies, so that a second double tap doesn't choose it again.
        energy->IsBeenUse = true;
        auto& token = energy->GetObject();
        if (auto* above = token.Parent() ? token.Parent()->Parent() : nullptr) token.SetParent(above);
        AddEnergy(energy, true);
    }
}

// ---- statuses

void Item::UpdateStatus(const std::vector<std::shared_ptr<StatusEffect>>& currentCharacterStatusEffects) {
    if (statusEffectsParent) statusEffectsParent->DestroyChildren();
    // A status stays only as long as the character has one of its type. The loop runs over a copy,
    // since RemoveFromItem can shorten the list.
    for (auto& status : std::vector(statusEffects))
        if (!HasStatus(currentCharacterStatusEffects, status->StatusType())) status->RemoveFromItem(*this);
    if (!statusEffectsParent) return;
    bool washed = false; // once: several colours hide the card
    for (auto& status : statusEffects) {
        auto mark = status->GetItemStatusEffectItemParticle(*this);
        auto* shown = mark ? mark.TryInstantiate(statusEffectsParent.Get()) : nullptr;
        // exchange gives the old value: false for the first wash, which is switched on, and true
        // for later ones, which are switched off.
        if (auto* wash = shown ? shown->Find("Wash") : nullptr) wash->SetActive(!std::exchange(washed, true));
    }
}

void Item::RemoveStatusEffect(StatusType statusType) {
    for (auto& status : std::vector(statusEffects))
        if (status->StatusType() == statusType) status->RemoveFromItem(*this);
}

void Item::RemoveAllStatusEffects() {
    // No status is asked here, so the multipliers and the forced exhaustion are reset by hand.
    statusEffects.clear();
    energyMultipliers.clear();
    forcedExhaust = false;
}

// ---- planning

Item::EnergyNeed Item::EnergyNeededToUse(const std::vector<Energy*>& energies) const {
    constexpr EnergyNeed never{false, -1};
    if (!CanBeFilled() || Exhausted()) return never;
    auto holds = [&](StatusType type) { return HasStatus(statusEffects, type); };
    struct TempCost {
        EnergyType type;
        float totalPercent;
    };
    std::vector<TempCost> needs;
    needs.reserve(currentCost.size() + 1);
    for (auto* slot : currentCost)
        if (slot->percent < 1) needs.push_back({slot->type, slot->percent});
    // A frozen card is reckoned as having one more white slot to fill.
    if (holds(StatusType::Freeze)) needs.push_back({EnergyType::WhiteEnergy, 0});
    bool slow = holds(StatusType::Slow), haste = holds(StatusType::Haste);

    int count = 0;
    for (auto* energy : energies) {
        auto colour = energy->energyData->EnergyType;
        float amount = energy->fillPercent;
        // Slow makes 2 into 1 and 1 into 0.5. Haste doubles after that, so both together leave 1
        // as it is.
        if (slow) amount = amount > 1 ? 1 : 0.5f;
        if (haste) amount *= 2;
        while (amount > 0 && !needs.empty()) {
            auto rank = [&](const TempCost& need) {
                // White fits each need and goes by the order of EnergyType; among equals the first
                // in the list is served.
                if (colour == EnergyType::WhiteEnergy) return int(need.type);
                return need.type == colour ? 0 : need.type == EnergyType::WhiteEnergy ? 1 : 2;
            };
            auto need =
                std::min_element(needs.begin(), needs.end(), [&](auto& a, auto& b) { return rank(a) < rank(b); });
            bool fits =
                colour == EnergyType::WhiteEnergy || need->type == EnergyType::WhiteEnergy || need->type == colour;
            // A wrong colour gives half, but at least 0.5: an amount of 1 gives 0.5, and 2 gives
            // 1.
            need->totalPercent += fits ? amount : std::max(amount * 0.5f, 0.5f);
            if (need->totalPercent >= 1) needs.erase(need);
            amount -= 1;
            // Counts slots served, not tokens: a token of 2 that goes into two needs counts 2.
            count++;
        }
        if (needs.empty()) return {true, count};
    }
    return never;
}

// Shares the ownership of hero.record but points to hero.baseStats. It is no copy, so later
// changes there are seen by whoever holds it.
std::shared_ptr<const CharacterStats> StatsOf(const PlayerState& hero) { return {hero.record, &hero.baseStats}; }
