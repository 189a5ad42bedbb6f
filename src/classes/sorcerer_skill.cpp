/*
 * Runs the sorcerer's skill, where used items build up charge and a consumed energy spends it all.
 * The energy's colour picks the attack and the charge sets its strength. Execute starts the attack
 * as a task on the character and then empties the meter, so the task works with copies taken
 * beforehand. The charge is held twice, in currentCharge and in the meter, and every path that
 * changes one must change the other.
 */
#include "classes/sorcerer_skill.h"

#include "app/audio_system.h"
#include "battle/combatants/character.h"
#include "battle/energy/energy.h"
#include "battle/energy/energy_scriptable.h"
#include "battle/flow/battle_manager.h"
#include "battle/flow/pending_blow.h"
#include "battle/view/battle_character_view.h"
#include "classes/skill_activation_progress.h"
#include "classes/sorcerer_skill_input.h"
#include "core/game_events.h"
#include "core/player_state.h"
#include "items/item.h"
#include "items/item_action_effects.h"
#include "perks/powerups/bonus_action.h"
#include "perks/statuses/status_effect.h"

REFLECTION_TYPE(SorcererSkill, SkillDefinition, redEnergyDamageMultiplier, blueEnergyDamageMultiplier,
                greenEnergyDamageMultiplier, whiteEnergyDamageMultiplier, burnStatus, freezeStatus, poisonStatus,
                redAction, greenAction, blueAction, whiteAction, energyChargeMultiplier)

// ---- Attacks

static ItemAction Attack(const ItemAction& authored, float damage, Element element, const Shared<StatusEffect>& status,
                         int times) {
    // Works on a clone, so the authored action keeps its own damage and debuffs for the next cast.
    auto action = authored.GetClone();
    action.DamageStat.CurrentValue = damage;
    action.element = element;
    // Each dose is a status of its own. With times at 0 the status is never touched, which is why
    // the white attack may pass null.
    for (int i = 0; i < times; i++) action.debuffs.push_back(status->Init(*status));
    return action;
}

// Charge 4 still gives one dose, charge 5 gives two.
static int Doses(int charge) { return charge >= 5 ? 2 : 1; }

ItemAction SorcererSkill::CalculateRedAction(int charge) const {
    // The product is rounded, not the multiplier: 2.4 at charge 3 makes 7.2 and deals 7.
    return Attack(redAction, float(Round(redEnergyDamageMultiplier * float(charge))), Element::fire, burnStatus,
                  Doses(charge));
}
ItemAction SorcererSkill::CalculateBlueAction(int charge) const {
    return Attack(blueAction, float(Round(blueEnergyDamageMultiplier * float(charge))), Element::ice, freezeStatus,
                  Doses(charge));
}
// Takes no charge, because this is the damage of one wave. The charge sets the number of waves in
// PoisonAttackDelay.
ItemAction SorcererSkill::CalculateGreenAction() const {
    return Attack(greenAction, greenEnergyDamageMultiplier, Element::earth, poisonStatus, 1);
}
ItemAction SorcererSkill::CalculateWhiteAction(int charge) const {
    return Attack(whiteAction, float(Round(whiteEnergyDamageMultiplier * float(charge))), Element::normal, nullptr, 0);
}

std::shared_ptr<StatusEffect> SorcererSkill::CalculatePoisonStatus(int charge) const {
    auto poison = poisonStatus->Init(*poisonStatus);
    // Starts at 1 because the status made above is the first dose. Charge 3 adds two more; charge
    // 0 or 1 adds none.
    for (int i = 1; i < charge; i++) poison = poison->IncreaseStatus(poisonStatus->Clone(), nullptr);
    return poison;
}

// ---- The battle

void SorcererSkill::Bind(Character& character) {
    SkillDefinition::Bind(character);
    currentCharge = int(Meter().currentDamageProgress); // brought along
    Bus().AddEventListener(this, &SorcererSkill::OnSorcererEnergyConsumedEventHandler);
    Bus().AddEventListener(this, &SorcererSkill::OnItemUse);
    BattleManager::Instance()->OnBattleEnd.Add(this, &SorcererSkill::OnBattleEnd);
    // Makes the input if the fighter has none, and tells it whom it serves.
    SkillEnergyInput::Of<SorcererSkillUIInput>(character).Setup(character);
}

void SorcererSkill::Unbind() {
    // Only the bus listeners go here. The one for the end of the battle is removed in OnBattleEnd.
    Bus().RemoveEventListener(this, &SorcererSkill::OnSorcererEnergyConsumedEventHandler);
    Bus().RemoveEventListener(this, &SorcererSkill::OnItemUse);
}

IEnergyProjectable* SorcererSkill::EnergyInput() { return &SkillEnergyInput::Of<SorcererSkillUIInput>(*SkillHost); }

void SorcererSkill::OnItemUse(const OnPlayerUseItemEvent& event) {
    if (!IsHost(event.playerID)) return;
    // The gain depends on how many energies the item costs: three of them with a multiplier of 2
    // give 6.
    int gain = int(event.item->currentCost.size()) * energyChargeMultiplier;
    // With a target of 10, a charge of 8 and a gain of 6 stop at 10. The event below carries the
    // whole 6, since the meter clamps for itself.
    currentCharge = std::clamp(currentCharge + gain, 0, targetDamageToActivate);
    AddProgress(float(gain));
}

void SorcererSkill::OnSorcererEnergyConsumedEventHandler(const OnSorcererEnergyConsumedEvent& event) {
    if (!IsHost(event.playerID)) return;
    // Has to be stored before Execute, which takes no colour and reads it from this field.
    consumedEnergyType = event.ConsumedEnergy->energyData->EnergyType;
    Execute(*SkillHost);
}

void SorcererSkill::Execute(Character& character) {
    // Takes the charge and clears it in one step, so all that follows uses the local copy.
    int charge = std::exchange(currentCharge, 0);
    TellUsed("Level " + std::string(NameOf(consumedEnergyType)));
    // A copy, which blue and white narrow down before they strike. The lambdas see that change
    // because they capture it by reference.
    auto at = character.targets;
    auto begin = [&](const ItemAction& action, Task<> attack) {
        OnAttack.Raise(consumedEnergyType, charge, at);
        if (character.View) character.View->PlaySFX(action.animationSoundEvent);
        character.StartTask(std::move(attack));
    };
    auto strike = [&](const ItemAction& action) { begin(action, AttackDelay(character, action, at)); };
    // Without a current target the list is empty, and the attack starts with nobody to hit.
    auto onlyTheTarget = [&] { at = character.Target ? std::vector{character.Target} : std::vector<Character*>(); };
    switch (consumedEnergyType) {
    case EnergyType::RedEnergy: strike(CalculateRedAction(charge)); break;
    case EnergyType::GreenEnergy: {
        auto action = CalculateGreenAction();
        begin(action, PoisonAttackDelay(character, action, charge));
        break;
    }
    case EnergyType::BlueEnergy:
        onlyTheTarget();
        strike(CalculateBlueAction(charge));
        break;
    case EnergyType::WhiteEnergy:
        onlyTheTarget();
        strike(CalculateWhiteAction(charge));
        break;
    // No attack starts, but the charge is spent all the same.
    case EnergyType::None: break;
    }
    // Adds nothing and asks for no reset; what the event does carry is that the skill is not
    // exhausted.
    AddProgress(0);
    AudioSystem::TriggerEvent("OnSorcererSkill");
    SkillDefinition::Execute(character);
}

// The action and the targets come by value because this task outlives the call to Execute that
// started it.
Task<> SorcererSkill::AttackDelay(Character& character, ItemAction action, std::vector<Character*> at) {
    PendingBlow blow;
    co_await Seconds(0.3f);
    for (auto& effect : action.CustomEffects) effect->BeforeAction(character, nullptr, action);
    LandBonusAction(character, action, at);
    for (auto& effect : action.CustomEffects) effect->AfterAction(character, nullptr, action);
}

Task<> SorcererSkill::PoisonAttackDelay(Character& character, ItemAction action, int charges) {
    PendingBlow blow;
    auto at = character.targets;
    for (int wave = 0; wave < charges; wave++) {
        for (auto* target : at) {
            // Asked again in every wave, since an earlier one may have killed the target.
            if (!target->IsAlive()) continue;
            // The sound of the first wave was already played when the attack began.
            if (wave > 0 && character.View) character.View->PlaySFX(action.animationSoundEvent);
            LandBonusAction(character, action, {target});
        }
        // The waves share half a second: five charges leave 0.1 seconds after each. With no charge
        // the loop is never entered, so nothing is divided by zero.
        co_await Seconds(0.5f / float(charges));
    }
}

void SorcererSkill::OnBattleEnd() {
    // Removes itself, so this handler runs once for each Bind.
    BattleManager::Instance()->OnBattleEnd.RemoveAllOf(this);
    AddProgress(0, true);
}

void SorcererSkill::OnEndBattleBeforeSaveState(PlayerState& playerState) { playerState.skillProgress->Reset(); }
