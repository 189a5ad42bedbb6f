/*
 * Deals damage at the start of a turn and then changes the amount for the next, while the
 * counterpart strips poison from incoming actions. Stacking and each turn set Duration to the
 * poison left, so the status ends when that reaches 0.
 */
#include "perks/statuses/poison_status.h"

#include "app/audio_system.h"
#include "battle/combatants/character.h"
#include "core/quest_events.h"
#include "items/item_action.h"

REFLECTION_TYPE(PoisonStatus, StatusEffect, poison, PoisonToModifyEachTurn)
REFLECTION_TYPE(AntiPoisonStatus, StatusEffect)

TextArguments PoisonStatus::DescriptionArguments(const std::string& efficency) const {
    return {WithEfficency(poison, efficency)};
}

std::shared_ptr<StatusEffect> PoisonStatus::IncreaseStatus(const std::shared_ptr<StatusEffect>& currentState,
                                                           Character*) {
    auto& newcomer = static_cast<const PoisonStatus&>(*currentState);
    // Unlike in the base class, the live status stays and absorbs the newcomer: 3 and 2 make 5.
    poison += newcomer.poison;
    Duration = poison;
    PoisonToModifyEachTurn = std::max(PoisonToModifyEachTurn, newcomer.PoisonToModifyEachTurn); // a perk's growth stays
    CurrentStacks++;
    return shared_from_this();
}

void PoisonStatus::OnStartTurn(Character& character) {
    int damage = poison;
    character.TakeDamageByStatusEffect(*this, damage, Element::earth, false, false);
    OnPoisonDamageApplied.Raise(this, damage);
    AudioSystem::TriggerEvent("OnPoisonDamage");
    // Changed only after the damage: 3 with -1 hurts for 3, 2 and 1, and then Duration is 0.
    poison = std::max(0, poison + PoisonToModifyEachTurn);
    Duration = poison;
}

void AntiPoisonStatus::BeforeAction(Character&, Item*, ItemAction& action) {
    int takenOut = 0;
    // Other debuffs stay in the action. What is counted is the poison, not the statuses: 3 and 2
    // are reported as 5.
    std::erase_if(action.debuffs, [&](auto& status) {
        if (status->StatusType() != ::StatusType::Poison) return false;
        takenOut += static_cast<const PoisonStatus&>(*status).poison;
        return true;
    });
    if (takenOut > 0) QuestEvents::Instance()->OnPoisonStackNullified.Raise(takenOut);
}
