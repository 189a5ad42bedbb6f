/*
 * Readies an action between its data and the fight. Reading takes its look and sound from a
 * motion; GetClone gives a working copy whose statuses are its own, and ModifyStatsByEnergies
 * writes the bonuses of spent energies into the very object it is called on. Because that changes
 * statuses in place, it belongs on a clone: on the written action the bonuses would stay for the
 * next use.
 */
#include "items/item_action.h"

#include "app/animation_sound_event.h"
#include "engine/json.h"
#include "items/item_action_effects.h"
#include "perks/statuses/card_status.h"

REFLECTION(ItemAction, void, self, DamageStat, ShieldStat, HealStat, pierceDamage, aoe, element, debuffs, buffs,
           CustomEffects, challenge, motion)
REFLECTION_TYPE(ItemMotion, Definition, DeravActionTriggerTime, ReturnAnimation, WaitAnimationEnd, DelayAnimationEnd,
                ActionEffectTriggerTime, actionEffect, flies, animationSoundEvent, soundsOfHits, leavesHand)

using Statuses = std::vector<std::shared_ptr<StatusEffect>>;

static void TakeOwnCopies(Statuses& statuses) {
    for (auto& status : statuses) status = status->Init(*status);
}

// The assignment replaces the whole ActionMotion part, so what the data set there is lost once a
// motion is named. The sound by element must come after it, or it would be overwritten; an action
// on oneself keeps the motion's general sound.
void ItemAction::AfterRead() {
    if (!motion) return;
    static_cast<ActionMotion&>(*this) = *motion;
    auto hit = motion->soundsOfHits.find(std::string(NameOf(element)));
    if (!self && hit != motion->soundsOfHits.end()) animationSoundEvent = hit->second;
}

ItemAction ItemAction::GetClone() const {
    auto clone = *this;
    TakeOwnCopies(clone.debuffs);
    TakeOwnCopies(clone.buffs);
    // The copied vector shares its pointers with the original; uncleared, what effects keep there
    // would live until both actions let go of it.
    clone.ongoing.clear();
    return clone;
}

float ItemAction::ExtraDamage(const Character* character, const CharacterStats* characterStats) const {
    float extra = 0;
    if (!self)
        for (auto& effect : CustomEffects) extra += effect->ExtraDamage(character, characterStats);
    return extra;
}

Statuses ItemAction::MergeStatusEffects(const Statuses& statusEffects) {
    Statuses merged;
    for (auto& status : statusEffects) {
        auto same = std::find_if(merged.begin(), merged.end(),
                                 [&](auto& held) { return held->StatusType() == status->StatusType(); });
        if (same == merged.end()) merged.push_back(status->Init(*status));
        else if (auto* onCards = dynamic_cast<CardStatus*>(same->get())) // a perk lets one of them reach more
            onCards->itemsToApply += static_cast<const CardStatus&>(*status).itemsToApply;
        else {
            // IncreaseStatus may hand back another object, so the energy influence of the first
            // status is saved and put back, whatever the second one brought.
            EnergyInfluence influence = **same;
            *same = (*same)->IncreaseStatus(status->Clone(), nullptr);
            static_cast<EnergyInfluence&>(**same) = influence;
        }
    }
    return merged;
}

void ItemAction::SetupStat(float itemInfluenceMultiplier, StatDataFloat& statData, float redEffectiveness,
                           float greenEffectiveness, float blueEffectiveness, float whiteEffectiveness) {
    statData.RedEnergyStatEffectiveness = redEffectiveness;
    statData.GreenEnergyStatEffectiveness = greenEffectiveness;
    statData.BlueEnergyStatEffectiveness = blueEffectiveness;
    statData.WhiteEnergyStatEffectiveness = whiteEffectiveness;
    statData.RedEnergyStatIncrease = Round(itemInfluenceMultiplier * redEffectiveness);
    statData.GreenEnergyStatIncrease = Round(itemInfluenceMultiplier * greenEffectiveness);
    statData.BlueEnergyStatIncrease = Round(itemInfluenceMultiplier * blueEffectiveness);
    statData.WhiteEnergyStatIncrease = Round(itemInfluenceMultiplier * whiteEffectiveness);
}

void ItemAction::ModifyStatsByEnergies(float RedEffectiveness, float GreenEffectiveness, float BlueEffectiveness,
                                       float WhiteEffectiveness, float itemInfluenceMultiplier) {
    for (auto* stat : {&DamageStat, &HealStat, &ShieldStat})
        if (stat->Value() > 0)
            SetupStat(itemInfluenceMultiplier, *stat, RedEffectiveness, GreenEffectiveness, BlueEffectiveness,
                      WhiteEffectiveness);

    // Further copies of the first status of a kind stack with it once they are applied.
    for (auto* statuses : {&buffs, &debuffs}) {
        // Gathered aside, since inserting into the list while the loop walks it would invalidate
        // its iterators.
        Statuses further;
        std::vector<StatusType> seen;
        for (auto& status : *statuses) {
            status->ApplyEnergyEfficiencyMultiplier(itemInfluenceMultiplier, RedEffectiveness, GreenEffectiveness,
                                                    BlueEffectiveness, WhiteEffectiveness);
            if (std::find(seen.begin(), seen.end(), status->StatusType()) != seen.end()) continue;
            seen.push_back(status->StatusType());
            // Cloned after the energies were applied, so the copies carry them too. Two statuses
            // of a kind, the first with extraInfluence 2, end as four: the second is strengthened
            // but adds no copies.
            for (int i = 0; i < status->extraInfluence; i++) further.push_back(status->Clone());
        }
        statuses->insert(statuses->end(), further.begin(), further.end());
    }
}

void ReadCustom(const Json& json, std::shared_ptr<StatusEffect>& status, JsonForm form) {
    Shared<StatusEffect> definition;
    ReadValue(json, definition, form);
    status = definition ? definition->Clone() : nullptr;
}
// Writes the path alone: numbers changed in the holder's copy are not kept, and reading brings
// back those of the definition.
void WriteCustom(const std::shared_ptr<StatusEffect>& status, std::string& out, JsonForm) {
    if (status) WriteText(status->path, out);
    else out += "null";
}
