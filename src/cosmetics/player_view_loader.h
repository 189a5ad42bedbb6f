// A hero in a dialog or on a panel, in the clothes of the moment. One unit of the figure is one of the object that
// this stands on: scale it to the width that the hero should have; its feet stand at the object's place.
#pragma once

#include "core/player_derav_skin_selection.h"
#include "engine/object.h"

class PlayerViewLoader : public Component {
public:
    REFLECTED_TYPE(PlayerViewLoader)

    Object* CharacterView() const { return characterView.Get(); }

    void LoadView(const std::string& className, const PlayerDeravSkinSelection& look); // replaces the last one
    void LoadView(const std::string& className); // in what the heroes of this class wear at the Basin

private:
    Ref<Object> characterView;
};
