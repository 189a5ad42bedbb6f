// A building of the city: where the camera stands before it, and how it rises when it is built.
#pragma once

#include "engine/definition.h"
#include "engine/object.h"
#include "engine/ui/pointer.h"

class Animator;
class CityFeatureDefinition;
class ParticleSystem;
class TownHallUpgradeScriptable;

class CityStage : public Component, public Clickable {
public:
    REFLECTED_TYPE(CityStage)

    Shared<CityFeatureDefinition> cityFeatureDefinition; // whose panel belongs to it; or none
    Shared<TownHallUpgradeScriptable> upgradeScriptable; // that builds it; none: it has always been there
    Ref<ParticleSystem> smokeParticle;
    Ref<Transform> cameraPosition, cameraUnlockPosition;
    std::vector<Ref<Object>> beforeIt; // who is gone while it rises: the camera comes closer than he stands

    void Setup(); // as the account has it
    void Focus(); // takes the camera
    void UnFocus();
    bool IsLookedAt() const;          // the camera stands before it
    void ShowAround(bool show) const; // what would peep into the view of it
    void RunUnlockSequence() { Play("Unlock"); }

private:
    void OnPointerClick(PointerEvent&) override; // leads inside, as its tab does
    bool IsSeen() const;
    void Play(std::string_view state);

    Ref<Animator> animator;          // or none
    std::vector<Ref<Object>> around; // pictures fade meanwhile, neighbours are gone
};
