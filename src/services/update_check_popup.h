// Shows whether there is a newer version of the game.
#pragma once

#include "app/base_pop_up.h"
#include "engine/text/texts.h"

// Calls RefreshUpdateState on every Update instead of waiting to be told of a change, so that
// method must bear being run again and again while the popup lives.
class Button;
class Label;

class UpdateCheckPopup : public BasePopUp {
public:
    REFLECTED_TYPE(UpdateCheckPopup)

protected:
    void Start() override;
    void Update() override { RefreshUpdateState(); }

private:
    void RefreshUpdateState();

    Ref<Object> processingView, noUpdatesAvailableView, updateAvailableView, updateButtonView, updateInProgressView;
    Ref<Button> checkForUpdatesButton, updateButton;
    Ref<Label> latestVersionLabel;
    LocalizedText localizedLatestVersionText;
};
