/*
 * Each card the host uses feeds its cost into the meter, and a full meter calls Execute through
 * OnSkillFulfilled. Execute counts the use and steals from the target's hand. Once currentUses
 * reaches usesPerTurn, cards are ignored until the host's turn ends and ResetUses starts the count
 * again.
 */
#include "classes/thief_skill.h"

#include "app/audio_system.h"
#include "battle/combatants/character.h"
#include "battle/flow/battle_manager.h"
#include "classes/skill_activation_progress.h"
#include "core/game_events.h"
#include "core/player_state.h"
#include "items/item.h"

REFLECTION_TYPE(ThiefSkill, SkillDefinition, usesPerTurn)

void ThiefSkill::Bind(Character& character) {
    SkillDefinition::Bind(character);
    Bus().AddEventListener(this, &ThiefSkill::OnItemUse);
    Bus().AddEventListener(this, &ThiefSkill::ResetUses);
    Bus().AddEventListener(this, &ThiefSkill::OnBattleEnded);
    Bus().AddEventListener(this, &ThiefSkill::OnPlayerResurrectedEventHandler);
    Meter().OnProgressCompleted.Add(this, &ThiefSkill::OnSkillFulfilled);
    BattleManager::Instance()->OnBattleEnd.Add(this, &ThiefSkill::OnBattleEnd);
}

void ThiefSkill::Unbind() {
    Bus().RemoveEventListener(this, &ThiefSkill::OnItemUse);
    Bus().RemoveEventListener(this, &ThiefSkill::ResetUses);
    Bus().RemoveEventListener(this, &ThiefSkill::OnBattleEnded);
    Bus().RemoveEventListener(this, &ThiefSkill::OnPlayerResurrectedEventHandler);
    Meter().OnProgressCompleted.RemoveAllOf(this);
    BattleManager::Instance()->OnBattleEnd.RemoveAllOf(this);
}

void ThiefSkill::OnEndBattleBeforeSaveState(PlayerState&) { Meter().Reset(); }

void ThiefSkill::OnBattleEnded(const EndBattleEvent&) { SkillHost->ForceStopStealingEnergy(); }
void ThiefSkill::OnPlayerResurrectedEventHandler(const OnPlayerResurrectedEvent&) {
    SkillHost->ForceStopStealingEnergy();
}

void ThiefSkill::OnBattleEnd() {
    // Takes itself off the event, so it runs once for each Bind; the true below empties the meter,
    // as a repeated card does.
    BattleManager::Instance()->OnBattleEnd.RemoveAllOf(this);
    AddProgress(0, true);
}

const Item* ThiefSkill::LastCard() const { return lastItemUsedInstance.Get(); }

void ThiefSkill::Outline(bool on) const {
    if (lastItemUsedInstance) lastItemUsedInstance->SetOutlineActive(on);
}

void ThiefSkill::OnItemUse(const OnPlayerUseItemEvent& event) {
    if (currentUses >= usesPerTurn || !IsHost(event.playerID)) return;
    // Compared before the last card is replaced below; the old outline too has to go while the old
    // card is still known.
    bool sameItem = lastItemUsedInstance && lastItemUsedInstance.Get() == event.item;
    Outline(false);
    lastItemUsedInstance = event.item;
    Outline(true);
    // A card with three slots adds 3, unless it is the same card as last time.
    AddProgress(float(event.item->currentCost.size()), sameItem);
}

void ThiefSkill::Execute(Character& character) {
    // Counted before AddProgress compares it: with usesPerTurn at 1, the first use already gives 1
    // >= 1 and marks the skill as exhausted. A use without a target counts too, though nothing is
    // stolen.
    currentUses++;
    TellUsed("Use " + std::to_string(currentUses));
    Outline(false);
    if (character.Target) character.StealEnergy(character.Target->hand.Get());
    AudioSystem::TriggerEvent("OnThiefSkill");
    SkillDefinition::Execute(character);
    AddProgress(0, false, currentUses >= usesPerTurn);
    OnSkillUse.Raise();
}

void ThiefSkill::ResetUses(const OnPlayerEndTurnEvent& event) {
    if (!IsHost(event.playerID)) return;
    currentUses = 0;
    AddProgress(0, false, currentUses >= usesPerTurn);
}
