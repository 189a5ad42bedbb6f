/*
 * Sends particles one by one from a start to a target along a bulging way and tells of their
 * arrival. PlayParticle takes a free system from the pool and adds a flight; FixedUpdate moves
 * each flight on through Advance, which emits, steers and removes particles, and Arrive tells the
 * listeners. A system counts as free as soon as no flight in the list refers to it. ClearPool
 * destroys the systems when a scene is unloaded, and flights that find theirs gone end without a
 * word.
 */
#include "app/particle_ui_manager.h"

#include "app/popup_manager.h"
#include "app/scene_transition_manager.h"
#include "core/game_manager.h"
#include "engine/draw/particle_system.h"
#include "engine/log.h"
#include "engine/random.h"
#include "engine/ui/canvas.h"

REFLECTION_TYPE(ParticleUIManager, Component)

namespace {

// A way of almost no length gives zero instead of a division by zero.
vec3 DirectionOf(vec3 way) {
    float length = glm::length(way);
    return length > 0.00001f ? way / length : vec3(0);
}

} // namespace

// Takes one step along the straight way and returns that point pushed aside by the bulge; progress
// gets the point without it. With a way of 100, a speed of 50 and 0.02 seconds, a particle at 40
// goes on to 41, and the arc is read at 0.41.
vec3 ParticleUISystem::Steer(vec3 particle, float seconds, Bulge bulge, vec3* progress) const {
    vec3 target = targetPos->Position(), way = target - startPos, along = DirectionOf(way);
    // Back to the straight way first: so the bulge never adds up.
    vec3 nearest = startPos + along * std::clamp(glm::dot(particle - startPos, along), 0.f, glm::length(way));
    vec3 left = target - nearest;
    // Without a speed the step has no limit, so the particle arrives at once rather than never.
    float step = speed > 0 ? speed * seconds : std::numeric_limits<float>::max();
    // The last step lands on the target itself and can't overshoot it.
    vec3 next = glm::length(left) <= step ? target : nearest + DirectionOf(left) * step;
    if (progress) *progress = next;

    // The direction turned by a quarter in the plane of the screen; side chooses left or right. At
    // the target it is zero, and so is the bulge.
    vec3 ahead = DirectionOf(target - next), sideways = vec3(-ahead.y, ahead.x, 0) * bulge.side;
    // The distance was measured at the start, so a target that has moved away since can bring the
    // share above 1.
    float share = travelDist > 0 ? glm::length(next - startPos) / travelDist : 1;
    return next + DirectionOf(sideways) * arc.Evaluate(share) * maxArcHeight * bulge.height;
}

void ParticleUIManager::Start() {
    if (auto* game = GameManager::Instance(); game && game->sceneTrantitionManager)
        game->sceneTrantitionManager->OnSceneUnloadedEv.Add(this, &ParticleUIManager::ClearPool);
}

// One that no flight uses, or a new one.
ParticleSystem& ParticleUIManager::TakeSystem(const TemplateRef& particles) {
    auto& pool = particlesPool[particles.path];
    // Systems destroyed elsewhere leave empty references, which must be gone before one is picked
    // and dereferenced.
    std::erase(pool, nullptr);
    auto isFree = [this](auto& system) {
        return std::none_of(flights.begin(), flights.end(), [&](auto& flight) { return flight->system == system; });
    };
    auto found = std::find_if(pool.begin(), pool.end(), isFree);
    if (found != pool.end()) return **found;
    auto* popups = PopupManager::Instance();
    auto* canvas = popups ? popups->PopupCanvas() : nullptr;
    auto* system = particles.Instantiate<ParticleSystem>(canvas ? &canvas->GetObject() : nullptr);
    system->Stop(); // they come one by one
    pool.push_back(system);
    return *system;
}

void ParticleUIManager::PlayParticle(const TemplateRef& particles, const RectTransform& start, RectTransform& target,
                                     const AnimationCurve& arc, float maxArcHeight, int count,
                                     ParticleUICancellationToken* token, std::function<void()> onReach) {
    auto& system = TakeSystem(particles);
    system.GetObject().SetAsLast();
    system.GetTransform().SetPosition(start.Position());
    auto flight = std::make_shared<ParticleUISystem>();
    flight->system = &system;
    flight->startPos = start.Position();
    flight->targetPos = &target;
    flight->travelDist = glm::length(target.Position() - start.Position());
    // Drawn once, so that all particles of the flight keep the same pace.
    flight->speed = system.startSpeed.Draw();
    flight->arc = arc;
    flight->maxArcHeight = maxArcHeight;
    flight->currentCount = count;
    flight->OnReach = std::move(onReach);
    if (token) token->flight = flight;
    flights.push_back(std::move(flight));
}

void ParticleUIManager::FixedUpdate() {
    // Who is told of an arrival may start another flight.
    for (auto& flight : std::vector(flights)) {
        if (flight->system && Advance(*flight)) continue;
        // Taken out before the event, so that a listener who starts another flight finds this
        // system free.
        std::erase(flights, flight);
        if (flight->system) ParticlesFinished.Raise(); // else its scene is gone
    }
}

bool ParticleUIManager::Advance(ParticleUISystem& flight) {
    auto& system = *flight.system;
    // A cancelled flight, or one whose target is gone, drops its particles without an arrival;
    // FixedUpdate still raises ParticlesFinished for it.
    if (flight.cancelled || !flight.targetPos) {
        system.Clear();
        return false;
    }
    auto& particles = system.Particles();
    flight.spawnTime -= Clock::fixedStep;
    if (flight.currentCount > 0 && flight.spawnTime <= 0) {
        system.Emit(1);
        // Steer alone moves the particle; a velocity of its own would carry it off the way.
        particles.back().velocity = vec3(0);
        particles.back().startLifetime = std::numeric_limits<float>::max(); // until it arrives
        // Entry i belongs to particle i, so both lists have to grow and shrink together.
        flight.bulges.push_back({Chance::Range(0, 2) ? 1.f : -1.f, Chance::Range(0.f, 1.f)});
        flight.currentCount--;
        // At a rate of 10 the next one follows after 0.1 seconds, though never more than one in a
        // fixed step.
        flight.spawnTime = 1 / system.rate;
    }
    int arrived = 0;
    for (size_t i = 0; i < particles.size();) {
        vec3 progress;
        particles[i].position = flight.Steer(particles[i].position, Clock::fixedStep, flight.bulges[i], &progress);
        // Judged by the point on the straight way, not by the position with the bulge. After a
        // removal i stays, as the next particle has moved into its place.
        if (glm::length(progress - flight.targetPos->Position()) >= 0.00001f) {
            i++;
            continue;
        }
        particles.erase(particles.begin() + long(i));
        flight.bulges.erase(flight.bulges.begin() + long(i));
        arrived++;
    }
    // Told only after the loop, so that nothing a listener does can upset the indexes in it.
    for (; arrived > 0; arrived--) Arrive(flight);
    return flight.currentCount > 0 || !particles.empty();
}

void ParticleUIManager::Arrive(ParticleUISystem& flight) {
    Log::Guard("arrival of particles at " + flight.targetPos->GetObject().Path(), [&] {
        // Emptied before the call: only the first arrival of a flight runs it, while
        // ParticleReached is meant for the later ones too.
        if (auto reached = std::exchange(flight.OnReach, nullptr)) reached();
        ParticleReached.Raise(flight.targetPos.Get());
    });
}

void ParticleUIManager::ClearPool() {
    for (auto& [path, systems] : particlesPool)
        for (auto& system : systems)
            if (system) system->GetObject().Destroy();
    particlesPool.clear();
}
