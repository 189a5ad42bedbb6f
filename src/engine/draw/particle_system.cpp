/*
 * Emits particles over rounds of a set duration, moves them and draws each as a quad turned to the
 * view. Update ages and moves the living ones, removes the dead, then walks through the round's
 * time with EmitDue, which hands a whole number to Emit. Positions are kept in the world, or in
 * the object's own space when follows is set, and Emit, Update and Draw have to agree on that.
 * Play, Stop, Clear and SetStartColor also reach the systems below the object.
 */
#include "engine/draw/particle_system.h"

#include "engine/draw/view.h"
#include "engine/json.h"
#include "engine/random.h"
#include "engine/time.h"

REFLECTION(ParticleSystem::Burst, void, time, count)
REFLECTION_TYPE(ParticleSystem, Renderer, sprite, duration, loops, playsAtOnce, rate, bursts, startLifetime, startSpeed,
                startSize, startRotation, spin, startColor, gravity, drag, shape, radius, box, angle, sizeOverLife,
                colorOverLife, follows, most)

float Range::Draw() const { return min == max ? min : Chance::Range(min, max); }

void ReadCustom(const Json& json, Range& value, JsonForm form) {
    if (json.is_number()) {
        value = Range(json.get<float>());
        return;
    }
    vec2 ends;
    ReadValue(json, ends, form);
    value = {ends.x, ends.y};
}

void WriteCustom(const Range& value, std::string& out, JsonForm form) {
    // Equal ends are written as one number, which ReadCustom takes for both ends.
    out += value.min == value.max ? WriteValue(value.min, form) : WriteValue(vec2(value.min, value.max), form);
}

void ParticleSystem::OnEnable() {
    if (playsAtOnce) Play();
}

// Starts the round anew but leaves living particles alone. The owed fraction is dropped, so that
// nothing carries over from an earlier round.
void ParticleSystem::Play() {
    for (auto* system : GetObject().GetAllInChildren<ParticleSystem>(true)) {
        system->time = system->owed = 0;
        system->playing = true;
    }
}

void ParticleSystem::Stop() {
    for (auto* system : GetObject().GetAllInChildren<ParticleSystem>(true)) system->playing = false;
}

void ParticleSystem::Clear() {
    for (auto* system : GetObject().GetAllInChildren<ParticleSystem>(true)) system->particles.clear();
}

void ParticleSystem::SetStartColor(Color newColor) {
    for (auto* system : GetObject().GetAllInChildren<ParticleSystem>(true)) system->startColor = newColor;
}

void ParticleSystem::Emit(int count) {
    auto& matrix = GetTransform().Matrix();
    auto part = [] { return Chance::Range(-1.f, 1.f); };
    // At the limit the rest of the count is dropped, not put off to a later frame.
    for (; count > 0 && int(particles.size()) < most; count--) {
        vec3 place(0), direction(0, 1, 0);
        float turn = Chance::Range(0.f, 6.2831853f);
        switch (shape) {
        case EmitterShape::Point:
        case EmitterShape::Sphere: {
            // An even height between -1 and 1 spreads the directions evenly over the ball; an
            // evenly drawn angle would crowd them at the poles.
            float height = part(), wide = std::sqrt(1 - height * height);
            direction = {std::cos(turn) * wide, height, std::sin(turn) * wide};
            place = shape == EmitterShape::Point ? vec3(0) : direction * radius;
            break;
        }
        case EmitterShape::Circle:
            direction = {std::cos(turn), std::sin(turn), 0};
            place = direction * radius;
            break;
        case EmitterShape::Cone: {
            // The square root keeps particles from crowding around the axis, where the rings of
            // the cone are smaller.
            float lean = glm::radians(angle) * std::sqrt(Chance::Range(0.f, 1.f));
            direction = {std::cos(turn) * std::sin(lean), std::cos(lean), std::sin(turn) * std::sin(lean)};
            place = vec3(direction.x, 0, direction.z) * radius;
            break;
        }
        case EmitterShape::Box: place = vec3(part(), part(), part()) * box * 0.5f; break;
        }
        auto& particle = particles.emplace_back();
        particle.startLifetime = startLifetime.Draw();
        particle.size = startSize.Draw();
        particle.rotation = startRotation.Draw();
        particle.spin = spin.Draw();
        particle.color = startColor;
        particle.velocity = direction * startSpeed.Draw();
        particle.position = place;
        if (follows) continue;
        // The 1 lets the object's position count; the 0 leaves the velocity with its turn and
        // scale alone.
        particle.position = matrix * vec4(place, 1);
        particle.velocity = matrix * vec4(particle.velocity, 0);
    }
}

void ParticleSystem::EmitDue(float from, float to) {
    // The fraction is kept between frames: at 10 a second and 0.02 seconds a frame, 0.2 is owed
    // each time, so about every fifth frame emits one.
    owed += rate * density * (to - from);
    int whole = int(owed);
    owed -= float(whole);
    // The end is left out, so a burst on the border between two frames fires once. Its count is
    // rounded before density and rounded up after it: 5 at a density of 0.5 become 3.
    for (auto& burst : bursts)
        if (burst.time >= from && burst.time < to)
            whole += int(std::ceil(std::nearbyint(burst.count.Draw()) * density));
    Emit(whole);
}

void ParticleSystem::Update() {
    float passed = Clock::deltaTime, kept = std::max(0.f, 1 - drag * passed);
    vec3 fall = vec3(0, -gravity, 0) * passed;
    // Particles in the world don't pass through the object's matrix when drawn, so gravity takes
    // on the object's scale here.
    if (!follows) fall *= glm::length(vec3(GetTransform().Matrix()[1]));
    for (auto& particle : particles) {
        particle.age += passed;
        particle.velocity = (particle.velocity + fall) * kept;
        particle.position += particle.velocity * passed;
        particle.rotation += particle.spin * passed;
    }
    std::erase_if(particles, [](auto& each) { return !each.IsAlive(); });

    // A frame may cross the end of a round: from 0.9 of 1 second, 0.25 more emit for 0.9 to 1 and
    // then for 0 to 0.15. This comes after the movement above, so new particles start at age 0.
    while (playing && passed > 0) {
        float end = std::min(time + passed, duration);
        passed -= end - time;
        EmitDue(time, end);
        time = end;
        if (time < duration) return;
        time = 0;
        // A round of 0 seconds uses up no time and would keep this loop going forever, so it ends
        // the playing.
        playing = loops && duration > 0;
    }
}

void ParticleSystem::Draw(const View& view) {
    if (particles.empty()) return;
    mat4 matrix = follows ? GetTransform().Matrix() : mat4(1);
    float scale = glm::length(vec3(GetTransform().Matrix()[0]));
    Look common = LookOf(0, GetTransform().Position());
    for (auto& particle : particles) {
        if (!particle.IsAlive()) continue;
        float life = particle.age / particle.startLifetime, size = particle.size * scale * sizeOverLife.Evaluate(life);
        vec3 place = matrix * vec4(particle.position, 1);
        float pixels = view.PixelsPerUnit(place) * size;
        if (pixels <= 0) continue;
        Look look = common;
        look.tint = look.tint * particle.color * colorOverLife.Evaluate(life);
        Rect inner{vec2(0), vec2(1)}, uv = inner;
        const Texture* page = nullptr;
        vec2 shape(1);
        if (sprite) {
            // The longer side becomes 1, so size measures that side: a 200 x 100 sprite gets (1,
            // 0.5).
            shape = sprite->size / std::max(sprite->size.x, sprite->size.y);
            auto piece = sprite->At(pixels / std::max(sprite->size.x, sprite->size.y));
            page = piece.texture, uv = piece.uv, inner = piece.inner;
        }
        float turn = glm::radians(particle.rotation);
        vec3 right = (view.right * std::cos(turn) + view.up * std::sin(turn)) * size * shape.x;
        vec3 up = (view.up * std::cos(turn) - view.right * std::sin(turn)) * size * shape.y;
        // Less a half, the shares of the picture count from its middle, which is where the
        // particle's position lies.
        vec2 from = inner.min - 0.5f, to = inner.max - 0.5f;
        vec3 corners[4] = {place + right * from.x + up * from.y, place + right * from.x + up * to.y,
                           place + right * to.x + up * to.y, place + right * to.x + up * from.y};
        view.Quad(page, look, corners, uv);
    }
}
