/*
 * Lays a chain of cubic Bezier pieces through points and finds places on it by length. The
 * constructor measures the pieces in short straight steps and keeps the running sums. Point and
 * Tangent let Find turn a share of the length into a piece and a t, and then work out the corners
 * of that piece anew from its neighbours.
 */
#include "engine/motion/spline.h"

static constexpr size_t stepsOfAPiece = 16;

vec3 BezierPoint(vec3 from, vec3 control1, vec3 control2, vec3 to, float t) {
    float s = 1 - t;
    return s * s * s * from + 3 * s * s * t * control1 + 3 * s * t * t * control2 + t * t * t * to;
}

vec3 BezierVelocity(vec3 from, vec3 control1, vec3 control2, vec3 to, float t) {
    float s = 1 - t;
    return 3 * s * s * (control1 - from) + 6 * s * t * (control2 - control1) + 3 * t * t * (to - control2);
}

Spline::Spline(std::vector<vec3> newPoints) : points(std::move(newPoints)) {
    if (points.empty()) return;
    // The leading 0 makes one entry more than there are steps: three points have two pieces and 33
    // lengths.
    lengths = {0};
    for (size_t i = 0; i + 1 < points.size(); i++) {
        vec3 corners[4], before = points[i];
        Piece(i, corners);
        for (size_t step = 1; step <= stepsOfAPiece; step++) {
            vec3 point = BezierPoint(corners[0], corners[1], corners[2], corners[3], float(step) / stepsOfAPiece);
            lengths.push_back(lengths.back() + glm::distance(before, point));
            before = point;
        }
    }
}

void Spline::Piece(size_t index, vec3 (&corners)[4]) const {
    vec3 from = points[index], to = points[index + 1];
    // At either end the missing neighbour is replaced by the end point itself, so the handle there
    // points along the piece.
    vec3 before = index > 0 ? points[index - 1] : from, after = index + 2 < points.size() ? points[index + 2] : to;
    // Handles no longer than a third of their own piece: unevenly set points make no loops.
    auto handle = [reach = glm::distance(from, to) / 3](vec3 along) {
        float length = glm::length(along);
        // Neighbours that coincide give no direction, and dividing by their distance would spoil
        // the curve.
        return length > 1e-6f ? along * (reach / length) : vec3(0);
    };
    corners[0] = from;
    // The piece before uses the same direction for its last handle, so the line passes through the
    // point without a kink.
    corners[1] = from + handle(to - before);
    corners[2] = to - handle(after - from);
    corners[3] = to;
}

Spline::Place Spline::Find(float share) const {
    float length = std::clamp(share, 0.f, 1.f) * Length();
    size_t step = size_t(std::upper_bound(lengths.begin(), lengths.end(), length) - lengths.begin());
    // At a share of 1 no entry is greater, and the clamp picks the last step. Find needs at least
    // two points, which both callers check first.
    step = std::clamp<size_t>(step, 1, lengths.size() - 1) - 1;
    float whole = lengths[step + 1] - lengths[step];
    float part = whole > 0 ? (length - lengths[step]) / whole : 0;
    // Step 20 with half of it done is piece 1 at t = (4 + 0.5) / 16 = 0.28125.
    return {step / stepsOfAPiece, (float(step % stepsOfAPiece) + part) / stepsOfAPiece};
}

vec3 Spline::Point(float share) const {
    if (points.size() < 2) return points.empty() ? vec3(0) : points[0];
    auto [piece, t] = Find(share);
    vec3 corners[4];
    Piece(piece, corners);
    return BezierPoint(corners[0], corners[1], corners[2], corners[3], t);
}

vec3 Spline::Tangent(float share) const {
    if (points.size() < 2) return vec3(0);
    auto [piece, t] = Find(share);
    vec3 corners[4];
    Piece(piece, corners);
    vec3 velocity = BezierVelocity(corners[0], corners[1], corners[2], corners[3], t);
    float speed = glm::length(velocity);
    return speed > 1e-6f ? velocity / speed : vec3(0);
}

void ReadCustom(const Json& json, Spline& spline, JsonForm form) {
    std::vector<vec3> points;
    ReadValue(json, points, form);
    spline = Spline(std::move(points));
}

void WriteCustom(const Spline& spline, std::string& out, JsonForm form) { out += WriteValue(spline.points, form); }
