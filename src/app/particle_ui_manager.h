// Coins, experience and resources that fly over the interface, from where they were won to where they are counted.
#pragma once

#include "engine/motion/curve.h"
#include "engine/object.h"

class ParticleSystem;

// One flight. All of its particles take the same way, each bulging to its own side.
struct ParticleUISystem {
    Ref<ParticleSystem> system;
    vec3 startPos{0};
    Ref<RectTransform> targetPos; // may move meanwhile
    float travelDist = 0;
    float speed = 0; // units a second
    AnimationCurve arc;
    float maxArcHeight = 0;

    struct Bulge {
        float side = 1;   // or -1
        float height = 1; // its share of the arc's
    };
    std::vector<Bulge> bulges; // of the particles in the air, in their order

    int currentCount = 0; // still to be emitted
    float spawnTime = 0;  // until the next one is
    std::function<void()> OnReach;
    bool cancelled = false;

    // Where a particle is some time later; progress: the point of the straight way beside which it flies.
    vec3 Steer(vec3 particle, float seconds, Bulge bulge, vec3* progress = nullptr) const;
};

// Kept by whoever may have to end a flight early.
class ParticleUICancellationToken {
public:
    void CancelParticle() { // its particles are gone with the next step
        if (auto bound = flight.lock()) bound->cancelled = true;
    }

private:
    friend class ParticleUIManager;
    std::weak_ptr<ParticleUISystem> flight;
};

class ParticleUIManager : public Component {
public:
    REFLECTED_TYPE(ParticleUIManager)

    static constexpr int MAX_PARTICLES = 30; // what a caller should ask for at most

    Event<RectTransform*> ParticleReached; // for each one that arrives
    Event<> ParticlesFinished;             // a flight has ended, or was ended; nobody listens yet

    // arc: how far the way bulges, up to maxArcHeight, by how much of it lies behind. onReach comes once, with the
    // first one that arrives.
    void PlayParticle(const TemplateRef& particles, const RectTransform& start, RectTransform& target,
                      const AnimationCurve& arc, float maxArcHeight, int count,
                      ParticleUICancellationToken* token = nullptr, std::function<void()> onReach = nullptr);
    void ClearPool(); // when a scene goes

protected:
    void Start() override;
    void FixedUpdate() override;

private:
    ParticleSystem& TakeSystem(const TemplateRef& particles);
    bool Advance(ParticleUISystem& flight); // answers whether it goes on
    void Arrive(ParticleUISystem& flight);

    std::vector<std::shared_ptr<ParticleUISystem>> flights;
    std::map<std::string, std::vector<Ref<ParticleSystem>>> particlesPool; // by template; those in use, too
};
