/*
 * Keeps at most one figure below its object and dresses it through CharacterSkinVariation.
 */
#include "cosmetics/player_view_loader.h"

#include "core/account.h"
#include "cosmetics/character_skin_variation.h"
#include "engine/motion/animator.h"
#include "engine/random.h"

REFLECTION_TYPE(PlayerViewLoader, Component)

void PlayerViewLoader::LoadView(const std::string& className, const PlayerDeravSkinSelection& look) {
    if (characterView) characterView->Destroy();
    characterView = Object::TryInstantiate("DeravViews/CharactersBaseViews/" + className, &GetObject());
    // The old figure is already gone here, so an unknown class leaves the place empty.
    if (!characterView) return;
    characterView->name = "DeravView";
    CharacterSkinVariation::Dress(*characterView, className, look);
    // A random offset keeps several heroes side by side from moving in step.
    if (auto* animator = characterView->Get<Animator>()) animator->SetFloat("CycleOffset", Chance::Range(0.f, 1.f));
}

void PlayerViewLoader::LoadView(const std::string& className) {
    auto& looks = Account().CosmeticsState.ShrineCosmeticsByClassTypeMap;
    auto* look = looks.Find(className);
    // Without a stored look a default one is passed, and Setup replaces what it doesn't know.
    LoadView(className, look ? *look : PlayerDeravSkinSelection());
}
