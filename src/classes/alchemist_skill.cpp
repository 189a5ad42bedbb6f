/*
 * Collects the energies its host plays and settles them in threes. The third either completes its
 * card, and Execute launches one effect for each energy, or the brew fails; in both cases it is
 * emptied for the next three. Effects are chosen and announced at once but land half a second
 * later in ReachDelay, so they carry their own copies of type, receiver and card size. The brew
 * lives in the player's skillProgress, which PrepareMeter must have created.
 */
#include "classes/alchemist_skill.h"

#include "app/audio_system.h"
#include "battle/combatants/character.h"
#include "battle/energy/hand.h"
#include "battle/flow/pending_blow.h"
#include "battle/view/battle_character_view.h"
#include "core/game_events.h"
#include "core/player_state.h"
#include "items/item.h"
#include "items/item_scriptable.h"
#include "perks/powerups/battle_power_up.h"
#include "perks/powerups/bonus_action.h"

REFLECTION_TYPE(AlchemistSkill, SkillDefinition, energyCountMultiplier, redEnergyDamage, greenEnergyHeal,
                blueEnergyShield, redAction, greenAction, blueAction, whiteAction)

void AlchemistSkill::PrepareMeter(PlayerState& playerState) const {
    playerState.skillProgress = std::make_shared<AlchemistSkillActivationProgress>();
}
AlchemistSkillActivationProgress& AlchemistSkill::Brew() const {
    // The cast is unchecked and relies on PrepareMeter having made a meter of this type.
    return static_cast<AlchemistSkillActivationProgress&>(Meter());
}

void AlchemistSkill::Bind(Character& character) {
    SkillDefinition::Bind(character);
    bind = true;
    Bus().AddEventListener(this, &AlchemistSkill::OnEnergyUsedEventHandler);
}

void AlchemistSkill::Unbind() {
    // Effects still waiting in ReachDelay look at this and stay away once the skill is unbound.
    bind = false;
    Bus().RemoveEventListener(this, &AlchemistSkill::OnEnergyUsedEventHandler);
}

void AlchemistSkill::OnEndBattleBeforeSaveState(PlayerState& playerState) {
    Brew().LoadedEnergies.clear();
    playerState.skillProgress->Reset();
}

void AlchemistSkill::OnEnergyUsedEventHandler(const OnPlayerUseEnegyOnAnItem& event) {
    if (!IsHost(event.playerID)) return;
    auto& brew = Brew();
    // Stored before the progress is added, as the bar draws itself from this list when progress
    // changes.
    brew.LoadedEnergies.push_back(event.usedEnergy);
    brew.AddProgress(1);
    if (brew.LoadedEnergies.size() < 3) return;
    // Only the state of the third energy's card counts; the cards that took the first two are not
    // looked at.
    if (event.item->FullyCharged()) {
        itemEnergyCount = int(event.item->itemInfo->cost->size());
        Execute(*SkillHost);
    } else {
        AudioSystem::TriggerEvent("OnAlchemistSkillFail");
        OnBrewed.Raise(false);
    }
    // Emptied only now, because EvaluateEnergies and the listeners of OnBrewed still read the
    // list.
    brew.LoadedEnergies.clear();
    brew.Reset();
}

void AlchemistSkill::Execute(Character& character) {
    TellUsed();
    EvaluateEnergies(Brew().LoadedEnergies, character);
    SkillDefinition::Execute(character);
}

const ItemAction& AlchemistSkill::ActionOf(EnergyType type) const {
    switch (type) {
    case EnergyType::RedEnergy: return redAction;
    case EnergyType::GreenEnergy: return greenAction;
    case EnergyType::BlueEnergy: return blueAction;
    default: return whiteAction;
    }
}

void AlchemistSkill::EvaluateEnergies(const std::vector<EnergyType>& energyTypes, Character& character) {
    AudioSystem::TriggerEvent("OnAlchemistSkill");
    OnBrewed.Raise(true);
    std::vector<Load> loads;
    for (auto type : energyTypes) {
        // Red goes to the host's target, the rest to the host itself.
        auto* receiver = type == EnergyType::RedEnergy ? character.Target : &character;
        if (!receiver || !receiver->IsAlive()) continue; // the last foe may just have fallen
        // Two reds make two effects but one sound.
        bool first = std::none_of(loads.begin(), loads.end(), [&](auto& load) { return load.type == type; });
        if (first && character.View) character.View->PlaySFX(ActionOf(type).animationSoundEvent);
        loads.push_back({type, receiver});
        OnLaunched.Raise(type, receiver);
    }
    // The number of slots is handed over by value: a later brew may change itemEnergyCount while
    // these effects are on their way.
    character.StartTask(ReachDelay(std::move(loads), itemEnergyCount));
}

Task<> AlchemistSkill::ReachDelay(std::vector<Load> loads, int slots) {
    // Lives as long as the task, thus through the wait and all the effects.
    PendingBlow blow;
    co_await Seconds(0.5f);
    for (auto& load : loads)
        if (bind && SkillHost->IsAlive()) Reach(load, slots);
}

int AlchemistSkill::Strength(int base, int slots) const {
    // With a multiplier of 1.5, a card of 3 slots and a base of 4 this gives 18.
    return Round(energyCountMultiplier * float(slots) * float(base));
}

void AlchemistSkill::Reach(const Load& load, int slots) {
    auto& host = *SkillHost;
    // A copy, so that the values set below do not stay in the skill's own action.
    auto action = ActionOf(load.type).GetClone();
    auto onItself = [&](auto apply) {
        action.self = true;
        action.user = &host;
        // Goes through a copy of the list, so a power-up that adds or removes others cannot upset
        // the loops, and the same ones are called before and after.
        auto powerUps = host.battlePowerups;
        for (auto& powerUp : powerUps) powerUp->OnBeforeActionUse(action, host);
        apply();
        for (auto& powerUp : powerUps) powerUp->AfterAction(action, host);
    };
    switch (load.type) {
    case EnergyType::RedEnergy:
        action.element = Element::fire;
        action.DamageStat.CurrentValue = float(Strength(redEnergyDamage, slots));
        LandBonusAction(host, action, {load.receiver});
        break;
    case EnergyType::GreenEnergy:
        action.HealStat.CurrentValue = float(Strength(greenEnergyHeal, slots));
        onItself([&] { host.Heal(action); });
        break;
    case EnergyType::BlueEnergy:
        action.ShieldStat.CurrentValue = float(Strength(blueEnergyShield, slots));
        onItself([&] { host.UpdateShield(action.ShieldAmount(), 1); });
        break;
    default:
        // One try for each slot, but a single draw: a card of 3 slots removes up to three debuffs
        // and still calls DrawAction once.
        for (int i = 0; i < slots; i++) host.RemoveRandomDebuff();
        host.hand->DrawAction(1);
    }
}
