// ParticleSystem: emits and draws many small pictures, such as sparks or smoke.
#pragma once

#include "engine/draw/renderer.h"
#include "engine/motion/curve.h"

// A number drawn anew for each particle: 5, or [3, 5].
struct Range {
    float min = 0, max = 0;

    Range() = default;
    Range(float value) : min(value), max(value) {}
    Range(float min, float max) : min(min), max(max) {}
    float Draw() const;
};
void ReadCustom(const Json& json, Range& value, JsonForm form);
void WriteCustom(const Range& value, std::string& out, JsonForm form);

struct Particle {
    vec3 position{0}, velocity{0}; // in the world, unless the system's particles follow it
    float startLifetime = 1;       // in seconds; one that is set to 0 is dead
    float age = 0;
    float size = 1;
    float rotation = 0, spin = 0; // degrees, and degrees a second
    Color color;

    bool IsAlive() const { return age < startLifetime; }
};

enum class EmitterShape { Point, Circle, Sphere, Cone, Box };
REFLECT_ENUM(EmitterShape, Point, Circle, Sphere, Cone, Box)

class ParticleSystem : public Renderer {
public:
    struct Burst {
        float time = 0;
        Range count{10};
        REFLECTED(Burst)
    };
    REFLECTED_TYPE(ParticleSystem)
    REFLECT_METHODS(Play, Stop, Clear)

    SpriteRef sprite;
    float duration = 1; // of a round of emission
    bool loops = true;
    bool playsAtOnce = true; // whenever it is shown
    float rate = 10;         // particles a second
    std::vector<Burst> bursts;

    Range startLifetime{1}, startSpeed{1}, startSize{1}, startRotation{0}, spin{0};
    Color startColor;
    float gravity = 0; // downwards, a second squared
    float drag = 0;    // how much of its speed a particle loses, a second

    // Where particles start and where they go: outwards from a point, a circle's rim (in the object's
    // own plane) or a ball; upwards within a cone's angle, or out of a box.
    EmitterShape shape = EmitterShape::Cone;
    float radius = 0;
    vec3 box{1};
    float angle = 25;

    AnimationCurve sizeOverLife = AnimationCurve({{0, 1, 0, 0}}); // factors
    Gradient colorOverLife;
    bool follows = false; // the particles move with the object
    int most = 1000;

    static inline float density = 1; // how much of what they should emit all systems do

    void Play(); // with the systems below it, as Stop and Clear
    void Stop(); // what lives goes on
    void Clear();
    bool IsPlaying() const { return playing; }
    void SetStartColor(Color color); // also of the systems below
    void Emit(int count);
    std::vector<Particle>& Particles() { return particles; } // dead ones are gone after the next frame

    void Draw(const View& view) override;

protected:
    void OnEnable() override;
    void Update() override;

private:
    void EmitDue(float from, float to); // in seconds of the round

    std::vector<Particle> particles;
    float time = 0; // in the round
    float owed = 0; // parts of a particle
    bool playing = false;
};
