// The air of a place: its light, its fog, and the shadows of clouds that the wind drives over the ground.
#pragma once

#include "engine/object.h"

class GroundRenderer;

// Turning its object turns the wind.
class Weather : public Component {
public:
    REFLECTED_TYPE(Weather)

    void Setup(); // makes it the air that is seen; again after its fields were changed

protected:
    void Start() override { Setup(); }
    void Update() override;
    void OnDestroy() override;

private:
    bool fogActive = false;
    Color fogColor;
    float fogStart = 0, fogEnd = 100;
    Color ambientColor = Color::Hex(0xFFEDDA);

    Ref<GroundRenderer> cloudsShadow; // a child of this object, or none
    float cloudsShadowsSpeed = 0.5f;  // units a second
};
