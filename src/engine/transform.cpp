/*
 * Works out places late: setters mark a transform and those below it as dirty, and Matrix() builds
 * the world matrix from the parent's when it is asked for. For rectangles the anchored values are
 * the source and position is derived from them through Arrange(), so a parent's new size or pivot
 * reaches its children by the same dirty mark. Sizes aren't kept but worked out at each call.
 */
#include "engine/transform.h"

#include <glm/gtc/matrix_transform.hpp>

#include "engine/object.h"

REFLECTION_TYPE(Transform, Component, position, rotation, scale)
REFLECTION_TYPE(RectTransform, Transform, anchorMin, anchorMax, pivot, at, size)

Transform* Transform::Parent() const {
    auto* parent = GetObject().Parent();
    return parent ? &parent->GetTransform() : nullptr;
}

vec3 Transform::LocalPosition() const {
    Arrange();
    return position;
}

void Transform::SetLocalPosition(vec3 newPosition) {
    // Virtual, so that a rectangle turns the place into its anchored position; otherwise the next
    // Arrange() would undo it.
    PositionSet(newPosition);
    Invalidate();
}

void Transform::SetLocalRotation(quat newRotation) {
    rotation = newRotation;
    Invalidate();
}

void Transform::SetLocalScale(vec3 newScale) {
    scale = newScale;
    Invalidate();
}

void Transform::SetPosition(vec3 newPosition) {
    auto* parent = Parent();
    SetLocalPosition(parent ? parent->ToLocal(newPosition) : newPosition);
}

quat Transform::Rotation() const {
    auto* parent = Parent();
    return parent ? parent->Rotation() * rotation : rotation;
}

void Transform::SetRotation(quat newRotation) {
    auto* parent = Parent();
    SetLocalRotation(parent ? glm::inverse(parent->Rotation()) * newRotation : newRotation);
}

// A clean transform has only clean ones above it, so a dirty one has only dirty ones below.
const mat4& Transform::Matrix() const {
    if (!dirty) return matrix;
    Arrange();
    mat4 local = glm::mat4_cast(rotation);
    // Scaling the columns of the rotation means that a point is scaled first, then turned, then
    // moved.
    local[0] *= scale.x;
    local[1] *= scale.y;
    local[2] *= scale.z;
    local[3] = vec4(position, 1);
    auto* parent = Parent();
    matrix = parent ? parent->Matrix() * local : local;
    dirty = false;
    return matrix;
}

void Transform::Invalidate() {
    if (dirty) return;
    dirty = true;
    for (auto& child : GetObject().ChildList()) child->GetTransform().Invalidate();
}

void RectTransform::SetAnchors(vec2 min, vec2 max) {
    anchorMin = min;
    anchorMax = max;
    Invalidate();
}

void RectTransform::SetPivot(vec2 newPivot) {
    pivot = newPivot;
    Invalidate();
}

void RectTransform::SetAnchoredPosition(vec2 newAt) {
    if (at == newAt) return;
    at = newAt;
    Invalidate();
}

void RectTransform::SetSizeDelta(vec2 newSize) {
    if (size == newSize) return;
    size = newSize;
    Invalidate();
}

vec2 RectTransform::ParentSize() const {
    auto* parent = GetObject().Parent();
    return parent && parent->GetRect() ? parent->GetRect()->Size() : vec2(0);
}

vec2 RectTransform::Size() const {
    // Joined anchors need no parent. Otherwise, under a parent 1000 wide, anchors 0 and 1 with a
    // size of -40 give 960.
    if (anchorMin == anchorMax) return size;
    return ParentSize() * (anchorMax - anchorMin) + size;
}

void RectTransform::SetSize(vec2 newSize) {
    SetSizeDelta(anchorMin == anchorMax ? newSize : newSize - ParentSize() * (anchorMax - anchorMin));
}

vec2 RectTransform::AnchorPoint() const {
    auto* parent = GetObject().Parent();
    if (!parent || !parent->GetRect()) return vec2(0);
    // Under a parent 1000 wide with pivot 0.5, joined anchors at 0 give (0 - 0.5) * 1000 = -500.
    // When the anchors are apart, the own pivot picks the point between them.
    return parent->GetRect()->Size() * (glm::mix(anchorMin, anchorMax, pivot) - parent->GetRect()->Pivot());
}

void RectTransform::Arrange() const { position = vec3(AnchorPoint() + at, position.z); }

void RectTransform::PositionSet(vec3 newPosition) {
    // The reverse of Arrange(), which then arrives at the same x and y. z has no anchored value
    // and lives in position alone.
    at = vec2(newPosition) - AnchorPoint();
    position = newPosition;
}

Rect RectTransform::LocalRect() const {
    // The pivot is the origin: a width of 100 with pivot 0.25 reaches from -25 to 75.
    vec2 whole = Size(), min = -pivot * whole;
    return {min, min + whole};
}

void RectTransform::WorldCorners(vec3 (&corners)[4]) const {
    Rect rect = LocalRect();
    corners[0] = ToWorld(vec3(rect.min, 0));
    corners[1] = ToWorld(vec3(rect.min.x, rect.max.y, 0));
    corners[2] = ToWorld(vec3(rect.max, 0));
    corners[3] = ToWorld(vec3(rect.max.x, rect.min.y, 0));
}

Rect RectTransform::WorldBounds() const {
    vec3 corners[4];
    WorldCorners(corners);
    Rect bounds{vec2(corners[0]), vec2(corners[0])};
    // All four corners count, since in a turned rectangle any of them can be the outermost.
    for (auto& corner : corners) {
        bounds.min = glm::min(bounds.min, vec2(corner));
        bounds.max = glm::max(bounds.max, vec2(corner));
    }
    return bounds;
}

bool RectTransform::ContainsPoint(vec2 world) const {
    auto& matrix = Matrix();
    // Inverts only the x and y part of the matrix and ignores depth. At a scale of 2 the
    // determinant is 4, and an offset of 10 becomes 10 * 2 / 4 = 5. A rectangle scaled to nothing
    // has no inverse and contains no point.
    float determinant = matrix[0].x * matrix[1].y - matrix[1].x * matrix[0].y;
    if (std::abs(determinant) < 1e-9f) return false;
    vec2 offset = world - vec2(matrix[3]);
    vec2 local{(offset.x * matrix[1].y - offset.y * matrix[1].x) / determinant,
               (offset.y * matrix[0].x - offset.x * matrix[0].y) / determinant};
    return LocalRect().Contains(local);
}
