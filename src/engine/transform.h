// The place of an object: position, rotation and scale, seen from its parent.
#pragma once

#include "engine/component.h"

class Transform : public Component {
public:
    REFLECTED_TYPE(Transform)

    vec3 LocalPosition() const;
    void SetLocalPosition(vec3 position);
    quat LocalRotation() const { return rotation; }
    void SetLocalRotation(quat rotation);
    vec3 LocalScale() const { return scale; }
    void SetLocalScale(vec3 scale);
    void SetLocalScale(float scale) { SetLocalScale(vec3(scale)); }

    // In the world.
    vec3 Position() const { return vec3(Matrix()[3]); }
    void SetPosition(vec3 position);
    quat Rotation() const;
    void SetRotation(quat rotation);
    vec3 Up() const { return Rotation() * vec3(0, 1, 0); }
    vec3 Right() const { return Rotation() * vec3(1, 0, 0); }
    vec3 Forward() const { return Rotation() * vec3(0, 0, 1); }

    const mat4& Matrix() const; // from here to the world
    vec3 ToWorld(vec3 local) const { return vec3(Matrix() * vec4(local, 1)); }
    vec3 ToLocal(vec3 world) const { return vec3(glm::inverse(Matrix()) * vec4(world, 1)); }

    void Changed() override { Invalidate(); }
    void Invalidate(); // the place or size of this and of all below it is worked out anew when asked for

protected:
    friend class RectTransform;
    virtual void Arrange() const {} // brings position up to date
    virtual void PositionSet(vec3 newPosition) { position = newPosition; }
    Transform* Parent() const;

    mutable vec3 position{0};
    quat rotation{1, 0, 0, 0};
    vec3 scale{1};

private:
    mutable mat4 matrix{1};
    mutable bool dirty = true;
};

// The place of an interface object: a rectangle that hangs on four anchors of its parent's.
// One unit is one of the 1080 x 1920 reference screen; y points up.
class RectTransform : public Transform {
public:
    // anchorMin and anchorMax are shares of the parent's rectangle, pivot one of its own.
    // at: from the anchors to the pivot. size: added to the distance of the anchors.
    REFLECTED_TYPE(RectTransform)

    vec2 AnchorMin() const { return anchorMin; }
    vec2 AnchorMax() const { return anchorMax; }
    void SetAnchors(vec2 min, vec2 max);
    vec2 Pivot() const { return pivot; }
    void SetPivot(vec2 pivot);
    vec2 AnchoredPosition() const { return at; }
    void SetAnchoredPosition(vec2 at);
    vec2 SizeDelta() const { return size; }
    void SetSizeDelta(vec2 size);

    vec2 Size() const; // as it stands
    void SetSize(vec2 size);
    void SetWidth(float width) { SetSize({width, Size().y}); }
    void SetHeight(float height) { SetSize({Size().x, height}); }
    Rect LocalRect() const; // seen from the pivot
    Rect WorldBounds() const;
    void WorldCorners(vec3 (&corners)[4]) const; // lower left, upper left, upper right, lower right
    bool ContainsPoint(vec2 world) const;

protected:
    void Arrange() const override;
    void PositionSet(vec3 newPosition) override;

private:
    vec2 AnchorPoint() const; // of the pivot, seen from the parent's pivot
    vec2 ParentSize() const;

    vec2 anchorMin{0.5f}, anchorMax{0.5f}, pivot{0.5f}, at{0}, size{100};
};
