// How a fighter falls, and gets up again.
#include "battle/view/battle_character_view.h"

#include "battle/combatants/character.h"
#include "battle/view/death_particle.h"
#include "engine/body.h"
#include "engine/draw/camera.h"
#include "engine/draw/particle_system.h"
#include "engine/draw/screen.h"
#include "engine/draw/sprite_renderer.h"
#include "engine/log.h"
#include "services/crash_report_context.h"

void BattleCharacterView::Die() {
    if (std::exchange(isDown, true)) return;
    for (auto& [type, particles] : currentParticlesRunning)
        if (particles) particles->GetObject().Destroy();
    currentParticlesRunning.clear();
    if (statusParticles) statusParticles->SetActive(false);
    MovingToTurnPlace.Kill();
    ThrowBack();
    DespawnCurrentItem();
    StartTask(AnimationEnd(0, false, DeravAnimations::takeDamage)); // the blow has been heard
    StopTask(fall);
    fall = StartTask(Fall());
}

// As it is seen: it tips over in the plane of the screen.
static vec3 MiddleOf(const Transform& body, float height) {
    auto* camera = Camera::Main();
    if (!camera) return body.Position();
    quat turned = body.Rotation(), screen = camera->GetTransform().Rotation();
    float roll = 2 * std::atan2(turned.z, turned.w);
    return body.Position() + screen * vec3(-std::sin(roll), std::cos(roll), 0) * (height / 2);
}

// How far it can be knocked back until it touches the edge of the screen.
static float RoomBehind(const Transform& body) {
    auto* camera = Camera::Main();
    if (!camera) return 0;
    vec3 back = -body.Forward(), flank = body.Position();
    flank.x += std::copysign(glm::length(vec3(body.Matrix()[0])) / 2, back.x);
    float here = camera->ToScreen(flank).x, way = camera->ToScreen(flank + back).x - here;
    float edge = way > 0 ? Screen::Size().x : 0;
    return std::max((edge - here) / way, 0.f);
}

// Knocked up and backwards, tipping over; then it bursts.
Task<> BattleCharacterView::Fall() {
    float seconds = character->IsPlayer ? 0.25f : 0.35f;
    if (shadow) shadow->SetActive(false);
    if (rigidBody) {
        rigidBody->kinematic = false;
        float wanted = GetTransform().Forward().x > 0 ? 1 : 3; // helpers don't vanish behind the hero
        float back = std::min(wanted, RoomBehind(GetTransform()) / seconds * weight);
        // Backwards as it is seen, around its middle: its feet fly ahead.
        vec3 spin(0, 0, std::copysign(5.f, GetTransform().Forward().x));
        vec3 middle = GetTransform().ToWorld(vec3(0, Height() / 2, 0)) - GetTransform().Position();
        rigidBody->AddImpulse((vec3(0, 3.5f, 0) - GetTransform().Forward() * back) / weight);
        rigidBody->AddImpulse(glm::cross(middle, spin));
        rigidBody->AddAngularImpulse(spin);
    }
    // Before anybody asks whether it shall get up, and soon enough in slow motion, too.
    double end = Clock::time + seconds, latest = Clock::unscaledTime + 1.2;
    co_await Until([&] { return Clock::time >= end || Clock::unscaledTime >= latest; });
    try {
        // Jelly that flies is brighter than the slime that it was.
        constexpr float light = 1.6f;
        auto color = skin ? skin->color * Color{light, light, light, 1} : Color{};
        if (auto* burst = deathParticle ? deathParticle.TryInstantiate() : nullptr) {
            float size = glm::length(vec3(GetTransform().Matrix()[0]));
            burst->GetTransform().SetLocalScale(size);
            burst->Need<DeathParticle>().PlayParticle(
                model ? MiddleOf(model->GetTransform(), Height() * size) : GetTransform().Position(), color);
        }
    } catch (const std::exception& error) {
        auto& name = GetObject().name;
        Log::Error("BattleCharacterView :: Exception while instantiating death particle  Devor Name " + name + "." +
                   error.what());
        CrashReportContext::LogException(error.what());
        CrashReportContext::Log("BattleCharacterView, DeathParticle. Devor Name " + name + ".");
    }
    co_await NextFrame(); // the burst is seen from then on
    if (model) model->SetActive(false);
    if (rigidBody) rigidBody->Stop();
    if (!character->IsPlayer || !skin) co_return;
    puddle = Object::Instantiate("Battle/Puddle", &GetObject());
    puddle->Need<SpriteRenderer>().color = skin->color;
    Tween::Scale(puddle, 1, 0.35f).From(0.2f).Ease(Ease::OutBack).Unscaled();
}

void BattleCharacterView::Resurrect() {
    isDown = false;
    StopTask(fall);
    if (puddle) puddle->Destroy();
    if (rigidBody) rigidBody->Stop();
    if (model) {
        model->GetTransform().SetLocalPosition(vec3(0));
        model->GetTransform().SetLocalRotation(quat(1, 0, 0, 0));
        model->SetActive(true);
    }
    if (shadow) shadow->SetActive(true);
    if (statusParticles) statusParticles->SetActive(true);
    PlayAnimation(DeravAnimations::idle, 0, false);
}
