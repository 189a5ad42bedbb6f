// The burst of particles when a Character dies.
#pragma once

#include "engine/object.h"

class ParticleSystem;

class DeathParticle : public Component {
public:
    REFLECTED_TYPE(DeathParticle)

    void PlayParticle(vec3 position, Color color); // and it is gone soon after

private:
    std::vector<Ref<ParticleSystem>> particles;
    std::string AudioEventName = "OnDeath";
};
