/*
 * Flashes a vignette and shows a number near the hero when an event on the map costs or gives him
 * health. The two kinds subscribe to the game's event bus in Start and share Flash for the
 * picture; each adds its own sound, and damage also shakes the camera.
 */
#include "map/map_ui_feedback.h"

#include "app/audio_system.h"
#include "core/game_events.h"
#include "core/game_manager.h"
#include "engine/draw/camera.h"
#include "engine/draw/screen.h"
#include "engine/motion/animator.h"
#include "engine/motion/tween.h"
#include "engine/numbers.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "map/map.h"
#include "map/map_tile.h"

REFLECTION(MapUIFeedback, Component, vignette, place, text, textAnimator)
REFLECTION_TYPE(MapUIDamageFeedback, MapUIFeedback, duration, stg, vibrato)
REFLECTION_TYPE(MapUIHealFeedback, MapUIFeedback)

void MapUIFeedback::Flash(const std::string& amount) {
    // Has to come before the vignette is switched on: a former flash still running would hide it
    // in the middle of the new one.
    Tween::KillAll(vignette);
    vignette->GetObject().SetActive(true);
    Tween::Fade(vignette, 0.6f, 0.15f).From(0).Loops(2, Loop::YoYo).OnComplete(this, [this] {
        vignette->GetObject().SetActive(false);
    });
    auto* map = Map::Instance();
    auto* camera = Camera::Main();
    // If one of these is missing, the text still appears, at the place it had before.
    if (map && map->currentPlayerTile && camera) {
        constexpr vec2 margin{150, 400};
        vec2 hero = camera->ToScreen(map->currentPlayerTile->GetTransform().Position());
        // Kept inside the margins: on a screen of 1080 by 1920, a hero at (50, 1500) gives (50,
        // 1650), which becomes (150, 1520). The screen has to be at least 300 by 800, or the lower
        // bound would exceed the upper.
        place->SetPosition(vec3(glm::clamp(hero + vec2(0, 150), margin, Screen::Size() - margin), 0));
    }
    text->text = amount;
    textAnimator->Play("Show");
}

void MapUIDamageFeedback::Start() {
    // Without a bus at this moment the feedback stays silent, as Start does not try again.
    if (auto* bus = Game().GameEventSystem()) bus->AddEventListener(this, &MapUIDamageFeedback::Show);
}
void MapUIDamageFeedback::Show(const PlayerReceivedMapEventDamage& event) {
    if (auto* camera = Camera::Main()) Tween::ShakeRotation(camera, stg, duration, vibrato);
    Flash("-" + NumberText(event.damageAmount));
    AudioSystem::TriggerEvent("SlimeHurt");
}

void MapUIHealFeedback::Start() {
    if (auto* bus = Game().GameEventSystem()) bus->AddEventListener(this, &MapUIHealFeedback::Show);
}
void MapUIHealFeedback::Show(const PlayerReceivedMapEventHealth& event) {
    // A perk may strengthen the hero without healing him.
    Flash(event.HealAmount > 0 ? "+" + NumberText(event.HealAmount) : "");
    // Sounds in both cases, also when the text is left empty.
    AudioSystem::TriggerEvent("OnHeal");
}
