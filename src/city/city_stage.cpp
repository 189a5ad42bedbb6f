/*
 * Drives one building of the city through the states of its animator and decides whether a click
 * on it counts. Focus and UnFocus play the way in and out and clear or restore what stands around,
 * and a click is handed to the city's interface, which presses the tab of the feature.
 */
#include "city/city_stage.h"

#include "city/city_feature.h"
#include "city/city_manager.h"
#include "city/city_ui.h"
#include "city/town_hall_upgrade_scriptable.h"
#include "engine/draw/camera.h"
#include "engine/draw/particle_system.h"
#include "engine/draw/sprite_renderer.h"
#include "engine/motion/animator.h"
#include "engine/motion/tween.h"

REFLECTION_TYPE(CityStage, Component, cityFeatureDefinition, upgradeScriptable, smokeParticle, cameraPosition,
                cameraUnlockPosition, animator, around, beforeIt)

void CityStage::Setup() {
    // The upgrade decides alone where there is one. The feature is asked only without it, so one
    // of the two has to be set.
    if (upgradeScriptable ? upgradeScriptable->IsUnlocked() : cityFeatureDefinition->Unlocked()) Play("Unlocked");
}

void CityStage::Focus() {
    CityManager::Instance()->SetCurrentStage(*this);
    Play("EnterBuilding");
    ShowAround(false);
}

void CityStage::UnFocus() {
    Play("ExitBuilding");
    ShowAround(true);
}

bool CityStage::IsLookedAt() const {
    auto* camera = Camera::Main();
    return camera && glm::distance(camera->GetTransform().Position(), cameraPosition->Position()) < 0.1f;
}

bool CityStage::IsSeen() const {
    bool stands = !upgradeScriptable || upgradeScriptable->IsUnlocked() || cityFeatureDefinition->Unlocked();
    // A picture at half its opacity or less does not count as seen, so a building that has faded
    // away takes no clicks.
    return stands && GetObject().FindBelow("Picture")->Need<SpriteRenderer>().color.a > 0.5f;
}

void CityStage::OnPointerClick(PointerEvent&) {
    if (cityFeatureDefinition && IsSeen()) CityManager::Instance()->UI().PressTabOf(*cityFeatureDefinition);
}

void CityStage::ShowAround(bool show) const {
    for (auto& thing : around) {
        // What has no sprite of its own cannot be faded, so it is switched on or off at once.
        if (!thing->Get<SpriteRenderer>()) {
            thing->SetActive(show);
            continue;
        }
        Tween::KillAll(thing);                                         // the building before may have begun to show it
        Tween::Fade(thing, show ? 1 : 0, 0.2f).Delay(show ? 0.1f : 0); // once the camera has backed out of it
    }
}

void CityStage::Play(std::string_view state) {
    if (animator) animator->Play(state);
}
