// Rays, the shapes that they hit, and what else there is to ask about a shape.
#pragma once

#include <limits>
#include <optional>

#include "engine/object.h"

struct Ray {
    vec3 origin{0}, direction{0, 0, 1}; // of length 1

    vec3 At(float distance) const { return origin + direction * distance; }
};

struct Plane {
    vec3 normal{0, 1, 0};
    float offset = 0; // from the origin, along the normal

    static Plane Through(vec3 point, vec3 normal) { return {normal, glm::dot(point, normal)}; }
    std::optional<float> Hit(const Ray& ray) const; // how far along the ray
};

// A box along the axes of the world.
struct Bounds {
    vec3 min{0}, max{0};

    vec3 Center() const { return (min + max) * 0.5f; }
    vec3 Size() const { return max - min; }
    bool Contains(vec3 point) const;
    vec3 ClosestPoint(vec3 point) const { return glm::clamp(point, min, max); }
    std::optional<float> Hit(const Ray& ray) const; // none for a ray that starts inside
};

// A shape that rays hit, in the layer of its object. None of them is hit from inside.
class Collider : public Component {
public:
    REFLECTED(Collider)
    ~Collider() override { Collider::OnDisable(); } // a killed game tells nobody

    virtual std::optional<float> Hit(const Ray& ray) const = 0;
    virtual Bounds GetBounds() const = 0;

protected:
    void OnEnable() override;
    void OnDisable() override;
};

class BoxCollider : public Collider {
public:
    REFLECTED_TYPE(BoxCollider)
    vec3 center{0}, size{1};

    std::optional<float> Hit(const Ray& ray) const override;
    Bounds GetBounds() const override;
};

class SphereCollider : public Collider {
public:
    REFLECTED_TYPE(SphereCollider)
    vec3 center{0};
    float radius = 0.5f;

    std::optional<float> Hit(const Ray& ray) const override;
    Bounds GetBounds() const override;
};

class Rays {
public:
    struct Hit {
        Collider* collider = nullptr;
        float distance = 0;
        vec3 point{0};
    };
    // The nearest first. "longest" is how far the ray reaches.
    static std::vector<Hit> All(const Ray& ray, uint32_t layers = Layers::All,
                                float longest = std::numeric_limits<float>::infinity());
    static std::optional<Hit> First(const Ray& ray, uint32_t layers = Layers::All,
                                    float longest = std::numeric_limits<float>::infinity());
};
