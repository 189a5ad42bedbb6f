/*
 * Keeps vec4 values under names, reads and writes them as JSON, and works out how a material
 * colours a picture. ReadCustom brings numbers, short vectors and colours into the one vec4 form,
 * and WriteCustom turns that form back into text. GetColor and Apply look their names up at each
 * call, so a changed value shows the next time a look is asked for.
 */
#include "engine/draw/material.h"

#include "engine/json.h"

REFLECTION_TYPE(Material, Definition, look, sprite, values)

const vec4* NamedValues::Find(std::string_view name) const {
    for (auto& [each, value] : values)
        if (each == name) return &value;
    return nullptr;
}

void NamedValues::Set(std::string_view name, vec4 value) {
    // A known name keeps its place in the list, so setting it again doesn't change the order of
    // the written text.
    if (auto* known = Find(name)) const_cast<vec4&>(*known) = value;
    else values.emplace_back(name, value);
}

void NamedValues::Remove(std::string_view name) {
    std::erase_if(values, [&](auto& each) { return each.first == name; });
}

void ReadCustom(const Json& json, NamedValues& values, JsonForm form) {
    if (!json.is_object()) throw std::runtime_error("expected an object of named values");
    for (auto& [name, item] : json.items()) {
        if (item.is_number()) {
            values.Set(name, item.get<float>());
        } else if (item.is_array() && item.size() < 4) {
            vec3 vector;
            ReadValue(item, vector, form);
            values.Set(name, vec4(vector, 0));
        } else {
            Color color;
            ReadValue(item, color, form);
            values.Set(name, color);
        }
    }
}

void WriteCustom(const NamedValues& values, std::string& out, JsonForm form) {
    out += '{';
    for (auto& [name, value] : values.All()) {
        if (out.back() != '{') out += ',';
        WriteText(name, out);
        out += ':';
        // A lone x is written as a plain number, which ReadCustom turns back into the same (x, 0,
        // 0, 0).
        if (value.y == 0 && value.z == 0 && value.w == 0) WriteNumber(value.x, out);
        else out += WriteValue(value, form);
    }
    out += '}';
}

Color Material::GetColor() const {
    Color color = look.tint;
    // Both names count if both are set: each multiplies the tint in turn.
    for (auto name : {"_Color", "_BodyColor"})
        if (auto* value = values.Find(name)) color = color * Color{value->r, value->g, value->b, value->a};
    return color;
}

Look Material::Apply(Look own) const {
    own.tint = own.tint * GetColor();
    if (auto* alpha = values.Find("_ColorAlpha")) own.tint.a *= alpha->x;
    own.grey = std::max(own.grey, look.grey);
    // The picture's own cover and blend win; the material fills in where that cover is fully
    // transparent or that blend is normal.
    if (own.cover.a == 0) own.cover = look.cover;
    if (own.blend == Blend::Normal) own.blend = look.blend;
    return own;
}
