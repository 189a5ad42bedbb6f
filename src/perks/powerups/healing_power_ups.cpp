// Power-ups that heal or shield their holder, make something of its shield, or end it.
#include "app/audio_system.h"
#include "battle/combatants/enemy.h"
#include "battle/combatants/player.h"
#include "battle/flow/battle_manager.h"
#include "battle/flow/enemy_battle_manager.h"
#include "battle/flow/pending_blow.h"
#include "engine/numbers.h"
#include "items/item.h"
#include "perks/powerups/battle_power_up.h"
#include "perks/powerups/bonus_action.h"

namespace {

class FlatHealOnKillBattlePowerUp : public BattlePowerUp {
public:
    int heal = 0;

    // Foes can join after the start, so watching the present targets isn't enough: the spawn event
    // of the opposing side adds each newcomer. For an enemy as holder that side is the player with
    // its allies, for anyone else the enemies.
    void OnBattleStart(Character& character) override {
        for (auto* target : character.targets) Watch(*target);
        auto& battle = *BattleManager::Instance();
        auto watch = [this](Character* newcomer, bool) { Watch(*newcomer); };
        if (dynamic_cast<Enemy*>(&character)) battle.Player->OnAllySpawn.Add(this, watch);
        else battle.enemyBattleManager->OnEnemySpawn.Add(this, watch);
    }

    REFLECT_TYPE(FlatHealOnKillBattlePowerUp, BattlePowerUp, heal)

private:
    void Watch(Character& target) { target.OnDie.Add(this, &FlatHealOnKillBattlePowerUp::OnTargetDied); }
    void OnTargetDied(Character*) {
        // The event hands over the one who died, so the heal has to go through powerUpHost to
        // reach the holder.
        powerUpHost->UpdateHealth(float(heal), 1);
        AudioSystem::TriggerEvent("OnHeal");
        Activate();
    }
};

class GainShieldOnEndTurnPowerUp : public BattlePowerUp {
public:
    int shield = 0;

    // The derived class below inherits this step and its amount, and adds only a first helping
    // before any turn has ended.
    void OnEndTurn(Character& character) override {
        character.UpdateShield(float(shield), 1);
        AudioSystem::TriggerEvent("OnShieldPerk");
        Activate();
    }

    REFLECT_TYPE(GainShieldOnEndTurnPowerUp, BattlePowerUp, shield)

protected:
    TextArguments DescriptionArguments() const override { return {shield}; }
};

// Already has it when the battle starts.
class ShieldOnEndTurnPowerUp : public GainShieldOnEndTurnPowerUp {
public:
    // Gives the shield without the sound and the icon's reaction that go with it at the end of a
    // turn.
    void OnBattleStart(Character& character) override { character.UpdateShield(float(shield), 1); }

    REFLECT_TYPE(ShieldOnEndTurnPowerUp, GainShieldOnEndTurnPowerUp)
};

class ShieldOnItemUsePowerUp : public BattlePowerUp {
public:
    int totalShieldPerEnergy = 0;

    void OnItemUse(Item& item, Character& character) override {
        // Follows the item's current cost: at 2 shield per energy, a cost of three energies gives
        // 6. A free item gives 0, but sound and icon still come.
        character.UpdateShield(float(totalShieldPerEnergy * int(item.currentCost.size())), 1);
        AudioSystem::TriggerEvent("OnShieldPerk");
        Activate();
    }

    REFLECT_TYPE(ShieldOnItemUsePowerUp, BattlePowerUp, totalShieldPerEnergy)
};

// The shield strikes at each end of a turn, and isn't spent by it.
class ShieldDamageOnEndBattlePowerUp : public BattlePowerUp {
public:
    float shieldPercentDamage = 0; // a fraction
    float delayDamage = 0;

    void OnEndTurn(Character& character) override {
        float shield = character.currentStats->CurrentShield;
        if (shield <= 0 || !character.Target) return;
        // The damage is worked out now and handed over as a number, so changes to the shield
        // during the delay don't alter it. A shield of 20 at 0.25 strikes for 5. The target is
        // fixed now as well, even if the holder turns to another one meanwhile.
        character.StartTask(Strike(*character.Target, Round(shield * shieldPercentDamage), delayDamage));
        Activate();
    }

    REFLECT_TYPE(ShieldDamageOnEndBattlePowerUp, BattlePowerUp, shieldPercentDamage, delayDamage)

private:
    static Task<> Strike(Character& target, int damage, float delay) {
        // Lives as long as the coroutine does, thus across the delay and until the damage is
        // applied. In a narrower scope it would end before the blow lands.
        PendingBlow blow;
        AudioSystem::TriggerEvent("OnDaggerPerkWhoosh");
        co_await Seconds(delay);
        AudioSystem::TriggerEvent("OnDaggerPerkDamage");
        ShowStrike(target, Element::normal);
        target.CalculateAndApplyDamage(float(damage), Element::normal, false, false, true);
    }
};

class ShieldHealOnEndBattlePowerUp : public BattlePowerUp {
public:
    float shieldPercentHeal = 0; // a fraction

    void OnEndTurn(Character& character) override {
        if (character.currentStats->CurrentShield <= 0) return;
        AudioSystem::TriggerEvent("OnHeal");
        // Only reads the shield and takes nothing from it: a shield of 12 at 0.5 heals 6 at each
        // end of turn for as long as it stands.
        character.UpdateHealth(float(Round(character.currentStats->CurrentShield * shieldPercentHeal)), 1);
        Activate();
    }

    REFLECT_TYPE(ShieldHealOnEndBattlePowerUp, BattlePowerUp, shieldPercentHeal)
};

class HealLeftOverEnergyPowerUp : public BattlePowerUp {
public:
    int heal = 0; // for each energy

    // Needs EnergyRemaining as the turn leaves it, before it is cleared or refilled: 3 energies at
    // a heal of 2 give 6.
    void OnEndTurn(Character& character) override {
        if (character.EnergyRemaining <= 0) return;
        character.UpdateHealth(float(character.EnergyRemaining * heal), 1);
        Activate();
    }

    REFLECT_TYPE(HealLeftOverEnergyPowerUp, BattlePowerUp, heal)
};

class HpPercentRegenPowerUp : public BattlePowerUp {
public:
    float percent = 0; // a fraction

    void OnStartTurn(Character& character) override {
        // Taken from the maximum, not from the current health: 0.05 of 80 heals 4 however hurt the
        // holder is. A small share can round to nothing, as 0.01 of 30 does, and the icon reacts
        // all the same.
        character.Heal(float(Round(percent * character.currentStats->MaxHP())));
        Activate();
    }

    REFLECT_TYPE(HpPercentRegenPowerUp, BattlePowerUp, percent)

protected:
    // The text wants whole percents, so 0.05 becomes 5; rounding keeps a float that falls just
    // short from showing one less.
    TextArguments DescriptionArguments() const override { return {Round(percent * 100)}; }
};

} // namespace
