// The way between two tiles of a map: cubic Bezier curves that the hero walks along.
#pragma once

#include "engine/object.h"

class BezierSpline : public Component {
public:
    REFLECTED_TYPE(BezierSpline)

    std::vector<vec3> points; // seen from the object; 3n + 1 of them for n curves

    // In the world, at a share of the way from 0 to 1; every curve takes an equal part of it.
    vec3 GetPoint(float t) const;
    vec3 GetDirection(float t) const; // of length 1; zero where the way doesn't move

private:
    struct Place {
        size_t first; // of the curve's four points
        float t;
    };
    Place Find(float t) const;
};
