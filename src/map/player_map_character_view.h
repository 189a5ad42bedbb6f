// The hero on the map of a run.
#pragma once

#include "core/player_derav_skin_selection.h"
#include "engine/object.h"

class Animator;

class PlayerMapCharacterView : public Component {
public:
    REFLECTED_TYPE(PlayerMapCharacterView)

    void LoadView(const std::string& className, const PlayerDeravSkinSelection& selection);
    void RunningThroughMap(bool isRunning);

private:
    Ref<Animator> anim;
};
