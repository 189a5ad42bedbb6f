// What an energy token looks like: it flies in, bobs in the hand, and bursts on the card that takes it.
#pragma once

#include "engine/object.h"

class EnergyScriptable;
class Image;
class ParticleSystem;
enum class StatusType;

class EnergyView : public Component {
public:
    REFLECTED_TYPE(EnergyView)

    void Setup(const EnergyScriptable& energy, bool interactable, bool sideMovement, float drawDelay);
    void Deal(float delay); // into the hand, from beyond the right edge of the screen; heard
    void SetDouble();
    void AutoplayView(bool on);
    void TurnOnStatusType(const std::vector<StatusType>& statuses); // of the card below it
    void PlayExplosion();
    void GoToCenter(); // the token has another place in its row: slides there
    void Reset();      // back into the pool

protected:
    void Update() override;

private:
    void FlyIn(float delay, float seconds);
    Task<> SlideToCenter();

    Ref<Image> image, secondImage;  // the second one stands behind the first: a double energy
    Ref<Image> touchArea;           // where it will lie: nobody has to wait until it has flown in
    Ref<Object> autoplayBackground; // whoever holds it plays by itself
    Ref<Object> burnEffect, slowEffect, freezeEffect;
    TemplateRef explosion;
    Color light; // of the burst

    bool sideMovement = false;
    float freq = 2.4f, amplitud = 5; // of its bobbing
};
