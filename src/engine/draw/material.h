// Material: named values, such as a tint or a fill, that change how a picture is drawn.
#pragma once

#include "engine/definition.h"
#include "engine/draw/draw.h"

// Numbers, vectors and colours by name. What they do stands at Renderer::LookOf.
class NamedValues {
public:
    bool Has(std::string_view name) const { return Find(name) != nullptr; }
    const vec4* Find(std::string_view name) const;
    void Set(std::string_view name, vec4 value);
    void Set(std::string_view name, float value) { Set(name, vec4(value, 0, 0, 0)); }
    void Set(std::string_view name, Color value) { Set(name, vec4(value.r, value.g, value.b, value.a)); }
    void Remove(std::string_view name);

    const std::vector<std::pair<std::string, vec4>>& All() const { return values; }

private:
    std::vector<std::pair<std::string, vec4>> values; // few: searching them is cheap
};
void ReadCustom(const Json& json, NamedValues& values,
                JsonForm form); // {"_Color": "FF8A4F", "_AnimationProgress": 0.5}
void WriteCustom(const NamedValues& values, std::string& out, JsonForm form);

// A coat of colour for a picture: the look of an energy, a skin's pattern, a stone slime.
class Material : public Definition {
public:
    REFLECTED_TYPE(Material)

    Look look;
    SpriteRef sprite; // instead of the picture's own
    // Shared by all that wear the material, and changed for all of them.
    mutable NamedValues values;

    Color GetColor() const;     // "_Color", or "_BodyColor", or white
    Look Apply(Look own) const; // for a picture of the interface; renderers ask their LookOf
};
