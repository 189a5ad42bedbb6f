/*
 * Keeps the energies that a combatant can play, from the deck's draw to their discard. Taking a
 * token makes this hand its holder, and through that link the token reports grabs, drops and use.
 * The link is cut before a token goes back to the deck. Setup has to come first, because it sets
 * the host and binds the turn events that the rest relies on.
 */
#include "battle/energy/hand.h"

#include "battle/combatants/enemy.h"
#include "battle/energy/deck.h"
#include "battle/energy/energy.h"
#include "battle/view/energy_hand_display.h"
#include "core/seed_manager.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/layout.h"
#include "items/inventory.h"
#include "items/item_energy.h"

REFLECTION_TYPE(Hand, Component, deck, handParent, CanvasGroup, handDisplay, autoBattleIcon)

void Hand::Setup(Character* newHost, const std::vector<Shared<EnergyScriptable>>& deckOfCards, bool interactuable) {
    host = newHost;
    deck->Setup(host, deckOfCards, interactuable);
    host->OnEndTurn.Add(this, &Hand::OnHostEndTurn);
    host->OnStartTurn.Add(this, &Hand::HostOnStartTurn);
    if (handDisplay) handDisplay->OnDisplay.Add(this, &Hand::OnHandDiplayed);
}

void Hand::SetVisible(bool visible) {
    if (CanvasGroup) CanvasGroup->alpha = visible ? 1.f : 0.f;
}

// The row would not notice a token that went and came back to the same place.
void Hand::Arrange() {
    if (handParent) LayoutGroup::Rebuild(*handParent);
}

bool Hand::ShowsAutoplay() const { return host->autoAttack && !dynamic_cast<Enemy*>(host); }

void Hand::Take(Energy* energy) {
    energy->holder = this;
    // Outside the host's turn the mark stays off. Tokens drawn then get it from HostOnStartTurn.
    energy->AutoplayView(host->isCurrentTurn && ShowsAutoplay());
    energies.push_back(energy);
}

void Hand::DrawAction(int drawCount) {
    for (auto* energy : deck->Draw(drawCount, handParent.Get())) Take(energy);
    Arrange();
}

void Hand::DrawExtra(EnergyType type, bool doubleEnergy) {
    auto* energy = deck->DrawEnergy(type, handParent.Get());
    if (doubleEnergy) energy->SetDouble();
    Take(energy);
    Arrange();
}

void Hand::DiscardHand() {
    // The list is emptied before the loop, so anything that a release sets off already sees an
    // empty hand.
    for (auto* energy : std::exchange(energies, {})) {
        if (energy->Grabbed) energy->ReleaseEnergyWhenBattleEnds(); // the finger holds on, the turn doesn't wait
        energy->holder = nullptr;
        deck->DiscardCard(energy);
        DiscardedHandsThisTurn++;
    }
}

void Hand::Discard(Energy* energy) {
    std::erase(energies, energy);
    energy->holder = nullptr;
    deck->DiscardCard(energy);
}
void Hand::DoubleEnergies() {
    for (auto* energy : energies) energy->SetDouble();
}

Energy* Hand::GetRandomEnergy() {
    std::vector<Energy*> here;
    // Tokens that are in use are no candidates. If all are in use, the answer is null and the
    // random stream isn't advanced.
    std::copy_if(energies.begin(), energies.end(), std::back_inserter(here),
                 [](auto* each) { return !each->IsBeenUse; });
    if (here.empty()) return nullptr;
    auto* energy = GetRandom(SeedManager::RunStream(), here);
    if (energy->Grabbed) energy->ReleaseEnergyWhenBattleEnds();
    energy->holder = nullptr;
    return energy;
}

void Hand::ExpandHand(bool expand) {
    if (!handDisplay) return;
    isHandExpanded = expand;
    handDisplay->ExpandHand(expand);
}

// ---- What its tokens report

void Hand::OnEnergyUsed(Energy* energy) {
    // From here on the token has no holder, though it stays in the list until Discard at the end.
    // Listeners to its use therefore still count it in cardsInHand.
    energy->holder = nullptr;
    OnUsedEnergy.Raise(energy);
    // Using a token also ends its drag, so the slots that began to pulse at the grab have to stop.
    if (deck->Interactuable) OnEnergyDropped(energy);
    Discard(energy);
}

void Hand::OnEnergyStateChange(Energy* energy) {
    for (auto* other : energies)
        if (other != energy) other->GoToCenter();
}

void Hand::OnEnergyGrabbed(Energy* energy) {
    if (!deck->Interactuable) return;
    OnGrabAnEnergy.Raise(energy);
    PulseSlots(true);
}

void Hand::OnEnergyDropped(Energy* energy) {
    if (!deck->Interactuable) return;
    OnReleaseAnEnergy.Raise(energy);
    PulseSlots(false);
}

void Hand::PulseSlots(bool on) {
    for (auto& [slot, item] : host->inventory->currentItems) {
        if (item->Exhausted()) continue;
        for (auto* each : item->currentCost) each->PulseState(on);
    }
}

// ---- Turns

void Hand::HostOnStartTurn() {
    DiscardedHandsThisTurn = 0;
    if (autoBattleIcon) autoBattleIcon->SetActive(ShowsAutoplay());
    for (auto* energy : energies) energy->AutoplayView(ShowsAutoplay());
    // They were drawn at the end of the last turn, out of sight.
    if (!deck->Interactuable) return;
    // The value grows with the place in the hand: 0.15, 0.23 and 0.31 for the first three tokens.
    for (size_t i = 0; i < energies.size(); i++) energies[i]->Deal(0.15f + 0.08f * float(i));
}

void Hand::OnHostEndTurn() {
    if (autoBattleIcon) autoBattleIcon->SetActive(false);
    ExpandHand(false);
}

void Hand::OnHandDiplayed() { ExpandHand(!isHandExpanded); }
