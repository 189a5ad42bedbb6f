/*
 * Holds ice on cards through itemsHp, the energies that each frozen card still needs. Using an
 * energy lowers the count; at zero the entry goes, but the card stays marked until its charge
 * event arrives. Only then is the mark removed, and the status ends with its last marked card.
 */
#include "perks/statuses/freeze_status.h"

#include "app/audio_system.h"
#include "battle/combatants/character.h"

REFLECTION_TYPE(FreezeStatus, EnergyRateStatus, BaseFreezeHP, statusParticleBaseOnHP)

int FreezeStatus::HP(const Item& card) const {
    auto found = itemsHp.find(&card);
    return found == itemsHp.end() ? 0 : found->second;
}

TemplateRef FreezeStatus::GetItemStatusEffectItemParticle(const Item& card) const {
    // The look is picked by the energies left minus one, and a higher count takes the last: with
    // two looks, 3 left becomes 2 and gives index 1. Without an entry HP is 0 and there is no
    // particle.
    int hp = std::min(HP(card), int(statusParticleBaseOnHP.size()));
    return hp > 0 ? statusParticleBaseOnHP[size_t(hp - 1)] : TemplateRef();
}

std::shared_ptr<StatusEffect> FreezeStatus::IncreaseStatus(const std::shared_ptr<StatusEffect>& currentState,
                                                           Character* from) {
    auto hpSoFar = itemsHp;
    auto newcomer = EnergyRateStatus::IncreaseStatus(currentState, from);
    // The newcomer takes over, so it needs the counts of the cards frozen earlier.
    static_cast<FreezeStatus&>(*newcomer).itemsHp = std::move(hpSoFar);
    return newcomer;
}

void FreezeStatus::ApplyInventory(Inventory& cards, Character&) {
    inventory = &cards;
    auto free = FreeCards(cards, {StatusType()});
    // Counted before the list is moved away: 3 to freeze and 1 free card leave 2 cracked ones to
    // restore.
    int spare = itemsToApply - int(free.size());
    ApplyToSome(std::move(free), itemsToApply);

    // Where no card is left to freeze, cracked ice grows back.
    for (auto* card : MarkedCards()) {
        if (spare <= 0) return;
        auto hp = itemsHp.find(card);
        // A marked card without an entry has had its last energy and only waits for the charge
        // event, so its ice must not grow back.
        if (hp == itemsHp.end() || hp->second >= BaseFreezeHP) continue;
        hp->second = BaseFreezeHP;
        card->UpdateView();
        spare--;
    }
}

void FreezeStatus::ApplyToItem(Item& card) {
    itemsHp[&card] = BaseFreezeHP;
    EnergyRateStatus::ApplyToItem(card);
}

void FreezeStatus::OnUseEnergy(Character&, Item& card, Energy&) {
    auto hp = itemsHp.find(&card);
    if (hp == itemsHp.end() || --hp->second > 0) return;
    // This energy still fills nothing: the ice goes with the notice that it has landed.
    itemsHp.erase(hp);
    card.OnEnergyCharge.Add(this, &FreezeStatus::OnEnergyCharged);
}

void FreezeStatus::OnEnergyCharged(Item* card, EnergyType, float) {
    // The update at the end can let go of this status while the method still runs, so it holds on
    // to itself.
    auto self = shared_from_this();
    card->OnEnergyCharge.Remove(this, &FreezeStatus::OnEnergyCharged);
    RemoveFromItem(*card);
    AudioSystem::TriggerEvent("OnFreezeBroke");
    card->OnItemFreezeBroke.Raise(card);
    if (!MarkedCards().empty()) return;
    Duration = 0;
    if (card->Host) card->Host->UpdateStatus();
}

void FreezeStatus::OnProyectEnergy(Character&, Item& card, Energy* energy) {
    auto mark = GetItemStatusEffectItemParticle(card);
    if (!mark || !card.statusEffectsParent) return;
    auto name = mark.path.substr(mark.path.rfind('/') + 1);
    for (auto* shown : card.statusEffectsParent->Children()) {
        if (shown->name.find(name) == std::string::npos) continue;
        if (auto* whole = shown->Find("Block")) whole->SetActive(!energy);
        if (auto* cracked = shown->Find("Block_broken")) cracked->SetActive(energy);
    }
}
