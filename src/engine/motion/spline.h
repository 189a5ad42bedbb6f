// Ways through space: smooth lines through points, and cubic Bezier curves.
#pragma once

#include <vector>

#include "engine/reflect.h"

// The curve leaves from towards the first control point and comes to "to" from the second one.
vec3 BezierPoint(vec3 from, vec3 control1, vec3 control2, vec3 to, float t);
vec3 BezierVelocity(vec3 from, vec3 control1, vec3 control2, vec3 to, float t);

// A smooth line through points. Places on it are shares of its length, so that what moves along
// it evenly does so at an even speed. In data files it is the list of its points.
class Spline {
public:
    Spline() = default;
    explicit Spline(std::vector<vec3> points);

    float Length() const { return lengths.empty() ? 0 : lengths.back(); }
    vec3 Point(float share) const;
    vec3 Tangent(float share) const; // of length 1; zero where the line has no length
    const std::vector<vec3>& Points() const { return points; }

    friend void ReadCustom(const Json& json, Spline& spline, JsonForm form);
    friend void WriteCustom(const Spline& spline, std::string& out, JsonForm form);

private:
    struct Place {
        size_t piece; // between two points
        float t;
    };
    Place Find(float share) const;
    void Piece(size_t index, vec3 (&corners)[4]) const; // as a Bezier curve

    std::vector<vec3> points;
    std::vector<float> lengths; // from the start to each of the steps of every piece
};
