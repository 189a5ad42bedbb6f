/*
 * Keeps open dialogs in a stack whose last living entry is in front, and moves each through two
 * lists: open until its closing begins, then closing until that has ended, when its object is
 * destroyed. The dialogs' own close events drive both moves. Entries are references that can go
 * empty, so lookups skip those and removals sweep them out along the way.
 */
#include "app/popup_manager.h"

#include "app/popups_overlays_handler.h"
#include "engine/ui/canvas.h"
#include "services/crash_report_context.h"

REFLECTION_TYPE(PopupManager, Component)

void PopupManager::Awake() {
    if (!ClaimInstance(this)) return GetObject().Destroy();
    canvas = Get<Canvas>();
}

BasePopUp& PopupManager::Make(const TemplateRef& popup, Object* parent) {
    auto* previous = CurrentActivePopup();
    if (!parent) parent = previous ? previous->GetObject().Parent() : &GetObject();
    return *popup.Instantiate<BasePopUp>(parent);
}

void PopupManager::Open(BasePopUp& popup, bool previousStaysUsable) {
    // Has to come before the push: afterwards CurrentActivePopup would answer the new dialog
    // itself.
    if (auto* previous = CurrentActivePopup()) previous->SetInteractablesActive(previousStaysUsable);
    allPopupsActive.push_back(&popup);
    popup.Open();
    // One that found nothing to show may have closed itself by now.
    if (popup.IsClosing()) OnBeforePopupClose(&popup);
    else popup.OnBeforeClose.Add(this, &PopupManager::OnBeforePopupClose);
    // Closing may even have ended inside Open, before OnClose had a listener here, so the last
    // step is made up by hand as well.
    if (popup.HasClosed()) OnPopupClose(&popup);
    OnPopupOpen.Raise(&popup);
    CrashReportContext::TrackActionPopupOpened(popup.GetObject().name);
}

void PopupManager::OnBeforePopupClose(BasePopUp* popup) {
    // Asked before the erase, which would change the answer. With A, B and C open, the end of B
    // leaves C as it is, while the end of C shows B and makes it usable again.
    bool wasInFront = CurrentActivePopup() == popup;
    std::erase_if(allPopupsActive, [&](auto& each) { return !each || each == popup; });
    if (auto* next = CurrentActivePopup(); next && wasInFront) {
        next->GetObject().SetActive(true);
        next->SetInteractablesActive(true);
    }
    ClosingPopups.push_back(popup);
    popup->OnClose.Add(this, &PopupManager::OnPopupClose);
}

void PopupManager::OnPopupClose(BasePopUp* popup) {
    std::erase_if(ClosingPopups, [&](auto& each) { return !each || each == popup; });
    popup->GetObject().Destroy();
}

void PopupManager::HideCovered() {
    for (auto* popup : AllActivePopups()) popup->GetObject().SetActive(popup == CurrentActivePopup());
}

void PopupManager::CloseAllPopups(bool instant) {
    if (auto* overlays = PopupsOverlaysHandler::Instance()) overlays->ActivateButtons(false);
    // One that is closing already goes on by itself: it may be the one that called for this.
    auto next = [this] {
        // Fetched anew for each pass, because closing a dialog takes it out of allPopupsActive.
        auto open = AllActivePopups();
        auto found = std::find_if(open.begin(), open.end(), [](auto* popup) { return !popup->IsClosing(); });
        return found == open.end() ? nullptr : *found;
    };
    while (auto* popup = next()) instant ? popup->CloseInstant() : popup->Close();
    allPopupsActive.clear();
    // Dialogs still on their way out keep their OnClose listener and are destroyed by it, but
    // IsAnyPopupBeingClosed no longer counts them.
    ClosingPopups.clear();
}

BasePopUp* PopupManager::CurrentActivePopup() const {
    auto front = std::find_if(allPopupsActive.rbegin(), allPopupsActive.rend(), [](auto& each) { return !!each; });
    return front == allPopupsActive.rend() ? nullptr : front->Get();
}

std::vector<BasePopUp*> PopupManager::AllActivePopups() const {
    std::vector<BasePopUp*> all;
    for (auto popup = allPopupsActive.rbegin(); popup != allPopupsActive.rend(); ++popup)
        if (*popup) all.push_back(popup->Get());
    return all;
}

bool PopupManager::IsAnyPopupBeingClosed() const {
    return std::any_of(ClosingPopups.begin(), ClosingPopups.end(), [](auto& each) { return !!each; });
}
