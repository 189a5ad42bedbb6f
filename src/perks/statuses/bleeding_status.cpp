/*
 * Adds repeated applications up into one count and deals that count as extra damage after a hit on
 * its bearer.
 */
#include "perks/statuses/bleeding_status.h"

#include "app/audio_system.h"
#include "battle/combatants/character.h"

REFLECTION_TYPE(BleedingStatus, StatusEffect, bleedingCount)

std::shared_ptr<StatusEffect> BleedingStatus::IncreaseStatus(const std::shared_ptr<StatusEffect>& currentState,
                                                             Character*) {
    // The argument is the arriving status, this the live one: 2 held and 3 arriving make 5.
    bleedingCount += static_cast<const BleedingStatus&>(*currentState).bleedingCount;
    // Set anew, not added up.
    Duration = 2;
    CurrentStacks++;
    return shared_from_this();
}

void BleedingStatus::OnPostDamageTaken(Character& character) {
    character.TakeDamageByStatusEffect(*this, bleedingCount, Element::normal, false, false);
    AudioSystem::TriggerEvent("OnBleedDamage");
}
