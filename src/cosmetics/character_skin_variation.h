// Dresses a slime: body, colour, what it has on its face and on its head.
#pragma once

#include "core/player_derav_skin_selection.h"
#include "engine/definition.h"
#include "engine/draw/texture.h"
#include "engine/object.h"

class Face;
class SpriteRenderer;

enum class SkinLayer { Body, Pattern, Face, Headgear };
REFLECT_ENUM(SkinLayer, Body, Pattern, Face, Headgear)

// A skin on a slime. The definition is named as the skin's id.
class SkinPicture : public Definition {
public:
    REFLECTED_TYPE(SkinPicture)

    SkinLayer layer = SkinLayer::Body;
    SpriteRef part; // none: nothing is worn there, or only the tint counts
    Color tint;     // a pattern's: of the whole body
    std::vector<Color> styles;
};

// Stands on every figure of a hero.
class CharacterSkinVariation : public Component {
public:
    REFLECTED_TYPE(CharacterSkinVariation)

    // What the game doesn't know is replaced by what the class wears. Without a class it stays away.
    void Setup(std::string_view className, const PlayerDeravSkinSelection& look);

    // The figure somewhere below an object; nothing when it has none.
    static void Dress(const Object& view, std::string_view className, const PlayerDeravSkinSelection& look);

    // A hero as battles show him, in his clothes; none for an unknown class.
    static Object* CreateHero(const std::string& className, const PlayerDeravSkinSelection& look, Object* parent);
    // The same for a dialog, with a trigger of the fighter's animations: "win", "stunned".
    static void CreateHero(const std::string& className, const PlayerDeravSkinSelection& look, Object* parent,
                           std::string_view trigger);

private:
    Ref<SpriteRenderer> body, pattern, faceAccessory, headgear;
    Ref<Face> face;
};
