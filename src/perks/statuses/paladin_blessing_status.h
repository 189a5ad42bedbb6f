// The paladin's blessing: it never ends, and each prayer adds a level with an effect of its own.
#pragma once

#include "core/game_event_system.h"
#include "items/item_action.h"
#include "perks/statuses/status_effect.h"

class PaladinBlessingStatus : public StatusEffect {
public:
    REFLECTED_TYPE(PaladinBlessingStatus)

    ItemAction radiantFireAoeAction;
    float damageReducePercent = 0, extraDamagePercent = 0; // as fractions
    int flatHPRegen = 0;

    int CurrentBlessingLevel() const { return CurrentStacks; }
    // Of its effects at a level, as the explanation of that level asks for them.
    TextArguments Numbers(int level) const;

    ::StatusType StatusType() const override { return ::StatusType::PaladinBlessing; }
    std::string IconCount() const override { return NumberText(CurrentStacks); }
    std::shared_ptr<StatusEffect> IncreaseStatus(const std::shared_ptr<StatusEffect>& currentState,
                                                 Character* from) override;
    void AfterUpdatingCharacterView(Character& character) override;
    void OnStartTurn(Character& character) override;
    void OnEndTurn(Character& character) override;
    void OnPreTakeDamage(Character& character, Element element, float& damage) override;
    void OnDamageMultiplier(const Character& character, const ItemAction& action, float& damage) const override;

private:
    float Protection(int level) const; // as fractions
    float Might(int level) const;
    static Task<> DamageDelay(Character& character, ItemAction action, float delay);
};

// On the bus of the battle: a finger rests on its icon, or does so no more.
struct OnPaladinBlessingStatusEffectInfoTappedEvent : GameEvent {
    std::shared_ptr<const ::PaladinBlessingStatus> PaladinBlessingStatus;
    bool Show = false;
};
