#include "app/weather.h"

#include "engine/draw/ground_renderer.h"
#include "engine/draw/view.h"

REFLECTION_TYPE(Weather, Component, fogActive, fogColor, fogStart, fogEnd, ambientColor, cloudsShadow,
                cloudsShadowsSpeed)

void Weather::Setup() { Air::Now() = {ambientColor, fogActive, fogColor, fogStart, fogEnd}; }
void Weather::OnDestroy() { Air::Now() = {}; }

void Weather::Update() {
    if (!cloudsShadow) return;
    // After the length of one picture they look as they did at the start.
    float way = float(std::fmod(Clock::time * double(cloudsShadowsSpeed), double(cloudsShadow->tile.y)));
    cloudsShadow->GetTransform().SetLocalPosition({0, 0, way});
}
