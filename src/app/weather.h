// The air of a place: its light, its fog, its wind, and the shadows of clouds that drift over the ground.
#pragma once

#include "engine/object.h"

class GroundRenderer;

// Turning its object turns the wind.
class Weather : public Component {
public:
    REFLECTED_TYPE(Weather)

    void Setup(); // makes it the air that is seen; again after its fields were changed

    // How far the wind bends now what stands in it, as a share of its height. Whatever is a phase later bends later.
    static float Wind(float phase);

protected:
    void Start() override { Setup(); }
    void Update() override;
    void OnDestroy() override;

private:
    float frequency = 0.1f; // gusts a second
    float strength = 0.01f; // how far they bend a stem, in turns

    bool fogActive = false;
    Color fogColor;
    float fogStart = 0, fogEnd = 100;
    Color ambientColor = Color::Hex(0xFFEDDA);

    Ref<GroundRenderer> cloudsShadow; // a child of this object, or none
    float cloudsShadowsSpeed = 0.5f;  // units a second
};
