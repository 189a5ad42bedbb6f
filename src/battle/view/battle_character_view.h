// The slime of a combatant on the battlefield: where it stands and whom it faces, how it moves,
// what it holds, the sparks of its statuses, the numbers that rise from it, its end.
//
// The rules of a battle tell it what happens and never wait for it.
#pragma once

#include <map>

#include "engine/definition.h"
#include "engine/motion/tween.h"
#include "engine/ui/pointer.h"

class Animator;
class AnimatorController;
class AnimationSoundEvent;
class Body;
class Character;
class CharacterStats;
class Collider;
class Item;
class ItemAction;
class ItemToSpawn;
class Material;
class ParticleSystem;
class Renderer;
class StatusCounterUI;
enum class StatusType;

enum class DeravAnimations { attack, takeDamage, shieldDamage, shield, breakShield, idle, meleeToIdle };
REFLECT_ENUM(DeravAnimations, attack, takeDamage, shieldDamage, shield, breakShield, idle, meleeToIdle)

class BattleCharacterView : public Component, public Pressable {
public:
    REFLECTED_TYPE(BattleCharacterView)

    // Of a class, an enemy, an ally or a pet, by its name. Who needs no more than a picture has no template.
    static BattleCharacterView* Create(const std::string& name, Object& place);

    Event<> OnAnimationEnd;                 // nobody listens yet
    Event<::Character*> OnCharacterSettled; // set up; nobody listens yet

    Ref<Object> statusParticles; // what floats around the fighter hangs here
    Ref<Object> itemPivot;       // its hand

    void Setup(::Character& character, Transform* turnPlace);
    ::Character* Character() const { return character.Get(); }

    void LookToTarget(::Character* target);
    void ReturnToStartingPostion();

    void PlayAnimation(DeravAnimations animation, float time, bool wait);
    // Answers how long the action's own motion lasts; 0 for an action without one.
    float PlayAnimation(const ItemAction& action, float time);
    void DodgeAnimation();
    void PlaySFX(Shared<AnimationSoundEvent> sounds, bool misses = false); // ends with the fighter

    void SpawnItem(Item& item);
    void DespawnCurrentItem(float delay = 0);
    void WindUp();                              // until it strikes
    void ShowEffect(const TemplateRef& effect); // of what it does, where it does it

    void ShowStatusCounter(float damage, bool isPositive, float effectiveness, bool shieldDamage);
    float Height() const;            // of its head, in its own measure
    float Leap() const;              // how far above the ground its body is, likewise
    void SetInvolved(bool involved); // who isn't in what happens now stands in the shade
    void SetupNewMaterial(const Shared<Material>& material);
    void Arrive(const BattleCharacterView* outOf = nullptr); // in the middle of a battle
    void Celebrate();
    void StopCelebrating();
    void DropPrize(); // coins, after its end
    void Die();       // once, until it is resurrected
    void Resurrect();

    void OnPointerDown(PointerEvent& event) override; // somebody wants to see this one, or to aim at it

protected:
    void Awake() override;
    void LateUpdate() override;

private:
    void OnCharacterStartTurn();
    void OnCharacterEndTurn();
    void OnDied(::Character* who);
    void MoveTo(vec3 from, vec3 to);
    void LookAt(const BattleCharacterView& other);
    Task<> AnimationEnd(float seconds, bool wait, DeravAnimations next);
    Task<> EndAfter(float seconds);
    void UpdateView(const CharacterStats& stats); // what its statuses look like
    void ShowIdleSpeed(const CharacterStats& stats);
    void TurnToStone(bool stone);
    StatusCounterUI* MakeCounter() const;
    void ShowImpact();
    void SendElement(const ItemAction& action, float seconds);
    void AimAt(const ItemAction& action);
    void StepToStrike();
    void ThrowBack();
    vec3 GoalOf(const ItemAction& action) const;
    Task<> Throw(vec3 to, float seconds);
    void PutInHand(ItemToSpawn& thing);
    Task<> ActionSounds(Shared<AnimationSoundEvent> sounds, bool misses);
    bool Misses(const ItemAction& action) const;
    Task<> DespawnItemAfter(float seconds);
    Task<> Fall();
    Task<> Prize();

    Ref<::Character> character;
    Ref<Animator> anim;
    Ref<Object> model;  // the body that stands on the ground, with all that is drawn in it
    Ref<Renderer> skin; // whose colour the burst takes
    Ref<Object> shadow;
    Ref<Object> ownWeapon;          // in its hand while it uses no item
    Ref<Body> rigidBody;            // of the model, for its fall
    Ref<Collider> activateCollider; // for fingers
    TemplateRef statusCounter, impact, deathParticle;

    float weight = 1;     // against the blow that ends it
    float brightness = 1; // less in the shade
    vec3 startingPositon{0};
    bool isStone = false, isDown = false, isInvolved = true;
    mutable std::optional<float> height;
    std::optional<vec3> strikesAt; // where it steps to for that
    bool isLeaping = false;        // there or back
    Tween shading;
    Ref<Transform> turnPlaceTransform;
    Tween MovingToTurnPlace, LookToTargetTweener;
    Ref<::Character> lookAfterMove;
    Ref<Object> puddle;
    TaskHandle animationEnd, actionSounds, itemLeaves, fall;
    std::map<StatusType, Ref<ParticleSystem>> currentParticlesRunning;
    std::map<int, Ref<ItemToSpawn>> itemPool; // by ItemID: made once, then reused
    Ref<ItemToSpawn> currentItemView;
    std::map<std::string, Shared<AnimatorController>> lookupTableAnimator;
    Shared<AnimatorController> ownController;
};
