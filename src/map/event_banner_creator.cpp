/*
 * Renders a hero in a scenery into a single texture, made on first use and returned again for
 * later pictures. Whoever still shows an earlier picture therefore sees the new scenery as well.
 * Unload removes the scenery and switches the camera off, but keeps the texture for the next call.
 */
#include "map/event_banner_creator.h"

#include "core/game_manager.h"
#include "core/player_state.h"
#include "cosmetics/character_skin_variation.h"
#include "engine/draw/camera.h"

REFLECTION_TYPE(EventBannerCreator, Component, eventBannerCamera)

static constexpr int width = 1024, height = 560;

void EventBannerCreator::Awake() {
    if (!ClaimInstance(this)) GetObject().Destroy();
}

std::shared_ptr<Texture> EventBannerCreator::TakeScreenShot(const std::string& characterToInstantiate,
                                                            const TemplateRef& newEnvironment) {
    if (!rt) {
        rt = std::make_shared<Texture>(width, height, Texture::Use::Target);
        eventBannerCamera->SetTarget(rt);
    }
    InstantiateEnvironment(characterToInstantiate, newEnvironment);
    return rt;
}

void EventBannerCreator::InstantiateEnvironment(const std::string& characterToInstantiate,
                                                const TemplateRef& newEnvironment) {
    // The old scenery goes first, so the camera never has two. If the new template yields nothing,
    // the camera stays off, and TakeScreenShot still returns the texture.
    Unload();
    environment = newEnvironment.TryInstantiate(&GetObject());
    if (!environment) return;
    eventBannerCamera->GetObject().SetActive(true);
    // Both places are optional: without "CharacterContainer" no hero is made, without "Reflection"
    // no double.
    auto* place = environment->FindBelow("CharacterContainer");
    auto* hero = place ? Object::Instantiate(characterToInstantiate, place) : nullptr;
    auto& run = Game().playerState;
    if (hero && run) CharacterSkinVariation::Dress(*hero, run->playerClass, run->PlayerDeravSkinSelection);
    if (auto* mirror = environment->FindBelow("Reflection"); mirror && run)
        CharacterSkinVariation::CreateHero(run->playerClass, run->PlayerDeravSkinSelection, mirror, "win");
    // Comes last, so that the hero and his double, added below the scenery, get the layer too.
    environment->SetLayerOfTree(GetObject().layer);
}

void EventBannerCreator::Unload() {
    eventBannerCamera->GetObject().SetActive(false);
    if (environment) environment->Destroy();
    environment = nullptr;
}
