// Coins, experience and resources that fly over the interface, from where they were won to where they are counted.
#pragma once

#include "engine/motion/curve.h"
#include "engine/object.h"

class ParticleSystem;

// Kept by whoever may have to end a flight early.
class ParticleUICancellationToken {
public:
    void CancelParticle(); // the particles are gone with the next step; nothing before a flight has begun

private:
    friend class ParticleUIManager;
    Ref<ParticleSystem> particleSystem;
    std::weak_ptr<bool> cancelled; // of the flight
};

class ParticleUIManager : public Component {
public:
    REFLECTED_TYPE(ParticleUIManager)

    static constexpr int MAX_PARTICLES = 30; // what a caller should ask for at most

    Event<RectTransform*> ParticleReached; // for each one that arrives
    Event<> ParticlesFinished;             // a flight has ended, or was ended

    // arc: the height of the way, up to maxArcHeight, by how much of it lies behind. onReach comes once, with the
    // first one that arrives.
    void PlayParticle(const TemplateRef& particles, RectTransform& start, RectTransform& target,
                      const AnimationCurve& arc, float maxArcHeight, int count,
                      ParticleUICancellationToken* token = nullptr, std::function<void()> onReach = nullptr);
    void ClearPool(); // when a scene goes

protected:
    void Start() override;
    void FixedUpdate() override;

private:
    struct Flight;
    std::vector<std::shared_ptr<Flight>> flights;                 // in progress
    std::map<std::string, std::vector<Ref<ParticleSystem>>> pool; // all systems by their templates
};
