/*
 * Keeps the draw and discard piles of one combatant and turns their entries into Energy tokens.
 * Setup has to come first, as it fills the draw pile and sets the host. Draw takes from the front,
 * and DiscardCard feeds the other pile, which is shuffled back in when the first runs out.
 */
#include "battle/energy/deck.h"

#include "battle/combatants/character.h"
#include "battle/energy/energy.h"
#include "battle/energy/energy_manager.h"
#include "battle/energy/hand.h"
#include "core/game_manager.h"
#include "core/player_state.h"
#include "core/seed_manager.h"

REFLECTION_TYPE(Deck, Component, sideDeck)

Deck::Deck()
    : tokens(
          0, [this] { return &Object::Create(Energy::pool, &GetObject())->Add<Energy>(); }, nullptr,
          [](Energy* token) { token->ResetPooleableObject(); }, true) {}

void Deck::Setup(Character* newHost, const Energies& deck, bool interactuable) {
    cards = deck;
    Interactuable = interactuable;
    host = newHost;
    discardedEnergies.clear();
    auto shuffled = cards;
    Shuffle(shuffled);
    currentEnergyDeck.assign(shuffled.begin(), shuffled.end());
}

void Deck::Shuffle(Energies& deck) {
    // The signed index lets an empty deck skip the loop. Each step takes one number from the run's
    // stream, so five cards use four.
    for (int i = int(deck.size()) - 1; i >= 1; i--)
        std::swap(deck[size_t(i)], deck[size_t(SeedManager::RunStream().Next(i + 1))]);
}

std::vector<Energy*> Deck::Draw(int drawNumber, Object* hand) {
    std::vector<Energy*> drawn;
    auto take = [&](int count) {
        for (int i = 0; i < count; i++) {
            auto info = currentEnergyDeck.front();
            currentEnergyDeck.pop_front();
            drawn.push_back(CreateEnergy(info, hand, false, 0.5f + 0.12f * float(i)));
        }
    };
    // Without this, drawing nothing from an empty pile would still reshuffle and use up random
    // numbers.
    if (drawNumber <= 0) return drawn;
    int left = int(currentEnergyDeck.size());
    take(std::min(drawNumber, left));
    // To draw 5 with 3 left and 4 discarded, it takes 3, shuffles the 4 back and takes 2 of them.
    // Drawing exactly what is left also reshuffles, and then takes none. If both piles run short,
    // fewer come back than were asked for.
    if (drawNumber < left || discardedEnergies.empty()) return drawn;

    Energies back(discardedEnergies.begin(), discardedEnergies.end());
    discardedEnergies.clear();
    Shuffle(back);
    currentEnergyDeck.assign(back.begin(), back.end());
    take(std::min(drawNumber - left, int(currentEnergyDeck.size())));
    return drawn;
}

Energy* Deck::DrawEnergy(EnergyType energy, Object* hand) {
    std::string className = host->playerState ? host->playerState->playerClass : "";
    return CreateEnergy(EnergyManager::Instance().GetEnergy(energy, className), hand, true, 0);
}

Energy* Deck::CreateEnergy(Shared<EnergyScriptable> info, Object* parent, bool extra, float delayAnimation) {
    Energy* energy = nullptr;
    if (parent) {
        auto* object = Game().poolManager->CreateObject(Energy::pool);
        object->SetParent(parent, false);
        energy = object->Get<Energy>();
        // A pooled token may still be shrunk from Energy::MoveEnergyToTarget.
        energy->GetTransform().SetLocalScale(1);
    } else {
        energy = tokens.GetObjectFromPool();
    }
    energy->Setup(std::move(info), host, Interactuable, extra, sideDeck, delayAnimation);
    return energy;
}

void Deck::DiscardCard(Energy* energy) {
    if (!energy->ExtraEnergy) discardedEnergies.push_back(energy->energyData);
    // This test has to agree with the parent given to CreateEnergy, so that a token returns to the
    // pool it came from.
    if (!host->hand->handParent) tokens.DisablePoolObject(energy);
    else Game().poolManager->ReturnObject(Energy::pool, &energy->GetObject());
}
