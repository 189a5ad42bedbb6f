/*
 * Turns a look, which is a set of skin ids and styles, into pictures and colours on a figure.
 * Setup asks PlayerSkinItemManager which skin stands for each category and hands it to Wear, which
 * changes only the parts of that category. Dress finds the figure inside a larger view, and
 * CreateHero makes such a view first.
 */
#include "cosmetics/character_skin_variation.h"

#include "classes/class_scriptable.h"
#include "core/face.h"
#include "core/game_manager.h"
#include "cosmetics/player_skin_item_manager.h"
#include "engine/draw/sprite_renderer.h"
#include "engine/motion/animator.h"

REFLECTION_TYPE(CharacterSkinVariation, Component, body, pattern, faceAccessory, headgear, face)

static void Show(SpriteRenderer& renderer, const SpriteRef& picture) {
    // A part without a picture is switched off, so that nothing of the skin before it stays
    // visible.
    renderer.GetObject().SetActive(bool(picture));
    renderer.sprite = picture;
}

// The dye is a second picture on the child "Dye", which the renderer's object must have. Style 0
// has no dyed part, so this also hides the dye of the skin before.
static void ShowDyed(SpriteRenderer& renderer, const SkinItem& skin, int style) {
    Show(renderer, skin.sprite);
    auto& dye = renderer.GetObject().Find("Dye")->Need<SpriteRenderer>();
    Show(dye, skin.DyedPart(style));
    dye.color = skin.ColorOfStyle(style);
}

void CharacterSkinVariation::Setup(std::string_view className, const PlayerDeravSkinSelection& look) {
    auto playerClass = className.empty() ? nullptr : Game().GetDeravClass(className);
    // Body_Accesory must stay out of this list, because LookPart::Of throws for it.
    for (auto category : {SkinItemCategory::Body, SkinItemCategory::Body_Color, SkinItemCategory::Face_Accesory,
                          SkinItemCategory::Headgear}) {
        auto* skin = PlayerSkinItemManager::Instance()->GetWornSkin(look, category, playerClass.get());
        auto style = LookPart::Of(category).style;
        // A body and its colour have no style field, hence 0. Where no skin is found at all, the
        // part stays as it is.
        if (skin) Wear(*skin, style ? look.*style : 0);
    }
}

void CharacterSkinVariation::Wear(const SkinItem& skin, int style) {
    switch (skin.category) {
    case SkinItemCategory::Body:
        body->sprite = skin.sprite;
        // The face goes by the name of the body's picture, so it has to get the new name before
        // Changed() is called.
        face->skin = skin.sprite.Name();
        face->Changed();
        break;
    case SkinItemCategory::Body_Color:
        body->color = skin.color;
        Show(*pattern, skin.sprite);
        // The old effect goes even when the new colour has none; otherwise effects would pile up
        // with each change of colour.
        if (currentBodyVFX) currentBodyVFX->Destroy();
        if (skin.vfxTemplate) currentBodyVFX = skin.vfxTemplate.TryInstantiate(&face->GetObject());
        break;
    case SkinItemCategory::Face_Accesory: ShowDyed(*faceAccessory, skin, style); break;
    case SkinItemCategory::Headgear: ShowDyed(*headgear, skin, style); break;
    case SkinItemCategory::Body_Accesory: break;
    }
}

void CharacterSkinVariation::Dress(const Object& view, std::string_view className,
                                   const PlayerDeravSkinSelection& look) {
    if (auto* figure = view.GetInChildren<CharacterSkinVariation>(true)) figure->Setup(className, look);
}

Object* CharacterSkinVariation::CreateHero(const std::string& className, const PlayerDeravSkinSelection& look,
                                           Object* parent) {
    auto* hero = Object::TryInstantiate("DeravViews/CharactersBattleViews/" + className, parent);
    if (hero) Dress(*hero, className, look);
    return hero;
}

void CharacterSkinVariation::CreateHero(const std::string& className, const PlayerDeravSkinSelection& look,
                                        Object* parent, std::string_view trigger) {
    auto* hero = CreateHero(className, look, parent);
    if (auto* actor = hero ? hero->GetInChildren<Animator>(true) : nullptr) actor->SetTrigger(trigger);
}
