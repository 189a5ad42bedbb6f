// How a fighter's blows and throws reach whom they are aimed at, wherever he stands.
#include "battle/view/battle_character_view.h"

#include "battle/combatants/character.h"
#include "battle/view/item_to_spawn.h"
#include "engine/draw/renderer.h"
#include "items/item_action.h"

// Beside whom it strikes, so that both are seen.
void BattleCharacterView::AimAt(const ItemAction& action) {
    if (!isLeaping) strikesAt.reset(); // else it gets home first
    auto* target = action.self || !character->Target ? nullptr : character->Target->View.Get();
    if (!target) return;
    auto width = [](const Transform& place) { return glm::length(vec3(place.Matrix()[0])); };
    auto &own = GetTransform(), &other = target->GetTransform();
    constexpr float touch = 0.4f, nearer = 0.1f; // in widths; how much nearer to where it came from
    vec3 place = other.Position(), way = own.Position() - place;
    place.x += std::copysign((width(own) + width(other)) * touch, way.x);
    place.z += std::copysign(nearer, way.z);
    place.y = own.Position().y; // who flies stays in the air
    strikesAt = place;
}

// In its clips a fighter steps ahead by 1 to strike: that is where it touches the other.
void BattleCharacterView::StepToStrike() {
    if (!strikesAt || !model || !itemPivot) return;
    auto& place = model->GetTransform();
    float ahead = itemPivot->Parent()->GetTransform().LocalPosition().z;
    model->Need<SortingGroup>().sortingOrder = ahead > 0; // in front of whom it leaps past
    if (ahead > 0) place.SetLocalPosition(ahead * (GetTransform().ToLocal(*strikesAt) - vec3(0, 0, 1)));
    else if (isLeaping) place.SetLocalPosition(vec3(0)); // it is back; from now on others may move it
    isLeaping = ahead > 0;
}

// Whoever falls in the middle of a blow is thrown back to his place.
void BattleCharacterView::ThrowBack() {
    if (!model || !itemPivot) return;
    StepToStrike(); // as far as in this frame
    auto &figure = model->GetTransform(), &body = itemPivot->Parent()->GetTransform();
    vec3 leap = body.Position() - GetTransform().Position();
    figure.SetPosition(body.Position()); // its next clip doesn't leap
    body.SetLocalPosition(vec3(0));
    Tween::Value(this, 0.f, 1, 0.15f, [&figure, leap, before = 0.f](float share) mutable {
        figure.SetPosition(figure.Position() - leap * (share - std::exchange(before, share)));
    });
}

void BattleCharacterView::ShowEffect(const TemplateRef& effect) {
    auto* made = effect.TryInstantiate(&GetObject());
    if (!made || !itemPivot) return;
    // Whoever strikes has leapt there.
    vec3 leap = itemPivot->Parent()->GetTransform().Position() - GetTransform().Position();
    made->GetTransform().SetPosition(made->GetTransform().Position() + vec3(leap.x, 0, leap.z));
}

vec3 BattleCharacterView::GoalOf(const ItemAction& action) const {
    auto* target = action.self || !character->Target ? nullptr : character->Target->View.Get();
    if (!target) return GetTransform().ToWorld(vec3(0, 0, 0.6f)); // on the ground before it
    return target->GetTransform().ToWorld(vec3(0, target->Height() / 2, 0));
}

// Its arm swings first. Where the thing lands it is gone; the hand holds the next one at the next throw.
Task<> BattleCharacterView::Throw(vec3 to, float seconds) {
    constexpr float swing = 0.12f;
    auto thing = currentItemView;
    PutInHand(*thing);
    co_await Seconds(swing);
    if (!thing || thing != currentItemView) co_return;
    thing->GetObject().SetParent(&GetObject());
    Tween::Turn(*thing, -360, seconds - swing).Ease(Ease::Linear);
    Tween::Move(*thing, to, seconds - swing).Ease(Ease::Linear).Jump(0.3f).OnComplete(thing.Get(), [thing] {
        thing->GetObject().SetActive(false);
    });
}
