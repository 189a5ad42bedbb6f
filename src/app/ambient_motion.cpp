// Small components that authors put on things which move by themselves.
#include "app/weather.h"
#include "engine/draw/camera.h"
#include "engine/draw/sprite_renderer.h"
#include "engine/draw/view.h"
#include "engine/motion/tween.h"
#include "engine/motion/wave.h"

namespace {

// Flies off once: a leaf, a spark, an arrow.
class MovingForwardAnimationEffect : public Component {
    REFLECT_TYPE(MovingForwardAnimationEffect, Component, delayAnimation, duration, lenght, curve)

protected:
    void Start() override {
        auto& place = GetTransform();
        Tween::Move(this, place.Position() + place.Forward() * lenght, duration).Ease(curve).Delay(delayAnimation);
    }

private:
    float delayAnimation = 0, duration = 1, lenght = 1;
    AnimationCurve curve;
};

// Goes to and fro, or round and round, for ever.
class AutoAnimate : public Component {
    REFLECT_TYPE(AutoAnimate, Component, movement, movementTime, movementLoop, movementEase, rotation, rotationTime,
                 rotationLoop, rotationEase)

protected:
    void Start() override {
        if (movementTime != 0)
            Tween::MoveLocal(this, movement, movementTime).Ease(movementEase).Loops(Endless, movementLoop);
        if (rotationTime != 0)
            Tween::Rotate(this, TweenValue(rotation), rotationTime).Ease(rotationEase).Loops(Endless, rotationLoop);
    }

private:
    vec3 movement{0}, rotation{0}; // where it goes; degrees
    float movementTime = 0, rotationTime = 0;
    Loop movementLoop = Loop::YoYo, rotationLoop = Loop::YoYo;
    Ease movementEase = Ease::InOutSine, rotationEase = Ease::InOutSine;
};

class AutoDestroy : public Component {
    REFLECT_TYPE(AutoDestroy, Component, time)

protected:
    void Start() override { StartTask(DestroyLater()); }

private:
    Task<> DestroyLater() {
        co_await Seconds(time);
        GetObject().Destroy();
    }

    float time = 1;
};

// Drifts along a line and begins anew.
class MovingFloatingIslands : public Component {
    REFLECT_TYPE(MovingFloatingIslands, Component, from, to, seconds)

protected:
    void Start() override {
        Tween::Move(this, to->Position(), seconds).From(from->Position()).Ease(Ease::Linear).Loops(Endless);
    }

private:
    Ref<Transform> from, to;
    float seconds = 60;
};

// On a vessel: what is in it tilts with every push, swings and comes to rest.
class LiquidSimulation : public Component {
    REFLECT_TYPE(LiquidSimulation, Component, liquid, maxWobble, wobbleFrequency, recovery, thickness, fillAmount)

protected:
    void Start() override {
        lastPos = GetTransform().Position();
        lastRot = GetTransform().Rotation();
    }
    void Update() override {
        float time = Clock::deltaTime;
        if (time <= 0) return;
        vec3 place = GetTransform().Position(), velocity = (place - std::exchange(lastPos, place)) / time;
        quat rotation = GetTransform().Rotation(), turn = rotation * glm::inverse(std::exchange(lastRot, rotation));
        // The shorter way round.
        vec3 angularVelocity = glm::axis(turn) * std::remainder(glm::angle(turn), glm::two_pi<float>()) / time;

        float push = velocity.x + 0.2f * velocity.y + angularVelocity.z + angularVelocity.y;
        wobble += std::clamp(push * maxWobble, -maxWobble, maxWobble);
        wobble -= wobble * std::min(time * recovery, 1.f);
        float pace = std::clamp(glm::length(velocity) + glm::length(angularVelocity), thickness, 10.f);
        swing += (Wave(double(wobbleFrequency)) - swing) * std::min(time * pace, 1.f);
        liquid->SetLocalRotation(glm::angleAxis(std::atan(wobble * swing), vec3(0, 0, 1)));
        liquid->SetLocalScale({1, fillAmount, 1});
    }

private:
    Ref<Transform> liquid; // its picture, which stands on its lower edge
    float maxWobble = 1, wobbleFrequency = 1, recovery = 1, thickness = 0.5f;
    float fillAmount = 1;
    vec3 lastPos{0};
    quat lastRot = glm::identity<quat>();
    float wobble = 0, swing = 0;
};

// On a picture that the wind bends: grass, leaves, bunting.
class SwaysInWind : public Component {
    REFLECT_TYPE(SwaysInWind, Component, reach, phase)

protected:
    void Start() override { picture = Get<SpriteRenderer>(); }
    void Update() override {
        // A gust reaches one after the other.
        picture->lean = reach * Weather::Wind(phase + GetTransform().LocalPosition().x / picture->size.x);
    }

private:
    float reach = 1; // how much softer it is than grass
    float phase = 0;
    Ref<SpriteRenderer> picture;
};

// On a picture of clouds: they cross it, and begin anew.
class Drifts : public Component {
    REFLECT_TYPE(Drifts, Component, seconds)

protected:
    void Start() override { picture = Get<SpriteRenderer>(); }
    void Update() override { picture->drift = float(std::fmod(Clock::time / double(seconds), 1.0)); }

private:
    float seconds = 480; // for the whole way
    Ref<SpriteRenderer> picture;
};

// On a light or a flame that is never still.
class Flickers : public Component {
    REFLECT_TYPE(Flickers, Component, depth, phase, atNight)

protected:
    void Start() override {
        picture = Get<Renderer>();
        alpha = picture->color.a;
        if (atNight) picture->color.a = 0;
    }
    void Update() override {
        float dimmed = 0.5f + 0.25f * Wave(1.1, phase) + 0.15f * Wave(2.3, phase) + 0.1f * Wave(4.1, phase);
        picture->color.a = alpha * (1 - depth * dimmed) * (atNight ? Air::Now().Darkness() : 1);
    }

private:
    float depth = 0.4f; // how much of its light it loses at most
    float phase = 0;
    bool atNight = false; // unseen by day
    float alpha = 1;
    Ref<Renderer> picture;
};

// On what is in the air everywhere: it is placed as seen by the camera, and goes with it.
class GoesWithCamera : public Component {
    REFLECT_TYPE(GoesWithCamera, Component)

protected:
    void Start() override {
        if (auto* camera = Camera::Main()) GetObject().SetParent(&camera->GetObject(), false);
    }
};

class SpinObject : public Component {
    REFLECT_TYPE(SpinObject, Component, Axis, angularSpeed, inWorld)

protected:
    void Update() override {
        auto turn = glm::angleAxis(glm::radians(angularSpeed) * Clock::deltaTime, glm::normalize(Axis));
        auto& place = GetTransform();
        if (inWorld) place.SetRotation(turn * place.Rotation());
        else place.SetLocalRotation(place.LocalRotation() * turn);
    }

private:
    vec3 Axis{0, 1, 0};
    float angularSpeed = 360; // degrees a second
    bool inWorld = true;      // the axis; or it is the object's own
};

// A chain of lights that blinks in two colours, and then in both. Each of them has a lit and an unlit picture.
class XmasLights : public Component {
    REFLECT_TYPE(XmasLights, Component, rendererRBon, rendererRBoff, rendererGon, rendererGoff)

protected:
    void FixedUpdate() override {
        constexpr int stepsForEach = 30;
        if (step++ % stepsForEach != 0) return;
        int phase = step / stepsForEach % 3;
        auto light = [](Object& on, Object& off, bool lit) {
            on.SetActive(lit);
            off.SetActive(!lit);
        };
        light(*rendererRBon, *rendererRBoff, phase != 0);
        light(*rendererGon, *rendererGoff, phase != 1);
    }

private:
    Ref<Object> rendererRBon, rendererRBoff, rendererGon, rendererGoff; // red and blue, green
    int step = 0;
};

} // namespace
