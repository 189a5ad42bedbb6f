/*
 * Shows the hero's figure, dressed in the chosen skin, and passes on whether he walks and which
 * way he looks. Without a figure those calls leave it out.
 */
#include "map/player_map_character_view.h"

#include "app/audio_system.h"
#include "cosmetics/character_skin_variation.h"
#include "engine/draw/particle_system.h"
#include "engine/motion/animator.h"

REFLECTION_TYPE(PlayerMapCharacterView, Component, smokeTrail)

namespace {

// Beside a figure's animator, which says when it leaps.
class HopSound : public Component {
    REFLECT_TYPE(HopSound, Component)
    REFLECT_METHODS(OnHop)

    void OnHop() { AudioSystem::TriggerEvent("SlimeHop"); }
};

} // namespace

void PlayerMapCharacterView::LoadView(const std::string& className, const PlayerDeravSkinSelection& selection) {
    // The old figure goes first, or two would stand in the same place. If the class has no
    // template, anim ends up null.
    if (anim) anim->GetObject().Destroy();
    auto* figure = Object::TryInstantiate("DeravViews/CharactersBaseViews/" + className, &GetObject());
    if (figure) CharacterSkinVariation::Dress(*figure, className, selection);
    if (figure) figure->Add("HopSound");
    anim = figure ? figure->Get<Animator>() : nullptr;
}

void PlayerMapCharacterView::RunningThroughMap(bool isRunning) {
    if (anim) anim->SetBool("moving", isRunning);
    if (smokeTrail) isRunning ? smokeTrail->Play() : smokeTrail->Stop();
}

void PlayerMapCharacterView::LookAlong(vec3 way) {
    constexpr float straight = 0.35f; // up or down the map, with its little bends: it keeps its side
    // With x at -0.5 he turns left, with 0.2 he stays as he was. This sets the whole scale, so a
    // figure's root can't have a size of its own.
    if (anim && std::abs(way.x) > straight) anim->GetTransform().SetLocalScale({way.x < 0 ? -1 : 1, 1, 1});
}
