#include "app/weather.h"

#include "engine/draw/ground_renderer.h"
#include "engine/draw/view.h"

REFLECTION_TYPE(Weather, Component, fogActive, fogColor, fogStart, fogEnd, ambientColor, cloudsShadow,
                cloudsShadowsSpeed)

static const Weather* current = nullptr; // the one that was set up last

void Weather::Setup() {
    current = this;
    Air::Now() = {ambientColor, fogActive, fogColor, fogStart, fogEnd};
}
void Weather::OnDestroy() {
    if (current == this) Air::Now() = {};
}

void Weather::Update() {
    if (!cloudsShadow) return;
    // After the length of one picture they look as they did at the start.
    float way = float(std::fmod(Clock::time * double(cloudsShadowsSpeed), double(cloudsShadow->tile.y)));
    cloudsShadow->GetTransform().SetLocalPosition({0, 0, way});
}
