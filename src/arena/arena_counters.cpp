/*
 * Shows how the arena run stands, as the number of the coming round and the lives lost. A stored
 * flag for each life decides whether its loss is animated or simply shown.
 */
#include "arena/arena_counters.h"

#include "app/localize_smart_text.h"
#include "arena/arena_manager.h"
#include "engine/motion/tween.h"
#include "engine/storage/preferences.h"
#include "engine/ui/image.h"

REFLECTION_TYPE(ArenaRoundCounter, Component, roundLabel)
REFLECTION_TYPE(ArenaDefeatsCounter, Component, lives, lostColor)

// Both are set as soon as they wake: a run that is over is closed a moment later.
void ArenaRoundCounter::Awake() {
    // Levels count from 0, so 2 shows round 3; the cap holds the number after the last round.
    roundLabel->Setup(std::min(ArenaManager::ArenaState().arenaLevel + 1, ArenaManager::TOTAL_ROUNDS));
}

void ArenaDefeatsCounter::Awake() {
    auto lost = size_t(ArenaManager::CurrentDefeats());
    // More defeats than pictures must not read past the list.
    for (size_t i = 0; i < std::min(lost, lives.size()); i++) {
        auto key = ANIMATION_KEY + std::to_string(i);
        bool wasSeen = Preferences::GetInt(key) == 1;
        // Stored before the animation plays, so the loss is played once even if the scene is left
        // early.
        Preferences::SetInt(key, 1);
        if (wasSeen) {
            lives[i]->color = lostColor;
            continue;
        }
        Tween::PunchScale(lives[i], 0.6f, 0.5f).Delay(0.5f);
        Tween::Tint(lives[i], lostColor, 0.5f).Delay(0.5f);
    }
}
