#include "city/city_stage.h"

#include "city/city_feature.h"
#include "city/city_manager.h"
#include "city/town_hall_upgrade_scriptable.h"
#include "engine/draw/particle_system.h"
#include "engine/motion/animator.h"
#include "engine/motion/tween.h"

REFLECTION_TYPE(CityStage, Component, cityFeatureDefinition, upgradeScriptable, smokeParticle, cameraPosition,
                cameraUnlockPosition, animator, around)

void CityStage::Setup() {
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

void CityStage::ShowAround(bool show) const {
    for (auto& picture : around) {
        Tween::KillAll(picture); // the building before may have begun to show it
        Tween::Fade(picture, show ? 1 : 0, 0.2f);
    }
}

void CityStage::Play(std::string_view state) {
    if (animator) animator->Play(state);
}
