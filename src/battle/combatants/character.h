// A fighter in a battle: the hero, an enemy or an ally. It owns its battle state, plays its items
// one after another and takes damage, healing, shield and status effects; perks, statuses, class
// skills and items act on all of that through their hooks, in a fixed order.
//
// What it shows goes through View and UIView. Both are optional: the rules never need them.
#pragma once

#include <deque>

#include "core/character_stats.h"
#include "engine/component.h"

class BattleCharacterView;
class BattleModifier;
class BattlePowerUp;
class BattleSkillUI;
class CharacterUIView;
class ClassScriptable;
class Energy;
class Hand;
class IAITurnBaseBrain;
class IPowerUpBattleIcon;
class Inventory;
class Item;
class ItemAction;
class ItemData;
class ItemPassive;
class ItemPowerUp;
class PlayerState;
class PowerUp;
class SkillDefinition;
enum class DeravAnimations;
enum class StatusType;

class Character : public Component {
public:
    REFLECTED_TYPE(Character)
    using StatusEffects = std::vector<std::shared_ptr<StatusEffect>>;

    Character();
    ~Character() override;

    bool IsPlayer = false; // the hero

    Event<Item*> OnItemEnqueued;
    Event<> OnFinishUseAnimation; // between two items, and when no more are queued
    Event<> OnUseEnergy;          // one reached an item of this combatant
    Event<Character*> OnChangeTarget;
    Event<> OnEndTurn, OnStartTurn;
    Event<> OnAttack;           // an item has damaged this combatant
    Event<float> OnTakeDamage;  // the change of health, below 0
    Event<float> OnBreakShield; // what went beyond the shield, 0 or below
    Event<float> OnShield;
    Event<Item*> OnItemUsedEvent;
    Event<Character*> OnDie;
    Event<Character*, Item*> OnKilledByItem;
    Event<StatusEffect*> OnTakeDamageForStatusEffect;

    // Nothing in the game listens to these yet.
    Event<> OnSetup;
    Event<> OnShieldDamage;
    Event<const StatusEffects&> OnApplyDebuff, OnApplyBuff;
    Event<> OnHeal; // by an item
    Event<Character*> OnFightEnded;

    // The stat block: the hero's is a part of its run state, an enemy's of its definition.
    std::shared_ptr<CharacterStats> currentStats;
    bool IsDead = false;
    bool autoAttack = false; // plays its turns by itself
    float TotalHealedDuringBattle = 0;
    bool HasTakenDamageDuringBattle = false; // only told for those with a run state

    // Combatants stand until their battle is gone; the dead leave both lists.
    Character* Target = nullptr; // none when there was no opponent left to aim at
    std::vector<Character*> targets;
    std::vector<Character*> Allies;

    Ref<BattleCharacterView> View;
    Ref<CharacterUIView> UIView;
    Ref<Inventory> inventory;
    Ref<Hand> hand;

    std::shared_ptr<ItemAction> currentAction;                  // of the item in use
    std::vector<std::shared_ptr<BattlePowerUp>> battlePowerups; // this battle's copies, in the order of their calls
    std::vector<std::shared_ptr<ItemPowerUp>> itemsPowerUps;

    bool isCurrentTurn = false;
    int EnergyRemaining = 0; // left in the hand at the last end of a turn
    std::string className;   // name of the PlayerClass; empty without one

    std::shared_ptr<PlayerState> playerState; // of a hero, an opponent made of one, an ally with a class
    Ref<BattleSkillUI> battleSkillUI;
    std::shared_ptr<SkillDefinition> Skill;
    std::unique_ptr<IAITurnBaseBrain> autoBattleBrain;
    Ref<ItemPassive> ItemFrom; // what summoned this combatant

    virtual std::string CharacterName() const { return "Devor"; }
    bool IsAttacking() const { return bool(currentItemUsed); }
    const Item* ItemInUse() const { return currentItemUsed.Get(); }
    virtual bool CanEndTurn() const;
    void SetAutoAttack(bool active) { autoAttack = active; }
    bool IsAlive() const { return currentStats && currentStats->CurrentHP > 0; }
    std::string EventID() const;                        // the playerID of events on the bus
    std::vector<Shared<BattleModifier>> Curses() const; // of the run, that act on this one's side

    // ---- The fight and its turns
    virtual void Setup(Transform* position, const std::vector<Character*>& opponents, Transform* turnPlace,
                       const std::string& className);
    virtual void SetupBattleBrain();
    virtual void BattleStart();
    virtual void AfterBattleStart();

    void SetTarget(Character* newTarget);
    void GetTargetByLogic(); // by chance, the weak and the dangerous first
    void AddAlly(Character* ally);
    // None when the side is full.
    virtual Character* SpawnAlly(const std::string& deravID, const std::string& deravName,
                                 Shared<ClassScriptable> allyClass, std::shared_ptr<CharacterStats> stats,
                                 std::shared_ptr<ItemData> items, bool goesNext);
    virtual void OnTargetSpawned(Character* newEnemy, bool goesNext);
    virtual void OnAnyTargetDie(Character* target);

    virtual void StartTurn();
    virtual void EndTurn();
    virtual void EndTurnCallback(); // as soon as everything queued has been played
    virtual void EndFight(bool win);
    void SuspendFight(); // all routines stop, but nobody has won: the power-ups stay as they are
    void BreakOffTurn(); // that, and a new hand: the fight may go on
    void Draw(EnergyType energy, bool doubleEnergy);

    // ---- Items
    void BindCurrentInventoryItems();
    void UnbindCurrentInventoryItems();
    virtual void OnEnergyUsed(Item* item, EnergyType energy, float efficiency);
    virtual void UseItemCallback(Item* item);
    void OnItemUsed(Item* item);
    virtual void UseItem();
    void LockItemUses(const void* holder); // holds back the next item and the end of the turn
    void UnlockItemUses(const void* holder);
    void UpdateItemStats(); // shows them; what cards do was worked out when they were dealt, and stays so in a battle
    ItemAction Prepared(const ItemAction& written);                    // as this one performs it now
    void UseItemAction(Item* itemUsed, const ItemAction& written);     // the user's side of one action
    virtual void ApplyAction(Item* itemUsed, ItemAction& cloneAction); // the receiver's side

    // ---- Health and shield. Whoever attacks, heals or shields is the action's user.
    // By this one, before the receiver has its say.
    float DamageOf(const ItemAction& prepared);
    float HealOf(const ItemAction& prepared);
    float ShieldOf(const ItemAction& prepared);
    static constexpr float weakness = 1.5f, resistance = 0.75f;
    float DamageFactor(Element element) const;                                       // of what hits this one
    static bool Pierces(bool pierceDamage, const Character* attacker, float shield); // and counts double
    virtual void TakeDamage(const ItemAction& action, bool applyStatusEffects, bool applyAnimEffects,
                            bool cameFromItem);
    virtual void TakeDamage(float damage, Element element, bool pierceDamage, bool applyAnimEffects,
                            const Character* attacker = nullptr);
    void CalculateAndApplyDamage(float damage, Element element, bool pierceDamage, bool ignoreShield,
                                 bool applyAnimEffects, const Character* attacker = nullptr);
    void TakeDamageByStatusEffect(StatusEffect& effect, int damage, Element element, bool pierceDamage,
                                  bool ignoreShield);
    bool WouldDieIfDamageTaken(const ItemAction& action);
    virtual void Heal(const ItemAction& action);
    virtual void Heal(float healAmount);
    virtual void Shield(const ItemAction& action);
    virtual void UpdateHealth(float healthModifier, float effectiveness);
    virtual void UpdateShield(float shieldModifier, float effectiveness);
    void RemoveShield();
    virtual void Kill();

    // ---- Status effects
    virtual void ApplyStatusEffect(const StatusEffects& status, Character* from); // copies of them
    // Ends what is over, here and on the cards, and notices death. What is seen follows by itself.
    virtual void UpdateStatus(Item* itemUsed = nullptr);
    void RemoveAllStatusEffects(); // those that can be dispelled
    virtual void RemoveRandomDebuff();
    virtual void RemoveRandomBuff();

    void StealEnergy(Hand* victim);
    void ForceStopStealingEnergy();
    bool IsStealingEnergy() const { return stealingEnergy != nullptr; }

protected:
    virtual std::string ViewPrefab() const { return {}; } // path of the view's template
    virtual Task<> AttackRoutine();                       // the actions of the item in use
    virtual Task<> BeforeAction(ItemAction& action);
    Task<> AutomaticRunActions();

    // How likely it is that an opponent is chosen among several.
    virtual float TargetWeight(const Character& opponent) const;

    // Hooks may add to the lists, end statuses and start whole actions: these walks bear it.
    template <class Call> void EachPowerUp(Call call) {
        for (size_t i = 0; i < battlePowerups.size(); i++) call(*battlePowerups[i]);
    }
    template <class Call> void EachStatus(Call call) {
        auto statuses = currentStats->statusEffects;
        for (auto& status : statuses) call(*status);
    }
    // The last one first, none twice, and none that has ended meanwhile.
    template <class Call> void EachStatusBackwards(Call call) {
        auto& held = currentStats->statusEffects;
        StatusEffects served;
        for (size_t i = held.size(); i-- > 0;) {
            if (i >= held.size() || std::find(served.begin(), served.end(), held[i]) != served.end()) continue;
            served.push_back(held[i]);
            call(*served.back());
        }
    }
    std::vector<Item*> Items() const; // of the grid

    void AddBattlePowerUp(const BattlePowerUp& definition); // a copy of it
    void AddTowerModsPowerUp();                             // shows the curses that act on its side
    void SetupSkill(int level, bool ownHero);

    Ref<Item> currentItemUsed;
    TaskHandle AutoBattleRoutine;

private:
    void CreateView(Transform& position, Transform* turnPlace);
    void LeaveFight();
    void ChangeTargetAfterAnimation();
    void OnAllyDied(Character* ally);
    void RestartItemChecker();
    void StopUsingItem();
    bool IsPlayedNext(const std::string& itemName) const;
    Task<> ItemCheckerRoutine();
    Task<> TriggerItemEffect(std::shared_ptr<const ItemAction> action);
    Task<> WaitToEndTurn();
    Task<> StealEnergyRoutine(Hand* thief, Hand* victim);

    void React(DeravAnimations animation); // unless it is busy
    void RemoveRandomStatus(bool debuff);
    void KeepOnlyNewestDebuffFamily();
    void DropFromItems(StatusType type);

    void FinishTheft();

    std::vector<std::shared_ptr<StatPowerUp>> statsPowerUps;
    std::vector<IPowerUpBattleIcon*> battleIconsPowerups; // those of its power-ups that show one

    std::deque<Ref<Item>> UsedItems;       // those that wait to be played
    std::vector<const void*> lockItemUses; // whoever holds back the next one and the end of the turn
    Ref<Item> previousItemUsed;
    int currentItemActionLeft = 0;
    bool targetDidntChangedBeforeAction = false; // true when it did change since the last action
    Character* cachedTargetForAnim = nullptr;
    Event<> OnFinishUseAction; // after each action of an item
    TaskHandle ItemUseRoutine;
    bool returnsToPlace = false; // after the last action
    TaskHandle endTurnRequest;   // waits for what is still to be played
    TaskHandle energyStealingRoutine;
    Energy* stealingEnergy = nullptr;
    Hand* stealingHand = nullptr;
};
