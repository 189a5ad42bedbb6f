// An energy token: one use of a colour, drawn into a hand and played onto an item card or a class
// skill. The player drags it there; whoever plays by itself sends it. Its pictures are optional.
#pragma once

#include "app/generic_pool_manager.h"
#include "engine/definition.h"
#include "engine/ui/pointer.h"

class Canvas;
class Character;
class EnergyScriptable;
class EnergyView;
class Hand;
class IEnergyProjectable;
enum class StatusType;

class Energy : public Component, public Pressable, public PooleableObject {
public:
    REFLECTED_TYPE(Energy)
    static constexpr const char* pool = "Energy"; // its template

    Event<Energy*> OnEnergyUsed;         // a target has consumed it
    Event<Energy*> OnEnergyAnimationEnd; // its burst was played
    Event<Energy*> OnDropEnergy;
    Event<Energy*> OnGrabEnergy, OnStateViewChange; // nobody listens yet; the second: picked up or let go

    bool IsBeenUse = false;  // on its way by itself: the player can't touch it
    bool IsCharging = false; // while it fills more than one slot
    bool Grabbed = false;
    float fillPercent = 1;    // 2 for a double one
    bool ExtraEnergy = false; // from no deck, and into none
    Shared<EnergyScriptable> energyData;
    Character* Host = nullptr;           // none in the pool
    Ref<IEnergyProjectable> currentItem; // what it hovers over, or flies to

    void Setup(Shared<EnergyScriptable> cardData, Character* host, bool interactable, bool extraEnergy,
               bool sideMovement, float drawDelay);

    void OnPointerDown(PointerEvent& event) override;
    void OnPointerUp(PointerEvent& event) override;
    void ForcePointerDown();
    bool ForcePointerUp(); // whether a target has taken it
    void TapEnergy();      // lifts it above the hand

    void ForceUseAnimation() { forcedAnimation = true; } // it flies to its target instead of being there
    void SetCurrentItem(Ref<IEnergyProjectable> item) { currentItem = std::move(item); }
    void Deal(float delay); // the hand is shown anew: it comes flying
    void AutoplayView(bool on);
    void SetDouble();
    void TurnOnStatusType(const std::vector<StatusType>& statuses); // marks of what sits on the card below it

    // Called by the target that has taken it.
    void HandleEnergyExplosion();
    void UseEnergy();

    void ReturnCardToHand();
    void ReleaseEnergyWhenBattleEnds();
    void GoToCenter();
    vec3 BendTowards(vec3 target, int side) const; // of its flight there, which bows to one side: 1 or -1
    Task<> MoveEnergyToTarget(Transform& origin, Transform& target, int randomDir); // a stolen one

    int InitialCount() const override { return 20; }
    void ResetPooleableObject() override;

private:
    friend class Hand;

    Task<> Grab();            // follows the finger
    vec2 Aim() const;         // where it is meant to go
    bool IsAboveHand() const; // the finger
    bool LiesOnSlot() const;  // of a card
    void ProyectToItem();
    void ClearPreview();
    void LetGo();

    Hand* holder = nullptr; // the hand that it is in
    Ref<EnergyView> view;
    int prevPosition = -1;    // among its siblings, while it is lifted
    vec2 grabbedAt{0};        // by the finger
    bool hasLeftHand = false; // since then
    bool forcedAnimation = false;
    TaskHandle dragRoutine;
};
