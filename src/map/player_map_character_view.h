// The hero on the map of a run.
#pragma once

#include "core/player_derav_skin_selection.h"
#include "engine/object.h"

class Animator;
class ParticleSystem;

class PlayerMapCharacterView : public Component {
public:
    REFLECTED_TYPE(PlayerMapCharacterView)

    void LoadView(const std::string& className, const PlayerDeravSkinSelection& selection);
    void RunningThroughMap(bool isRunning);
    void LookAlong(vec3 way); // figures are flat: to the left or to the right

private:
    Ref<Animator> anim;             // of the figure
    Ref<ParticleSystem> smokeTrail; // none in panels
};
