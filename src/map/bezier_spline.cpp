/*
 * Turns a share of the whole way into one curve and a place on it, then evaluates that curve in
 * world space.
 */
#include "map/bezier_spline.h"

#include "engine/motion/spline.h"

REFLECTION_TYPE(BezierSpline, Component, points)

BezierSpline::Place BezierSpline::Find(float t) const {
    // Callers make sure of four points first, as the size of an empty list would wrap around. With
    // seven points, 0.75 becomes 1.5: the second curve, from points[3], at 0.5.
    size_t curves = (points.size() - 1) / 3;
    // The end belongs to the last curve; the division below would pick one behind it.
    if (t >= 1) return {(curves - 1) * 3, 1};
    t = std::max(t, 0.f) * float(curves);
    auto curve = size_t(t);
    return {curve * 3, t - float(curve)};
}

vec3 BezierSpline::GetPoint(float t) const {
    if (points.size() < 4) return GetTransform().Position();
    auto [i, local] = Find(t);
    return GetTransform().ToWorld(BezierPoint(points[i], points[i + 1], points[i + 2], points[i + 3], local));
}

vec3 BezierSpline::GetDirection(float t) const {
    if (points.size() < 4) return vec3(0);
    auto [i, local] = Find(t);
    vec3 velocity = BezierVelocity(points[i], points[i + 1], points[i + 2], points[i + 3], local);
    // ToWorld takes a point, so the object's position is taken off again to leave a direction.
    velocity = GetTransform().ToWorld(velocity) - GetTransform().Position();
    float speed = glm::length(velocity);
    return speed > 1e-5f ? velocity / speed : vec3(0);
}
