// Guards take the hits that are meant for the one they guard.
#include "battle/combatants/character.h"
#include "battle/combatants/enemy.h"
#include "battle/combatants/player.h"
#include "battle/flow/battle_manager.h"
#include "battle/flow/enemy_battle_manager.h"
#include "battle/view/battle_character_view.h"
#include "items/item_action.h"
#include "perks/statuses/status_effect.h"
#include "perks/statuses/status_views.h"

namespace {

using Kind = StatusType;

// Takes the damage off its bearer and deals it to the guards in two steps: the hook before the hit
// notes the element and the share and sets the damage to 0, and the one after it hands the share
// out. Guards join through Apply or IncreaseStatus and leave through EndGuard, which
// GuardingStatus calls from the other side.
class GuardedStatus : public StatusEffect {
public:
    Kind StatusType() const override { return Kind::Guarded; }

    void Apply(Character& ownCharacter, Character& from) override {
        AddNewGuardingCharacter(from);
        StatusEffect::Apply(ownCharacter, from);
    }
    std::shared_ptr<StatusEffect> IncreaseStatus(const std::shared_ptr<StatusEffect>& currentState,
                                                 Character* from) override {
        // The newcomer replaces this one, so it gets the guards so far and then the new one. A
        // guard that is listed already isn't added twice and still takes one share.
        auto& newcomer = static_cast<GuardedStatus&>(*currentState);
        newcomer.beingGuardedBy = beingGuardedBy;
        if (from) newcomer.AddNewGuardingCharacter(*from);
        return StatusEffect::IncreaseStatus(currentState, from);
    }

    // A hit that is only thought through calls the first of these hooks and not the second.
    void OnPreTakeDamage(Character&, Element hitBy, float& damage) override {
        element = hitBy;
        // Without guards there is nothing to divide by, and the share is 0. The share itself is
        // rounded: 10 damage on 3 guards makes 3 each, 9 in all.
        share = beingGuardedBy.empty() ? 0 : Round(damage / float(beingGuardedBy.size()));
        damage = 0;
    }
    void OnPostDamageTaken(Character&) override {
        // A copy, because a guard that dies of its share is taken out of beingGuardedBy by
        // EndGuard, which would upset the loop. The guard who joined last is hit first.
        auto guards = beingGuardedBy;
        for (auto guard = guards.rbegin(); guard != guards.rend(); ++guard)
            (*guard)->CalculateAndApplyDamage(float(share), element, false, false, true);
    }

    void EndGuard(Character& guarded, Character& guard) {
        // The remaining guards keep the protection up; when the last one is gone, Duration 0 lets
        // the update end the status.
        std::erase(beingGuardedBy, &guard);
        if (!beingGuardedBy.empty()) return;
        Duration = 0;
        guarded.UpdateStatus();
    }

    REFLECT_TYPE(GuardedStatus, StatusEffect)

private:
    void AddNewGuardingCharacter(Character& guard) {
        if (std::find(beingGuardedBy.begin(), beingGuardedBy.end(), &guard) == beingGuardedBy.end())
            beingGuardedBy.push_back(&guard);
    }

    std::vector<Character*> beingGuardedBy;
    Element element = Element::normal; // of the hit at hand
    int share = 0;                     // of it, for each guard
};

// Sits on the guard and ties it to one guarded character, who gets guardingStatusEffect with the
// guard as its source. The guard's death and the end of this status both lead to StopGuarding,
// which undoes the tie.
class GuardingStatus : public StatusEffect {
public:
    std::shared_ptr<StatusEffect> guardingStatusEffect; // for the one who is guarded

    Kind StatusType() const override { return Kind::Guarding; }
    std::string IconCount() const override { return NumberText(Duration); }

    void Apply(Character& ownCharacter, Character& from) override {
        originalDuration = Duration;
        auto* battle = BattleManager::Instance();
        if (dynamic_cast<Enemy*>(&ownCharacter)) {
            // An enemy guards the first enemy alive, which can be itself; anyone else guards the
            // player.
            auto enemies = battle->enemyBattleManager->EnemiesAlive();
            guardingCharacter = enemies.empty() ? nullptr : enemies.front();
        } else guardingCharacter = battle->Player.Get();
        // Has to come before ShowLink, which reads the guard that is set here.
        Watch(ownCharacter);
        ShowLink();
        if (guardingCharacter) guardingCharacter->ApplyStatusEffect({guardingStatusEffect}, &ownCharacter);
        else Duration = 0;
        StatusEffect::Apply(ownCharacter, from);
    }
    std::shared_ptr<StatusEffect> IncreaseStatus(const std::shared_ptr<StatusEffect>& currentState,
                                                 Character* from) override {
        auto& newcomer = static_cast<GuardingStatus&>(*currentState);
        newcomer.guardingCharacter = guardingCharacter;
        // Guarding again starts the time afresh instead of adding to it: 3 turns with 1 left go
        // back to 3.
        newcomer.Duration = newcomer.originalDuration = originalDuration;
        // The link changes hands, so that this one can't destroy what the newcomer shows.
        newcomer.link = std::exchange(link, nullptr);
        if (guard) newcomer.Watch(*guard);
        return StatusEffect::IncreaseStatus(currentState, from);
    }
    void OnEndTurn(Character&) override {
        // Stops at 0, and a negative Duration, which never ends, stays as it is.
        if (Duration > 0) Duration--;
    }
    void OnEffectEnded() override {
        StatusEffect::OnEffectEnded();
        StopGuarding(guard);
    }

    REFLECT_TYPE(GuardingStatus, StatusEffect, guardingStatusEffect)

protected:
    TextArguments DescriptionArguments(const std::string&) const override { return {Duration}; }

private:
    void Watch(Character& newGuard) {
        guard = &newGuard;
        guard->OnDie.Add(this, &GuardingStatus::StopGuarding);
    }
    void ShowLink() {
        if (!guardingCharacter || guardingCharacter == guard || !guard->View || !guardingCharacter->View) return;
        link = Object::Instantiate("Effects/GuardLink", guard->View->GetObject().Parent());
        link->Need<GuardLink>().Setup(*guard->View, *guardingCharacter->View);
    }
    void StopGuarding(Character*) {
        if (link) link->Destroy();
        // Once: who guards itself is updated by this, and finds this status ended again.
        auto* guarded = std::exchange(guardingCharacter, nullptr);
        if (!guarded || !guard) return;
        for (auto& status : Character::StatusEffects(guarded->currentStats->statusEffects))
            if (auto* protection = dynamic_cast<GuardedStatus*>(status.get())) protection->EndGuard(*guarded, *guard);
    }

    Character* guard = nullptr;
    Character* guardingCharacter = nullptr;
    int originalDuration = 0;
    Ref<Object> link; // what is seen of it
};

} // namespace
