// The account in the settings: who the player is online, and a guest's way to keep their game safe.
#pragma once

#include "engine/object.h"
#include "engine/text/texts.h"

class Button;
class Label;
class PlayerIDLabel;

class SettingsNetworking : public Component {
public:
    REFLECTED_TYPE(SettingsNetworking)

    void RefreshState();

protected:
    void Start() override;

private:
    void TryManualAccountLink();
    Task<> WaitForSignIn(TaskHandle signIn);

    Ref<PlayerIDLabel> playerIDLabel;
    Ref<Label> networkStateResponseLabel;
    Ref<Button> manualSignInButton, networkExtraInfoButton, networkExtraInfoCloseButton;
    Ref<Object> networkExtraInfoPanel, manualSignInButtonContainer, networkRefreshingButtonContainer;
    LocalizedText networkNotAuthorizedStateResponseLocalizedLabel, networkGuestStateResponseLocalizedLabel,
        networkSignedInStateResponseLocalizedLabel;
};
