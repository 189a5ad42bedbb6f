/*
 * Places, colours and starts a burst of particles with its sound, then destroys its own object
 * three seconds later.
 */
#include "battle/view/death_particle.h"

#include "app/audio_system.h"
#include "engine/draw/particle_system.h"
#include "engine/motion/tween.h"

REFLECTION_TYPE(DeathParticle, Component, particles, AudioEventName)

void DeathParticle::PlayParticle(vec3 position, Color color) {
    GetTransform().SetPosition(position);
    for (auto& system : particles)
        if (system) system->SetStartColor(color);
    // Every system got the colour above, but just the first is started from here.
    if (!particles.empty() && particles.front()) particles.front()->Play();
    AudioSystem::TriggerEvent(AudioEventName);
    Tween::Wait(this, 3).OnComplete(this, [this] { GetObject().Destroy(); });
}
