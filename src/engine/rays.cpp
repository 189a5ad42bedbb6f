/*
 * Finds the colliders that a ray meets. A collider is in one shared list while it is enabled;
 * Rays::All filters that list by layer, asks each remaining shape for its distance and sorts the
 * hits. Shapes apply their scale to their own size and not to the ray, so distances stay lengths
 * in the world. Rays need a direction of length 1.
 */
#include "engine/rays.h"

REFLECTION(Collider, Component)
REFLECTION_TYPE(BoxCollider, Collider, center, size)
REFLECTION_TYPE(SphereCollider, Collider, center, radius)

namespace {

// Not owned. A collider must leave before it dies, which its destructor sees to.
std::vector<Collider*> colliders; // that are active

// An object's place with its scale apart, so that lengths in it are lengths in the world.
struct Place {
    vec3 origin, scale;
    glm::mat3 axes;

    Place(const Transform& transform, vec3 center) : origin(transform.ToWorld(center)) {
        auto& matrix = transform.Matrix();
        for (int i = 0; i < 3; i++) {
            // The length of a matrix column is the scale along that axis. The lower limit keeps
            // the division below from dividing by zero for an object scaled flat.
            scale[i] = std::max(1e-6f, glm::length(vec3(matrix[i])));
            axes[i] = vec3(matrix[i]) / scale[i];
        }
    }
    vec3 Inwards(vec3 point) const { return (point - origin) * axes; } // the transpose turns back
    // The direction is turned but not moved, and keeps its length.
    Ray Inwards(const Ray& ray) const { return {Inwards(ray.origin), ray.direction * axes}; }
};

// Solves the quadratic equation for the nearer crossing. From (0, 0, -5) along z to a sphere of
// radius 1 at the origin, along is -5, outside 24 and root 1, so the distance is 5 - 1 = 4.
std::optional<float> HitSphere(const Ray& ray, vec3 center, float radius) {
    vec3 offset = ray.origin - center;
    float along = glm::dot(offset, ray.direction), outside = glm::dot(offset, offset) - radius * radius;
    float root = along * along - outside;
    // In this order: the ray starts inside, it points away from the centre, it passes by.
    if (outside < 0 || along > 0 || root < 0) return {};
    return -along - std::sqrt(root);
}

} // namespace

std::optional<float> Plane::Hit(const Ray& ray) const {
    float speed = glm::dot(ray.direction, normal);
    // A ray along the plane would divide by almost zero.
    if (std::abs(speed) < 1e-9f) return {};
    float distance = (offset - glm::dot(ray.origin, normal)) / speed;
    if (distance < 0) return {};
    return distance;
}

// Clamping leaves a point as it is when it is inside or on the border, so the border counts.
bool Bounds::Contains(vec3 point) const { return ClosestPoint(point) == point; }

// Cuts the ray down to the stretch between both sides on each axis. A box from -1 to 1 seen from z
// = -5 gives enter 4 and leave 6.
std::optional<float> Bounds::Hit(const Ray& ray) const {
    float enter = -std::numeric_limits<float>::infinity(), leave = -enter;
    for (int i = 0; i < 3; i++) {
        // Dividing by zero would give NaN for an origin right on a side.
        if (ray.direction[i] == 0) {
            if (ray.origin[i] < min[i] || ray.origin[i] > max[i]) return {};
            continue;
        }
        float one = (min[i] - ray.origin[i]) / ray.direction[i], other = (max[i] - ray.origin[i]) / ray.direction[i];
        enter = std::max(enter, std::min(one, other));
        leave = std::min(leave, std::max(one, other));
    }
    // A negative enter means that the ray starts inside or that the box is behind it.
    if (enter < 0 || enter > leave) return {};
    return enter;
}

void Collider::OnEnable() { colliders.push_back(this); }
// Does nothing when the collider isn't in the list, so the destructor may call it after a regular
// disable.
void Collider::OnDisable() { std::erase(colliders, this); }

std::optional<float> BoxCollider::Hit(const Ray& ray) const {
    Place place(GetTransform(), center);
    vec3 half = size * place.scale * 0.5f;
    return Bounds{-half, half}.Hit(place.Inwards(ray));
}

Bounds BoxCollider::GetBounds() const {
    Place place(GetTransform(), center);
    vec3 half = size * place.scale * 0.5f;
    // Adds up how far each turned half edge extends along the world's axes. A cube with halves of
    // 1, turned by 45 degrees about y, reaches about 1.41 in x and z.
    vec3 reach = glm::abs(place.axes[0]) * half.x + glm::abs(place.axes[1]) * half.y + glm::abs(place.axes[2]) * half.z;
    return {place.origin - reach, place.origin + reach};
}

// A sphere stays round under an uneven scale: radius 0.5 with scale (1, 3, 2) becomes 1.5.
static float Widest(vec3 scale) { return std::max({scale.x, scale.y, scale.z}); }

std::optional<float> SphereCollider::Hit(const Ray& ray) const {
    Place place(GetTransform(), center);
    return HitSphere(ray, place.origin, radius * Widest(place.scale));
}

Bounds SphereCollider::GetBounds() const {
    Place place(GetTransform(), center);
    vec3 reach(radius * Widest(place.scale));
    return {place.origin - reach, place.origin + reach};
}

std::vector<Rays::Hit> Rays::All(const Ray& ray, uint32_t layers, float longest) {
    std::vector<Hit> hits;
    for (auto* collider : colliders) {
        if (!(Layers::Mask(collider->GetObject().layer) & layers)) continue;
        auto distance = collider->Hit(ray);
        if (distance && *distance <= longest) hits.push_back({collider, *distance, ray.At(*distance)});
    }
    // Stable, so hits at the same distance stay in the order in which their colliders were
    // enabled.
    std::stable_sort(hits.begin(), hits.end(), [](auto& a, auto& b) { return a.distance < b.distance; });
    return hits;
}

std::optional<Rays::Hit> Rays::First(const Ray& ray, uint32_t layers, float longest) {
    auto hits = All(ray, layers, longest);
    if (hits.empty()) return {};
    return hits.front();
}
