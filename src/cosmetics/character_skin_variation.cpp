#include "cosmetics/character_skin_variation.h"

#include "classes/class_scriptable.h"
#include "core/face.h"
#include "core/game_manager.h"
#include "engine/draw/sprite_renderer.h"
#include "engine/motion/animator.h"

REFLECTION_TYPE(SkinPicture, Definition, layer, part, tint, styles)
REFLECTION_TYPE(CharacterSkinVariation, Component, body, pattern, faceAccessory, headgear, face)

namespace {

using Id = std::string PlayerDeravSkinSelection::*;

Shared<SkinPicture> Find(const std::string& id, SkinLayer layer) {
    auto found = id.empty() ? nullptr : Definitions::Find<SkinPicture>("SkinPictures/" + id);
    return found && found->layer == layer ? found : nullptr;
}

void Show(SpriteRenderer& renderer, const SkinPicture* picture, int style) {
    renderer.GetObject().SetActive(picture && picture->part);
    if (!picture || !picture->part) return;
    renderer.sprite = picture->part;
    bool isDyed = style > 0 && style <= int(picture->styles.size());
    renderer.color = isDyed ? picture->styles[size_t(style) - 1] : Color();
}

} // namespace

void CharacterSkinVariation::Setup(std::string_view className, const PlayerDeravSkinSelection& look) {
    auto playerClass = className.empty() ? nullptr : Game().GetDeravClass(className);
    auto wears = [&](Id id, SkinLayer layer) {
        auto picture = Find(look.*id, layer);
        return picture || !playerClass ? picture : Find(playerClass->playerDeravSkinSelection.*id, layer);
    };
    if (auto shape = wears(&PlayerDeravSkinSelection::bodyID, SkinLayer::Body)) {
        body->sprite = shape->part;
        face->skin = shape->part.Name();
        face->Changed();
    }
    auto color = wears(&PlayerDeravSkinSelection::bodyColorID, SkinLayer::Pattern);
    if (color) body->color = color->tint;
    Show(*pattern, color.get(), 0);
    Show(*faceAccessory, wears(&PlayerDeravSkinSelection::faceAccessoryID, SkinLayer::Face).get(),
         look.faceAccesoryStyle);
    Show(*headgear, wears(&PlayerDeravSkinSelection::headgearID, SkinLayer::Headgear).get(), look.headgearStyle);
}

void CharacterSkinVariation::Dress(const Object& view, std::string_view className,
                                   const PlayerDeravSkinSelection& look) {
    if (auto* figure = view.GetInChildren<CharacterSkinVariation>(true)) figure->Setup(className, look);
}

Object* CharacterSkinVariation::CreateHero(const std::string& className, const PlayerDeravSkinSelection& look,
                                           Object* parent) {
    auto* hero = Object::Instantiate("DeravViews/CharactersBattleViews/" + className, parent);
    if (hero) Dress(*hero, className, look);
    return hero;
}

void CharacterSkinVariation::CreateHero(const std::string& className, const PlayerDeravSkinSelection& look,
                                        Object* parent, std::string_view trigger) {
    auto* hero = CreateHero(className, look, parent);
    if (auto* actor = hero ? hero->GetInChildren<Animator>(true) : nullptr) actor->SetTrigger(trigger);
}
