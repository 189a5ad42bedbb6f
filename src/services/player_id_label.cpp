/*
 * Shows a signed-in player's id beside a button that copies it; the copy is taken from the label's
 * own text.
 */
#include "services/player_id_label.h"

#include "engine/device.h"
#include "engine/motion/tween.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "services/authorization_manager.h"

REFLECTION_TYPE(PlayerIDLabel, Component, userIDLabel, playerIdCopiedMessage, copyButton)

void PlayerIDLabel::Start() {
    copyButton->OnClick.Add(this, &PlayerIDLabel::CopyPlayerIDToClipboard);
    // Sign-in may be over before this starts, and then the event below would come too late.
    RefreshPlayerID();
    if (auto* manager = AuthorizationManager::Instance())
        manager->OnInitialized.Add(this, &PlayerIDLabel::RefreshPlayerID);
}

void PlayerIDLabel::RefreshPlayerID() {
    bool known = AuthorizationManager::IsInitialized() && AuthorizationManager::IsAuthorized();
    userIDLabel->text = known ? AuthorizationManager::PlayerId() : "";
    userIDLabel->GetObject().SetActive(known);
    copyButton->GetObject().SetActive(known);
}

void PlayerIDLabel::CopyPlayerIDToClipboard() {
    Device::CopyToClipboard(userIDLabel->text);
    // Ends the animation of an earlier tap, so two don't move the same message.
    Tween::CompleteAll(playerIdCopiedMessage);
    playerIdCopiedMessage->GetObject().SetActive(true);
    // InQuart fades late: halfway through, only 0.5^4, about 6%, is gone.
    Tween::Fade(playerIdCopiedMessage, 0, 1).From(1).Ease(Ease::InQuart);
    Tween::MoveLocalY(playerIdCopiedMessage, 200, 1).From(0);
}
