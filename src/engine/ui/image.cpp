#include "engine/ui/image.h"

#include "engine/draw/screen.h"

REFLECTION_TYPE(Image, Graphic, sprite, sliced, borderScale, preserveAspect, fill, fillAmount, fillReversed, look)

namespace {

constexpr float tau = 6.2831853f;

// Where a ray from a point inside leaves the rectangle.
vec2 Edge(const Rect& rect, vec2 from, vec2 direction) {
    vec2 room = glm::max(direction.x > 0 ? vec2(rect.max.x - from.x, 0) : vec2(from.x - rect.min.x, 0), vec2(0));
    room.y = std::max(0.f, direction.y > 0 ? rect.max.y - from.y : from.y - rect.min.y);
    vec2 steps = room / glm::max(glm::abs(direction), vec2(1e-6f));
    return from + direction * std::min(steps.x, steps.y);
}

} // namespace

Rect Image::Area() const {
    Rect rect = GetObject().GetRect()->LocalRect();
    auto* sprite = Shown();
    if (!preserveAspect || !sprite || sprite->size.x <= 0 || sprite->size.y <= 0) return rect;
    vec2 room = rect.Size(), share = room / sprite->size;
    vec2 half = sprite->size * std::min(share.x, share.y) * 0.5f;
    return {rect.Center() - half, rect.Center() + half};
}

void Image::DrawGraphic(float alpha) {
    Look shown = look;
    shown.tint = look.tint * color;
    shown.tint.a *= alpha;
    float amount = fill == ImageFill::None ? 1 : std::clamp(fillAmount, 0.f, 1.f);
    if (amount <= 0 || shown.tint.a <= 0) return;
    Rect area = Area();
    if (amount < 1 && (!sliced || fill == ImageFill::Radial)) return DrawFilled(shown, area, amount);
    if (amount < 1) {
        // A bar with round ends is shortened, never below the length of its two ends.
        int axis = fill == ImageFill::Horizontal ? 0 : 1;
        vec2 size = area.Size();
        float length = std::max(std::min(size.x, size.y), size[axis] * amount);
        if (fillReversed) area.min[axis] = area.max[axis] - length;
        else area.max[axis] = area.min[axis] + length;
    }
    auto& matrix = GetTransform().Matrix();
    if (auto* sprite = Shown()) return Draw::Picture(*sprite, shown, matrix, area, sliced, borderScale);
    auto place = [&](float x, float y) { return vec2(matrix * vec4(x, y, 0, 1)); };
    vec2 corners[4] = {place(area.min.x, area.min.y), place(area.min.x, area.max.y), place(area.max.x, area.max.y),
                       place(area.max.x, area.min.y)};
    Draw::Quad(nullptr, shown, corners, {});
}

void Image::DrawFilled(const Look& shown, const Rect& area, float amount) const {
    Rect inner = area, uv;
    const Texture* texture = nullptr;
    if (auto* sprite = Shown()) {
        auto piece = sprite->At(glm::length(vec2(GetTransform().Matrix()[0])) * Screen::PixelsPerUnit());
        inner = {area.min + area.Size() * piece.inner.min, area.min + area.Size() * piece.inner.max};
        uv = piece.uv;
        texture = piece.texture;
    }
    Vertex vertices[8];
    size_t count = 0;
    auto add = [&](vec2 local) {
        auto& vertex = vertices[count++];
        vertex.position = vec2(GetTransform().Matrix() * vec4(local, 0, 1));
        vertex.uv = uv.min + uv.Size() * (local - inner.min) / glm::max(inner.Size(), vec2(1e-6f));
    };
    if (fill == ImageFill::Radial) {
        // A fan from the middle, clockwise from twelve, with a corner wherever the edge has one.
        float begin = fillReversed ? tau * (1 - amount) : 0, end = fillReversed ? tau : tau * amount;
        vec2 middle = glm::clamp(area.Center(), inner.min, inner.max);
        add(middle);
        add(Edge(inner, middle, {std::sin(begin), std::cos(begin)}));
        for (vec2 corner : {inner.max, vec2(inner.max.x, inner.min.y), inner.min, vec2(inner.min.x, inner.max.y)}) {
            vec2 way = corner - middle;
            float angle = std::atan2(way.x, way.y);
            if (angle < 0) angle += tau;
            if (angle > begin && angle < end) add(corner);
        }
        add(Edge(inner, middle, {std::sin(end), std::cos(end)}));
    } else {
        int axis = fill == ImageFill::Horizontal ? 0 : 1;
        Rect part = area;
        if (fillReversed) part.min[axis] = area.max[axis] - area.Size()[axis] * amount;
        else part.max[axis] = area.min[axis] + area.Size()[axis] * amount;
        part = part.Intersect(inner);
        for (vec2 corner : {part.min, vec2(part.min.x, part.max.y), part.max, vec2(part.max.x, part.min.y)})
            add(corner);
    }
    static constexpr int fan[] = {0, 1, 2, 0, 2, 3, 0, 3, 4, 0, 4, 5, 0, 5, 6};
    Draw::Triangles(texture, shown, vertices, count, fan, (count - 2) * 3);
}

vec2 Image::PreferredSize() const { return sprite ? sprite->size : vec2(0); }

void Image::SetValue(std::string_view name, Color value) {
    if (name == "_Color") look.tint = value;
    else throw std::invalid_argument("an image has no colour " + std::string(name));
}

void Image::SetValue(std::string_view name, float value) {
    if (name == "_ColorAlpha") look.tint.a = value;
    else throw std::invalid_argument("an image has no value " + std::string(name));
}
