#include "map/player_map_character_view.h"

#include "cosmetics/character_skin_variation.h"
#include "engine/motion/animator.h"

REFLECTION_TYPE(PlayerMapCharacterView, Component)

void PlayerMapCharacterView::LoadView(const std::string& className, const PlayerDeravSkinSelection& selection) {
    GetObject().DestroyChildren();
    auto* figure = Object::Instantiate("DeravViews/CharactersBaseViews/" + className, &GetObject());
    if (figure) CharacterSkinVariation::Dress(*figure, className, selection);
    anim = figure ? figure->Get<Animator>() : nullptr;
}

void PlayerMapCharacterView::RunningThroughMap(bool isRunning) {
    if (anim) anim->SetBool("moving", isRunning);
}
