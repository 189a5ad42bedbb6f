/*
 * Reads and writes up to four numbers of a component as one vec4, through a pair of function
 * pointers and an address. A channel either gets a ready access from its creator or finds one by
 * walking a dotted path through reflected records, until it comes to a field whose type has a row
 * in a small table. Get goes through the access as it is; Set does too, and then tells the
 * component that it has changed.
 */
#include "engine/motion/channel.h"

namespace {

// An access through the methods of a transform.
template <class T, auto Read, auto Write> constexpr Channel::Access Through(int count) {
    // The lambdas capture nothing, so they become the plain function pointers that Access holds;
    // that is why Read and Write are template arguments and not parameters.
    return {[](const void* at) { return Read(*static_cast<const T*>(at)); },
            [](void* at, const vec4& value) { Write(*static_cast<T*>(at), value); }, count};
}
vec4 Numbers(const quat& value) { return {value.x, value.y, value.z, value.w}; }
// The constructor of a glm quaternion takes w first, while Numbers puts it last. The two have to
// agree, or rotations come back scrambled.
quat Rotation(const vec4& value) { return quat(value.w, value.x, value.y, value.z); }

// Copies Count floats straight from and to memory, so T has to be laid out as that many floats in
// a row. What is left of the vec4 stays 0.
template <class T, int Count> constexpr Channel::Access Floats() {
    return {[](const void* at) {
                vec4 value(0);
                std::copy_n(static_cast<const float*>(at), Count, &value.x);
                return value;
            },
            [](void* at, const vec4& value) { std::copy_n(&value.x, Count, static_cast<float*>(at)); }, Count};
}

// Rounds instead of cutting off: 2.6 is written as 3, so a movement that ends a hair below its
// goal still gets there.
constexpr Channel::Access whole{[](const void* at) { return vec4(*static_cast<const int*>(at)); },
                                [](void* at, const vec4& value) { *static_cast<int*>(at) = int(std::lround(value.x)); },
                                1};
// The field stays a quaternion and only looks like angles. What is read can differ from what was
// written: 270 degrees around z come back as -90.
constexpr Channel::Access degrees{
    [](const void* at) { return vec4(glm::degrees(glm::eulerAngles(*static_cast<const quat*>(at))), 0); },
    [](void* at, const vec4& value) { *static_cast<quat*>(at) = quat(glm::radians(vec3(value))); }, 3, true};

struct NumberType {
    const ValueType* type;
    Channel::Access access;
    std::string_view parts;
};
// Types are compared by address. One that has no row gives null, which the constructor with a path
// turns into its exception.
const NumberType* FindNumberType(const ValueType* type) {
    // Static, because a channel keeps a pointer to the access inside a row.
    static const NumberType types[] = {
        {&typeOfValue<float>, Floats<float, 1>(), ""},
        {&typeOfValue<int>, whole, ""},
        {&typeOfValue<vec2>, Floats<vec2, 2>(), "xy"},
        {&typeOfValue<vec3>, Floats<vec3, 3>(), "xyz"},
        {&typeOfValue<vec4>, Floats<vec4, 4>(), "xyzw"},
        {&typeOfValue<Color>, Floats<Color, 4>(), "rgba"},
        {&typeOfValue<quat>, degrees, "xyz"},
    };
    for (auto& each : types)
        if (each.type == type) return &each;
    return nullptr;
}

} // namespace

const Channel::Access Channel::localPosition =
    Through<Transform, [](const Transform& at) { return vec4(at.LocalPosition(), 0); },
            [](Transform& at, const vec4& value) { at.SetLocalPosition(vec3(value)); }>(3);
const Channel::Access Channel::worldPosition =
    Through<Transform, [](const Transform& at) { return vec4(at.Position(), 0); },
            [](Transform& at, const vec4& value) { at.SetPosition(vec3(value)); }>(3);
// The four raw numbers of the quaternion, not angles, so turns stays false here.
const Channel::Access Channel::localRotation =
    Through<Transform, [](const Transform& at) { return Numbers(at.LocalRotation()); },
            [](Transform& at, const vec4& value) { at.SetLocalRotation(Rotation(value)); }>(4);
const Channel::Access Channel::worldRotation =
    Through<Transform, [](const Transform& at) { return Numbers(at.Rotation()); },
            [](Transform& at, const vec4& value) { at.SetRotation(Rotation(value)); }>(4);
const Channel::Access Channel::scale =
    Through<Transform, [](const Transform& at) { return vec4(at.LocalScale(), 0); },
            [](Transform& at, const vec4& value) { at.SetLocalScale(vec3(value)); }>(3);
const Channel::Access Channel::anchoredPosition =
    Through<RectTransform, [](const RectTransform& at) { return vec4(at.AnchoredPosition(), 0, 0); },
            [](RectTransform& at, const vec4& value) { at.SetAnchoredPosition(vec2(value)); }>(2);
const Channel::Access Channel::size =
    Through<RectTransform, [](const RectTransform& at) { return vec4(at.Size(), 0, 0); },
            [](RectTransform& at, const vec4& value) { at.SetSize(vec2(value)); }>(2);

// Only the address of the access is kept, so the access has to outlive the channel.
Channel::Channel(Component& component, void* at, const Access& access, int part)
    : component(&component), at(at), access(&access), part(part) {}

// Takes one name of the path at a time. With "look.cover.a", look is a record and is entered,
// cover is a colour and ends the records, and a is found at 3 in "rgba", which becomes the part.
Channel::Channel(Component& component, std::string_view path) : component(&component) {
    auto* type = &component.GetType();
    auto fail = [&] {
        throw std::runtime_error(std::string(component.GetType().name) + " has no numbers \"" + std::string(path) +
                                 "\"");
    };
    at = &component;
    for (auto left = path; type;) {
        auto name = left.substr(0, left.find('.'));
        // Takes the dot away too; after the last name there is none, and the minimum keeps the cut
        // within the text.
        left.remove_prefix(std::min(name.size() + 1, left.size()));
        auto* field = type->FindField(name);
        if (!field) fail();
        // A rectangle works its position out from its anchors: it has to be asked for it.
        bool isPlace = at == &component && type->Is(Transform::Type()) && name == "position";
        // The access for a place calls methods of the transform, so it needs the component itself
        // and not the address of the field.
        at = isPlace ? &component : field->at(at);
        type = field->type->record ? &field->type->record() : nullptr;
        if (type) continue;
        auto* numbers = FindNumberType(field->type);
        if (!numbers) fail();
        access = isPlace ? &localPosition : &numbers->access;
        if (left.empty()) return;
        auto found = numbers->parts.find(left);
        // The length is checked as well, since "xy" would be found at 0 in "xyz" and pass for x.
        if (left.size() != 1 || found == left.npos) fail();
        part = int(found);
    }
    if (!access) fail();
}

vec4 Channel::Get() const {
    vec4 value = access->read(at);
    // A single part is spread over all four numbers, so its value is in x, where Set expects it.
    return part < 0 ? value : vec4(value[part]);
}

void Channel::Set(vec4 value) const {
    if (part >= 0) {
        float number = value.x;
        // Reads the other numbers first, so that writing all of them back changes only the chosen
        // one.
        value = access->read(at);
        value[part] = number;
    }
    access->write(at, value);
    component->Changed();
}
