#include "engine/rays.h"

REFLECTION(Collider, Component)
REFLECTION_TYPE(BoxCollider, Collider, center, size)
REFLECTION_TYPE(SphereCollider, Collider, center, radius)
REFLECTION_TYPE(CapsuleCollider, Collider, center, radius, height)
REFLECTION_TYPE(MeshCollider, Collider, points, triangles)

namespace {

std::vector<Collider*> colliders; // that are active

// An object's place with its scale apart, so that lengths in it are lengths in the world.
struct Place {
    vec3 origin, scale;
    glm::mat3 axes;

    Place(const Transform& transform, vec3 center) : origin(transform.ToWorld(center)) {
        auto& matrix = transform.Matrix();
        for (int i = 0; i < 3; i++) {
            scale[i] = std::max(1e-6f, glm::length(vec3(matrix[i])));
            axes[i] = vec3(matrix[i]) / scale[i];
        }
    }
    vec3 Inwards(vec3 point) const { return (point - origin) * axes; } // the transpose turns back
    vec3 Outwards(vec3 point) const { return axes * point + origin; }
    Ray Inwards(const Ray& ray) const { return {Inwards(ray.origin), ray.direction * axes}; }
};

std::optional<float> HitSphere(const Ray& ray, vec3 center, float radius) {
    vec3 offset = ray.origin - center;
    float along = glm::dot(offset, ray.direction), outside = glm::dot(offset, offset) - radius * radius;
    float root = along * along - outside;
    if (outside < 0 || along > 0 || root < 0) return {};
    return -along - std::sqrt(root);
}

// As far as one goes from a segment's start to be nearest to the point: 0 to 1.
float ShareOn(vec3 from, vec3 to, vec3 point) {
    vec3 way = to - from;
    float length = glm::dot(way, way);
    return length > 0 ? std::clamp(glm::dot(point - from, way) / length, 0.f, 1.f) : 0;
}

vec3 ClosestOnTriangle(vec3 a, vec3 b, vec3 c, vec3 point) {
    vec3 normal = glm::cross(b - a, c - a);
    float area = glm::dot(normal, normal);
    if (area > 0) {
        vec3 flat = point - normal * (glm::dot(point - a, normal) / area);
        auto inside = [&](vec3 from, vec3 to) { return glm::dot(glm::cross(to - from, flat - from), normal) >= 0; };
        if (inside(a, b) && inside(b, c) && inside(c, a)) return flat;
    }
    vec3 best = a;
    for (auto& [from, to] : {std::pair{a, b}, {b, c}, {c, a}}) {
        vec3 near = glm::mix(from, to, ShareOn(from, to, point));
        if (glm::distance(near, point) < glm::distance(best, point)) best = near;
    }
    return best;
}

std::optional<float> HitTriangle(const Ray& ray, vec3 a, vec3 b, vec3 c) {
    vec3 toB = b - a, toC = c - a, across = glm::cross(ray.direction, toC);
    float determinant = glm::dot(toB, across);
    if (std::abs(determinant) < 1e-12f) return {};
    vec3 offset = ray.origin - a, turned = glm::cross(offset, toB);
    float u = glm::dot(offset, across) / determinant, v = glm::dot(ray.direction, turned) / determinant;
    float distance = glm::dot(toC, turned) / determinant;
    if (u < 0 || v < 0 || u + v > 1 || distance < 0) return {};
    return distance;
}

} // namespace

std::optional<float> Plane::Hit(const Ray& ray) const {
    float speed = glm::dot(ray.direction, normal);
    if (std::abs(speed) < 1e-9f) return {};
    float distance = (offset - glm::dot(ray.origin, normal)) / speed;
    if (distance < 0) return {};
    return distance;
}

bool Bounds::Contains(vec3 point) const { return ClosestPoint(point) == point; }

bool Bounds::Overlaps(const Bounds& other) const {
    return glm::all(glm::lessThanEqual(min, other.max)) && glm::all(glm::lessThanEqual(other.min, max));
}

void Bounds::Include(vec3 point) {
    min = glm::min(min, point);
    max = glm::max(max, point);
}

std::optional<float> Bounds::Hit(const Ray& ray) const {
    float enter = -std::numeric_limits<float>::infinity(), leave = -enter;
    for (int i = 0; i < 3; i++) {
        if (ray.direction[i] == 0) {
            if (ray.origin[i] < min[i] || ray.origin[i] > max[i]) return {};
            continue;
        }
        float one = (min[i] - ray.origin[i]) / ray.direction[i], other = (max[i] - ray.origin[i]) / ray.direction[i];
        enter = std::max(enter, std::min(one, other));
        leave = std::min(leave, std::max(one, other));
    }
    if (enter < 0 || enter > leave) return {};
    return enter;
}

void Collider::OnEnable() { colliders.push_back(this); }
void Collider::OnDisable() { std::erase(colliders, this); }

std::optional<float> BoxCollider::Hit(const Ray& ray) const {
    Place place(GetTransform(), center);
    vec3 half = size * place.scale * 0.5f;
    return Bounds{-half, half}.Hit(place.Inwards(ray));
}

vec3 BoxCollider::ClosestPoint(vec3 point) const {
    Place place(GetTransform(), center);
    vec3 half = size * place.scale * 0.5f;
    return place.Outwards(glm::clamp(place.Inwards(point), -half, half));
}

Bounds BoxCollider::GetBounds() const {
    Place place(GetTransform(), center);
    vec3 half = size * place.scale * 0.5f;
    vec3 reach = glm::abs(place.axes[0]) * half.x + glm::abs(place.axes[1]) * half.y + glm::abs(place.axes[2]) * half.z;
    return {place.origin - reach, place.origin + reach};
}

static float Widest(vec3 scale) { return std::max({scale.x, scale.y, scale.z}); }

std::optional<float> SphereCollider::Hit(const Ray& ray) const {
    Place place(GetTransform(), center);
    return HitSphere(ray, place.origin, radius * Widest(place.scale));
}

vec3 SphereCollider::ClosestPoint(vec3 point) const {
    Place place(GetTransform(), center);
    vec3 away = point - place.origin;
    float distance = glm::length(away), reach = radius * Widest(place.scale);
    return distance <= reach ? point : place.origin + away * (reach / distance);
}

Bounds SphereCollider::GetBounds() const {
    Place place(GetTransform(), center);
    vec3 reach(radius * Widest(place.scale));
    return {place.origin - reach, place.origin + reach};
}

namespace {
struct Stick {
    vec3 from, to;
    float radius;

    explicit Stick(const CapsuleCollider& capsule) {
        Place place(capsule.GetTransform(), capsule.center);
        radius = capsule.radius * std::max(place.scale.x, place.scale.z);
        vec3 half = place.axes[1] * std::max(0.f, capsule.height * place.scale.y * 0.5f - radius);
        from = place.origin - half, to = place.origin + half;
    }
};
} // namespace

std::optional<float> CapsuleCollider::Hit(const Ray& ray) const {
    Stick stick(*this);
    if (glm::distance(glm::mix(stick.from, stick.to, ShareOn(stick.from, stick.to, ray.origin)), ray.origin) <
        stick.radius)
        return {};
    std::optional<float> nearest;
    auto take = [&](std::optional<float> hit) {
        if (hit && (!nearest || *hit < *nearest)) nearest = hit;
    };
    take(HitSphere(ray, stick.from, stick.radius));
    take(HitSphere(ray, stick.to, stick.radius));
    // The wall between the ends: what is left without the parts along the stick.
    vec3 way = stick.to - stick.from;
    float length = glm::length(way);
    if (length <= 0) return nearest;
    way /= length;
    vec3 offset = ray.origin - stick.from;
    vec3 across = ray.direction - way * glm::dot(ray.direction, way), aside = offset - way * glm::dot(offset, way);
    float a = glm::dot(across, across), b = glm::dot(across, aside);
    float c = glm::dot(aside, aside) - stick.radius * stick.radius, root = b * b - a * c;
    if (a < 1e-12f || root < 0) return nearest;
    float distance = (-b - std::sqrt(root)) / a, height = glm::dot(ray.At(distance) - stick.from, way);
    if (distance >= 0 && height >= 0 && height <= length) take(distance);
    return nearest;
}

vec3 CapsuleCollider::ClosestPoint(vec3 point) const {
    Stick stick(*this);
    vec3 inside = glm::mix(stick.from, stick.to, ShareOn(stick.from, stick.to, point)), away = point - inside;
    float distance = glm::length(away);
    return distance <= stick.radius ? point : inside + away * (stick.radius / distance);
}

Bounds CapsuleCollider::GetBounds() const {
    Stick stick(*this);
    return {glm::min(stick.from, stick.to) - stick.radius, glm::max(stick.from, stick.to) + stick.radius};
}

template <class Call> void MeshCollider::ForEachTriangle(Call&& call) const {
    auto& transform = GetTransform();
    auto corner = [&](int index) { return transform.ToWorld(points.at(size_t(index))); };
    if (triangles.empty())
        for (int i = 2; i < int(points.size()); i++) call(corner(0), corner(i - 1), corner(i));
    for (size_t i = 2; i < triangles.size(); i += 3)
        call(corner(triangles[i - 2]), corner(triangles[i - 1]), corner(triangles[i]));
}

std::optional<float> MeshCollider::Hit(const Ray& ray) const {
    std::optional<float> nearest;
    ForEachTriangle([&](vec3 a, vec3 b, vec3 c) {
        auto hit = HitTriangle(ray, a, b, c);
        if (hit && (!nearest || *hit < *nearest)) nearest = hit;
    });
    return nearest;
}

vec3 MeshCollider::ClosestPoint(vec3 point) const {
    vec3 best = GetTransform().Position();
    float least = std::numeric_limits<float>::infinity();
    ForEachTriangle([&](vec3 a, vec3 b, vec3 c) {
        vec3 near = ClosestOnTriangle(a, b, c, point);
        if (glm::distance(near, point) >= least) return;
        least = glm::distance(near, point);
        best = near;
    });
    return best;
}

Bounds MeshCollider::GetBounds() const {
    if (points.empty()) return {GetTransform().Position(), GetTransform().Position()};
    vec3 first = GetTransform().ToWorld(points[0]);
    Bounds bounds{first, first};
    for (auto& point : points) bounds.Include(GetTransform().ToWorld(point));
    return bounds;
}

std::vector<Rays::Hit> Rays::All(const Ray& ray, uint32_t layers, float longest) {
    std::vector<Hit> hits;
    for (auto* collider : colliders) {
        if (!(Layers::Mask(collider->GetObject().layer) & layers)) continue;
        auto distance = collider->Hit(ray);
        if (distance && *distance <= longest) hits.push_back({collider, *distance, ray.At(*distance)});
    }
    std::stable_sort(hits.begin(), hits.end(), [](auto& a, auto& b) { return a.distance < b.distance; });
    return hits;
}

std::optional<Rays::Hit> Rays::First(const Ray& ray, uint32_t layers, float longest) {
    auto hits = All(ray, layers, longest);
    if (hits.empty()) return {};
    return hits.front();
}
