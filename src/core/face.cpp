/*
 * Turns a mood into sprite names and writes them through reflection to the components of the eyes
 * and mouth that have a sprite field. Awake applies the initial mood by calling Changed.
 */
#include "core/face.h"

#include "engine/draw/texture.h"
#include "engine/json.h"
#include "engine/text/letter_case.h"

REFLECTION_TYPE(Face, Component, mood, eyes, mouth, skin)

// Images and sprites in the world both have a "sprite".
static void Show(Object* part, const std::string& picture) {
    if (!part) return;
    for (auto& component : part->Components())
        if (auto* field = component->GetType().FindField("sprite")) {
            field->type->read(field->at(component.get()), Json(picture), JsonForm::Data);
            component->Changed();
        }
}

void Face::Changed() {
    auto name = LowerCase(std::string(NameOf(fierce && mood == Mood::Calm ? Mood::Fierce : mood)));
    auto own = skin + "-eyes-" + name;
    // For skin-body_01 and Happy this tries skin-body_01-eyes-happy, then falls back to
    // eyes-happy. Mouths have no variants by skin.
    Show(eyes.Get(), !skin.empty() && Sprites::Find(own) ? own : "eyes-" + name);
    Show(mouth.Get(), "mouth-" + name);
}
