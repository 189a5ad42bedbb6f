/*
 * Shows whether the player is signed out, a guest or signed in, and lets a guest link an account.
 * Start ties the events of the accounts, the network and the authorization to RefreshState, which
 * works out the whole display anew from the current state. A linking attempt swaps the button for
 * the busy view until RefreshState runs again.
 */
#include "services/settings_networking.h"

#include "engine/text/localized_label.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "platform/platform.h"
#include "services/authorization_manager.h"
#include "services/network_manager.h"
#include "services/player_id_label.h"

REFLECTION_TYPE(SettingsNetworking, Component, playerIDLabel, networkStateResponseLabel, manualSignInButton,
                networkExtraInfoButton, networkExtraInfoCloseButton, networkExtraInfoPanel, manualSignInButtonContainer,
                networkRefreshingButtonContainer, networkNotAuthorizedStateResponseLocalizedLabel,
                networkGuestStateResponseLocalizedLabel, networkSignedInStateResponseLocalizedLabel)

void SettingsNetworking::Start() {
    manualSignInButton->OnClick.Add(this, &SettingsNetworking::TryManualAccountLink);
    networkExtraInfoButton->OnClick.Add(this, [this] { networkExtraInfoPanel->SetActive(true); });
    networkExtraInfoCloseButton->OnClick.Add(this, [this] { networkExtraInfoPanel->SetActive(false); });

    auto& accounts = *Platform::Get().accounts;
    for (auto* event : {&accounts.OnSignedIn, &accounts.OnSignedOut, &accounts.OnExpired})
        event->Add(this, &SettingsNetworking::RefreshState);
    if (auto* network = NetworkManager::Instance())
        network->OnNetworkReachabilityChanged.Add(this, [this](bool) { RefreshState(); });
    if (auto* manager = AuthorizationManager::Instance()) {
        manager->OnInitialized.Add(this, &SettingsNetworking::RefreshState);
        manager->AuthorizationHandler().OnAfterSignedIn.Add(this, &SettingsNetworking::RefreshState);
    }
    // Events raised before the handlers were added are lost to this component, so the first
    // display is drawn by hand.
    RefreshState();
}

void SettingsNetworking::RefreshState() {
    playerIDLabel->RefreshPlayerID();
    // Authorization is asked about once it is initialized, and guest is true just for an
    // authorized player. That is why the label below can test for not authorized first and for
    // guest second.
    bool authorized = AuthorizationManager::IsInitialized() && AuthorizationManager::IsAuthorized();
    bool guest = authorized && AuthorizationManager::IsGuest();
    networkRefreshingButtonContainer->SetActive(false);
    manualSignInButtonContainer->SetActive(guest && NetworkManager::HasInternetConnection());
    LocalizedLabel::Show(*networkStateResponseLabel, !authorized ? networkNotAuthorizedStateResponseLocalizedLabel
                                                     : guest     ? networkGuestStateResponseLocalizedLabel
                                                                 : networkSignedInStateResponseLocalizedLabel);
}

void SettingsNetworking::TryManualAccountLink() {
    if (!AuthorizationManager::IsInitialized() || !AuthorizationManager::IsGuest()) return;
    manualSignInButtonContainer->SetActive(false);
    networkRefreshingButtonContainer->SetActive(true);
    // It goes on when the settings are closed: half signed in, the player would be nobody.
    auto& handler = AuthorizationManager::Instance()->AuthorizationHandler();
    // The sign-in belongs to the handler, while the task that waits for it belongs to this
    // component. Closing the settings can thus end the waiting without ending the sign-in.
    StartTask(WaitForSignIn(Tasks::Start(&handler, handler.ManualTrySignIn())));
}

Task<> SettingsNetworking::WaitForSignIn(TaskHandle signIn) {
    // Waits for the end, whatever the outcome. The refresh then removes the busy view, and
    // somebody who is still a guest with a connection gets the button back.
    co_await Ended(signIn);
    RefreshState();
}
