// Shows the player's online id, and copies it for a message to whoever can help.
#pragma once

#include "engine/component.h"

class Button;
class Label;

class PlayerIDLabel : public Component {
public:
    REFLECTED_TYPE(PlayerIDLabel)

    void RefreshPlayerID(); // hidden while nobody is signed in

protected:
    void Start() override;

private:
    void CopyPlayerIDToClipboard();

    Ref<Label> userIDLabel, playerIdCopiedMessage;
    Ref<Button> copyButton;
};
