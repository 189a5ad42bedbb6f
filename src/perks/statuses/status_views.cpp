/*
 * Moves an effect between two combatants at each update, and picks which of several particle
 * objects is shown for a level.
 */
#include "perks/statuses/status_views.h"

#include "battle/view/battle_character_view.h"
#include "engine/motion/ease.h"
#include "engine/time.h"

REFLECTION_TYPE(GuardLink, Component)
REFLECTION_TYPE(BlessingStatusView, Component, particlesLevels)

void GuardLink::Setup(BattleCharacterView& guard, BattleCharacterView& guarded) {
    from = &guard;
    to = &guarded;
    // Places the link at once, so that it doesn't wait elsewhere for its first update.
    Update();
}

void GuardLink::Update() {
    // Both positions are needed below, so the link ends itself once either combatant is gone.
    if (!from || !to) return GetObject().Destroy();
    float seconds = float(std::fmod(Clock::time, 2)); // there and back
    // At time 2.5 the seconds are 0.5 and the share is rising; at 3.25 they are 1.25, which
    // mirrors to 0.75 on the way back.
    float share = Apply(Ease::InOutSine, seconds < 1 ? seconds : 2 - seconds);
    auto place = [](BattleCharacterView& view) { return view.statusParticles->GetTransform().Position(); };
    GetTransform().SetPosition(glm::mix(place(*from), place(*to), share));
}

// A level without an entry, such as 3 in a list of 3, switches them all off.
void BlessingStatusView::Setup(int level) {
    for (size_t i = 0; i < particlesLevels.size(); i++) particlesLevels[i]->SetActive(int(i) == level);
}
