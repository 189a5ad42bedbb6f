#include "app/weather.h"

#include "core/game_manager.h"
#include "engine/draw/ground_renderer.h"
#include "engine/draw/view.h"
#include "engine/motion/wave.h"
#include "zones/zone_definition.h"

REFLECTION_TYPE(Weather, Component, frequency, strength, fogActive, fogColor, fogStart, fogEnd, ambientColor,
                cloudsShadow, cloudsShadowsSpeed)

static Ref<Weather> current; // the one that was set up last

// Whoever is on a run sees its time of day.
static Color LightOfDay() {
    auto* game = GameManager::Instance();
    auto zone = game ? game->CurrentZoneDefinition() : nullptr;
    return zone ? zone->light : Color();
}

void Weather::Setup() {
    current = this;
    Air::Now() = {ambientColor * LightOfDay(), fogActive, fogColor, fogStart, fogEnd};
}
void Weather::OnDestroy() {
    if (current == this) Air::Now() = {};
}

float Weather::Wind(float phase) {
    if (!current) return 0;
    float gust = 0.65f + 0.35f * Wave(double(current->frequency), -phase);
    return current->strength * glm::two_pi<float>() * gust * (0.3f + 0.7f * Wave(0.31, -1.6f * phase));
}

void Weather::Update() {
    if (!cloudsShadow) return;
    // After the length of one picture they look as they did at the start.
    float way = float(std::fmod(Clock::time * double(cloudsShadowsSpeed), double(cloudsShadow->tile.y)));
    cloudsShadow->GetTransform().SetLocalPosition({0, 0, way});
}
