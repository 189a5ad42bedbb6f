// Channel: up to four numbers of a component that a tween or an animation reads and writes.
#pragma once

#include "engine/object.h"

// The place of an object, the colour of a picture, any reflected field of numbers or a part of
// one. The component must be there whenever it is used.
class Channel {
public:
    // How the numbers are read and written at some address.
    struct Access {
        vec4 (*read)(const void* at);
        void (*write)(void* at, const vec4& value);
        int count;          // of the numbers in use
        bool turns = false; // they are angles, and a single number is the roll, as in templates
    };
    static const Access localPosition, worldPosition, localRotation, worldRotation, scale; // of a Transform
    static const Access anchoredPosition, size;                                            // of a RectTransform

    Channel() = default;
    Channel(Component& component, void* at, const Access& access, int part = -1);
    // "color", "color.a", "look.cover.a"; rotations are angles in degrees. Throws when there are
    // no such numbers.
    Channel(Component& component, std::string_view field);

    vec4 Get() const;
    void Set(vec4 value) const; // and tells the component
    int Count() const { return part < 0 ? access->count : 1; }
    bool Turns() const { return part < 0 && access->turns; }

private:
    Component* component = nullptr;
    void* at = nullptr;
    const Access* access = nullptr;
    int part = -1; // the only one to move, or all
};
