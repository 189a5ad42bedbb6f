/*
 * Runs an energy token from the moment it is dealt until it returns to its pool. Picking it up
 * lifts it out of the hand and starts a task that, each frame, moves it after the finger and
 * previews it on the target below. Letting go offers it to that target, and if it is refused the
 * token goes back to its hand. The steps share currentItem, the previewed target, and Grabbed,
 * which keeps the drag task alive. Pictures are optional, so work on the view is skipped where
 * there is none.
 */
#include "battle/energy/energy.h"

#include "app/audio_system.h"
#include "battle/combatants/character.h"
#include "battle/energy/deck.h"
#include "battle/energy/energy_scriptable.h"
#include "battle/energy/hand.h"
#include "battle/flow/battle_events.h"
#include "battle/view/energy_view.h"
#include "core/live_scene.h"
#include "engine/motion/tween.h"
#include "engine/ui/canvas.h"
#include "items/inventory.h"
#include "items/item.h"
#include "items/item_energy.h"
#include "perks/statuses/status_effect.h"

REFLECTION_TYPE(Energy, Component, view)

namespace {

constexpr float heightAboveFinger = 96; // a twentieth of the screen

template <class GameEvent> void Tell(const Character& host, Energy* energy) {
    GameEvent event;
    event.playerID = host.EventID();
    event.energy = energy;
    LiveScene::Tell(event);
}

} // namespace

void Energy::Setup(Shared<EnergyScriptable> cardData, Character* host, bool interactable, bool extraEnergy,
                   bool sideMovement, float drawDelay) {
    energyData = std::move(cardData);
    Host = host;
    ExtraEnergy = extraEnergy;
    fillPercent = 1;
    if (!view) return;
    view->Setup(*energyData, interactable, sideMovement, drawDelay);
}

// ---- The player's finger

static bool Takes(const Energy& energy, const PointerEvent& event) {
    // Checked again on release, because the turn may have ended or automatic play begun during the
    // drag.
    return event.IsFirst() && energy.Host && energy.Host->IsAlive() && energy.Host->isCurrentTurn &&
           !energy.Host->autoAttack && !energy.IsBeenUse;
}

void Energy::OnPointerDown(PointerEvent& event) {
    if (Takes(*this, event)) ForcePointerDown();
}
void Energy::OnPointerUp(PointerEvent& event) {
    if (!Grabbed || !event.IsFirst()) return;
    // Such a release skips the target altogether: the preview is cleared and the token let go.
    if (!Takes(*this, event) || event.cancelled) return ReleaseEnergyWhenBattleEnds();
    ProyectToItem(); // the finger may have moved since the last frame
    ForcePointerUp();
}

void Energy::ForcePointerDown() {
    // A second grab would overwrite prevPosition with the token's place among the deck's children.
    if (Grabbed) return;
    OnStateViewChange.Raise(this);
    OnGrabEnergy.Raise(this);
    if (holder) {
        holder->OnEnergyStateChange(this);
        holder->OnEnergyGrabbed(this);
    }
    Tell<OnEnergyGrabbedEvent>(*Host, this);
    grabbedAt = Input::PointerPosition();
    hasLeftHand = false;
    TapEnergy();
    // Has to be set before the task starts, as Grab runs only while it is true.
    Grabbed = true;
    if (auto* hub = BattleEvents::Instance()) hub->OnEnergyGrabbed.Raise(this);
    dragRoutine = StartTask(Grab());
    AudioSystem::TriggerEvent("OnEnergyGrabbed");
}

void Energy::TapEnergy() {
    if (!view) return;
    // Read before the change of parent, since the index counts among the siblings in the hand.
    // ReturnCardToHand puts the token back there.
    prevPosition = GetObject().SiblingIndex();
    GetObject().SetParent(&Host->hand->deck->GetObject());
}

// The token floats above the finger, so that it can be seen.
Task<> Energy::Grab() {
    while (Grabbed) {
        ProyectToItem();
        vec2 finger = Input::PointerPosition();
        vec3 here = GetTransform().Position();
        vec2 wanted = finger + vec2(0, heightAboveFinger);
        // Covers a share of the remaining way that depends on the frame time: about 16% in a frame
        // of 16 ms, all of it from 100 ms on. The unscaled clock keeps the drag going at the same
        // pace when game time is slowed.
        GetTransform().SetPosition(
            glm::mix(here, vec3(wanted, here.z), std::clamp(Clock::unscaledDeltaTime * 10, 0.f, 1.f)));
        co_await NextFrame();
    }
}

// Finds the target that a hit object belongs to, and drops those of another host.
static IEnergyProjectable* TargetOf(const Character& host, const Canvas::Hit& hit) {
    auto* target = hit.object->GetInParents<IEnergyProjectable>();
    return target && target->EnergyHost() == &host ? target : nullptr;
}

bool Energy::LiesOnSlot() const {
    constexpr float reach = 70; // of a slot
    // Uses the place the token is heading for, as its picture may still lag behind.
    vec2 token = Input::PointerPosition() + vec2(0, heightAboveFinger);
    return std::ranges::any_of(Host->inventory->Items(), [&](auto* card) {
        return std::ranges::any_of(card->currentCost, [&](auto* slot) {
            return glm::distance(token, vec2(slot->GetTransform().Position())) < reach;
        });
    });
}

// Some put the finger on a card, others the token: halfway between serves both. Where no card lies there, a point
// closer to the token counts, else the finger's own; but not for one that has come back to its hand, nor for one that
// never left it and lies on no slot: a thumb that moves it along the hand rises on its way.
vec2 Energy::Aim() const {
    vec2 finger = Input::PointerPosition();
    // Until the finger has risen by more than the drag distance, its own position counts. After
    // that, a finger at height 100 tries 148 first and then 164.
    if (finger.y - grabbedAt.y <= Draggable::dragDistance) return finger;
    vec2 halfway = finger + vec2(0, heightAboveFinger / 2), higher = finger + vec2(0, heightAboveFinger * 2 / 3);
    auto hasTarget = [this](vec2 point) {
        return std::ranges::any_of(Canvas::Raycast(point), [this](auto& hit) { return TargetOf(*Host, hit); });
    };
    bool isInHand = hasLeftHand ? IsAboveHand() : !LiesOnSlot();
    if (isInHand || hasTarget(halfway)) return halfway;
    return hasTarget(higher) ? higher : finger;
}

void Energy::ProyectToItem() {
    // Stays true once set, until the next grab. It is updated before Aim, which reads it.
    hasLeftHand = hasLeftHand || !IsAboveHand();
    IEnergyProjectable* candidate = nullptr;
    for (auto& hit : Canvas::Raycast(Aim())) {
        auto* target = TargetOf(*Host, hit);
        // Targets that can't be filled are passed over in favour of what lies beneath them. An
        // exhausted item, in contrast, ends the search below with no target at all.
        if (!target || !target->CanBeFilled()) continue;
        candidate = target;
        break;
    }
    auto* item = dynamic_cast<Item*>(candidate);
    if (item && item->Exhausted()) candidate = nullptr;
    // Runs every frame of a drag, so an unchanged target must not be projected onto again.
    if (candidate == currentItem.Get()) return;

    ClearPreview();
    if (!candidate) return;
    currentItem = candidate;
    candidate->ProjectEnergy(this);
    if (!item) return;
    std::vector<StatusType> types;
    for (auto& status : item->statusEffects) types.push_back(status->StatusType());
    TurnOnStatusType(types);
}

void Energy::ClearPreview() {
    TurnOnStatusType({});
    if (currentItem) currentItem->ClearEnergies();
    currentItem = nullptr;
}

bool Energy::ForcePointerUp() {
    // Stops the drag first, so that Grab no longer moves the token or changes its target while it
    // is handed over.
    StopTask(dragRoutine);
    OnStateViewChange.Raise(this);
    if (holder) holder->OnEnergyStateChange(this);
    // On success LetGo is skipped and Grabbed stays set until the token is reset; the target goes
    // on with it from here.
    if (currentItem && currentItem->AddEnergy(this, forcedAnimation)) return true;
    // A token that was dragged makes the first card under it show the refusal; one that was never
    // grabbed doesn't.
    if (Grabbed)
        for (auto& hit : Canvas::Raycast(Aim()))
            if (auto* card = hit.object->GetInParents<Item>()) {
                card->Refuse();
                break;
            }
    LetGo();
    return false;
}

void Energy::LetGo() {
    Grabbed = false;
    if (auto* hub = BattleEvents::Instance()) hub->OnEnergyReleased.Raise(this);
    if (!Host->autoAttack) ReturnCardToHand();
    Tell<OnEnergyReleasedEvent>(*Host, this);
}

bool Energy::IsAboveHand() const {
    return std::ranges::any_of(Canvas::Raycast(Input::PointerPosition()), [this](const Canvas::Hit& hit) {
        // Hits on the token's own objects are skipped, so that only what lies around it counts.
        return !hit.object->IsBelow(GetObject()) && hit.object->GetInParents<Hand>() == Host->hand.Get();
    });
}

void Energy::ReturnCardToHand() {
    OnDropEnergy.Raise(this);
    if (holder) holder->OnEnergyDropped(this);
    if (!view) return;
    GoToCenter();
    auto* hand = Host->hand.Get();
    GetObject().SetParent(hand->handParent.Get());

    // Let go above its hand, the tokens lie as the player has arranged them. After a quick finger this one is still far
    // behind. A tap arranges nothing: the others have only made room.
    bool isMoved = glm::distance(Input::PointerPosition(), grabbedAt) > Draggable::dragDistance;
    // Sorts by horizontal place, with the finger standing in for this token: with others at 100,
    // 200 and 300 and the finger at 250, it becomes the third. The sort works on a copy and only
    // sets sibling indices; Arrange then lays out the hand.
    if (isMoved && IsAboveHand()) {
        auto sorted = hand->energies;
        std::ranges::stable_sort(sorted, {}, [this](auto* each) {
            return each == this ? Input::PointerPosition().x : each->GetTransform().Position().x;
        });
        for (size_t i = 0; i < sorted.size(); i++) sorted[i]->GetObject().SetSiblingIndex(int(i));
    } else {
        GetObject().SetSiblingIndex(prevPosition);
    }
    prevPosition = -1;
    hand->Arrange();
}

void Energy::ReleaseEnergyWhenBattleEnds() {
    // Drag and preview end before LetGo, so no projected energy stays behind on a card.
    StopTask(dragRoutine);
    ClearPreview();
    LetGo();
}

// ---- Looks

void Energy::GoToCenter() {
    if (view) view->GoToCenter();
}
void Energy::Deal(float delay) {
    if (view) view->Deal(delay);
}
void Energy::AutoplayView(bool on) {
    if (view) view->AutoplayView(on);
}
void Energy::SetDouble() {
    // Doubles what is there, so a second call would make 4. Setup and the reset bring it back to
    // 1.
    fillPercent *= 2;
    if (view) view->SetDouble();
}
void Energy::TurnOnStatusType(const std::vector<StatusType>& statuses) {
    if (view) view->TurnOnStatusType(statuses);
}

// ---- Used

void Energy::HandleEnergyExplosion() {
    if (view) view->PlayExplosion();
    OnEnergyAnimationEnd.Raise(this);
    AudioSystem::TriggerEvent("OnEnergyExplode");
}

void Energy::UseEnergy() {
    auto* host = Host; // none once the token is back in its pool
    // Hand and host are fetched before the events, whose listeners may return the token to its
    // pool and so clear both fields.
    auto* hand = holder ? holder : host->hand.Get();
    OnEnergyUsed.Raise(this);
    hand->OnEnergyUsed(this);
    if (auto* hub = BattleEvents::Instance()) hub->OnEnergyReleased.Raise(this);
    Tell<OnEnergyReleasedEvent>(*host, this);
}

vec3 Energy::BendTowards(vec3 target, int side) const {
    constexpr float bow = 250;
    vec3 from = GetTransform().Position(), way = target - from;
    // Goes to the middle of the way and then 250 to the side, at a right angle. From (0, 0) to
    // (400, 0) side 1 gives (200, 250) and side -1 gives (200, -250). The minimum of 1 avoids
    // dividing by zero when the token is already there.
    return from + way / 2.f + vec3(-way.y, way.x, 0) / std::max(glm::length(way), 1.f) * bow * float(side);
}

Task<> Energy::MoveEnergyToTarget(Transform& origin, Transform& target, int randomDir) {
    constexpr float duration = 0.7f;
    // Comes before BendTowards, which measures from the token's present position.
    GetTransform().SetPosition(origin.Position());
    vec3 bend = BendTowards(target.Position(), randomDir);
    // Not awaited, so the token shrinks while it flies; both take the same time.
    Tween::Scale(this, 0.4f, duration);
    co_await Tween::Fly(this, target, bend, bend, duration);
}

void Energy::ResetPooleableObject() {
    // Without this a drag task could go on moving a token that lies in the pool or already serves
    // another hand.
    StopTask(dragRoutine);
    for (auto* event : {&OnEnergyUsed, &OnEnergyAnimationEnd, &OnGrabEnergy, &OnDropEnergy, &OnStateViewChange})
        event->Clear();
    holder = nullptr;
    Host = nullptr;
    currentItem = nullptr;
    forcedAnimation = Grabbed = IsBeenUse = IsCharging = false;
    fillPercent = 1;
    if (view) view->Reset();
}
