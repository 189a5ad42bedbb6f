/*
 * Keeps two angles: drags and TurnRound only move toAngle, and LateUpdate lets angle follow it and
 * redraws through Face. Setup must come first, since it supplies the figure and the offset of the
 * held thing; until then LateUpdate does nothing.
 */
#include "cosmetics/stylist_rotation_input.h"

#include "engine/draw/sprite_renderer.h"
#include "engine/time.h"

REFLECTION_TYPE(StylistRotationInput, Component)

void StylistRotationInput::Setup(Object& toMove) {
    deravToMove = &toMove;
    angle = toAngle = 0;
    auto* held = toMove.Find("Body/Held");
    heldAt = held ? held->GetTransform().LocalPosition().x : 0;
}

void StylistRotationInput::TurnRound() { toAngle += 360; }

void StylistRotationInput::OnDrag(PointerEvent& event) {
    // A drag of 50 units turns by 10 degrees; from 75 units on, one event is capped at 15.
    constexpr float degreesPerUnit = 0.2f, fastest = 15;
    toAngle += std::clamp(event.delta.x * degreesPerUnit, -fastest, fastest);
}

void StylistRotationInput::LateUpdate() {
    if (!deravToMove || angle == toAngle) return;
    angle = glm::mix(angle, toAngle, std::min(1.f, 5 * Clock::deltaTime));
    // Each step covers only a share of the gap, so the last tenth of a degree is skipped to let
    // the early return above take over.
    if (std::abs(angle - toAngle) < 0.1f) angle = toAngle;
    Face(angle);
}

void StylistRotationInput::Face(float degrees) {
    float side = std::sin(glm::radians(degrees)), front = std::cos(glm::radians(degrees));
    auto& body = *deravToMove->Find("Body");
    auto place = [&](std::string_view name, float x, float width) {
        auto* part = body.Find(name);
        if (!part) return;
        auto& transform = part->GetTransform();
        transform.SetLocalPosition({x, transform.LocalPosition().y, transform.LocalPosition().z});
        transform.SetLocalScale({width, 1, 1});
    };
    // At 90 degrees front is 0 and the face has no width at x 0.3; further round, max keeps it at
    // 0 instead of mirroring it on the back.
    for (auto* name : {"Eyes", "Mouth", "FaceAccessory", "Mark"}) place(name, side * 0.3f, std::max(front, 0.f));
    place("Held", heldAt * front, 1);
    // Reorders only when the held thing is on the wrong side of the body.
    if (auto* held = body.Find("Held"); held && (held->SiblingIndex() == 0) != (side > 0))
        side > 0 ? held->SetAsFirst() : held->SetAsLast(); // behind the body, or before it
    for (auto* name : {"Headgear", "Pattern"})
        if (auto* part = body.Find(name)) // with its dye
            for (auto* picture : part->GetAllInChildren<SpriteRenderer>(true)) picture->flipped = front < 0;
}
