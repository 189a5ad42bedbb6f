// The panels over the run map. Every dialog of a tile opens through them.
#pragma once

#include "engine/object.h"

class BasePopUp;
class OptionPopup;

class MapUI : public Component {
public:
    REFLECTED_TYPE(MapUI)

    Event<> OnOptionEnded;        // a tile's dialog is done with it
    Event<> OnCenterPlayerButton; // the camera shall return to the hero
    Event<> OnCenitalCamera;      // the camera shall look from above, or no longer

    // A dialog of the tile where the hero stands; throws when there is none of this name.
    OptionPopup* OpenPopup(const std::string& name);
    void EnableButtons(bool enable);
    void FeedbackMissingKey();

private:
    void OptionEnd(OptionPopup* popup);
    void OnPopupClosed(BasePopUp* popup);
};
