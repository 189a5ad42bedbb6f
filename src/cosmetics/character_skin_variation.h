// Dresses a slime: body, colour, what it has on its face and on its head.
#pragma once

#include "core/player_derav_skin_selection.h"
#include "engine/object.h"

class Face;
class SkinItem;
class SpriteRenderer;

// Stands on every figure of a hero.
class CharacterSkinVariation : public Component {
public:
    REFLECTED_TYPE(CharacterSkinVariation)

    // What the game doesn't know is replaced by what the class wears.
    void Setup(std::string_view className, const PlayerDeravSkinSelection& look);
    void Wear(const SkinItem& skin, int style = 0); // in place of what it had of that kind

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
    Ref<Object> currentBodyVFX;
};
