/*
 * Takes a dialog from opening to the end of its closing. Close and CloseInstant share the flag
 * closing, so the first of them wins and the other does nothing. OnClose is raised in
 * AnimatorInvokeClose, which the flag closed keeps to a single time. With an animator the close
 * clip has to call that method; without one Close does so itself.
 */
#include "app/base_pop_up.h"

#include "app/audio_system.h"
#include "engine/motion/animator.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas_group.h"
#include "services/crash_report_context.h"

REFLECTION_TYPE(BasePopUp, Component, CanvasGroup)

BasePopUp::BasePopUp() = default;
BasePopUp::~BasePopUp() = default;

void BasePopUp::Awake() {
    anim = Get<Animator>();
    if (!CanvasGroup) CanvasGroup = Get<::CanvasGroup>();
}

void BasePopUp::Open() {
    AudioSystem::TriggerEvent("OnPopupOpen");
    OnBeforeOpened.Raise(this);
    // A listener of OnBeforeOpened may have closed the dialog already; its touches must then stay
    // off.
    if (!closing) SetInteractablesActive(true);
}

void BasePopUp::SetInteractablesActive(bool active) {
    if (CanvasGroup) CanvasGroup->interactable = CanvasGroup->blocksRaycasts = active;
}

bool BasePopUp::TakesTouches() const { return !closing && (!CanvasGroup || CanvasGroup->interactable); }

void BasePopUp::Close() {
    if (std::exchange(closing, true)) return;
    CrashReportContext::TrackActionPopupClosed(GetObject().name);
    OnBeforeClose.Raise(this);
    SetInteractablesActive(false);
    if (anim) anim->SetTrigger("DoTransitionOut");
    else AnimatorInvokeClose();
}

void BasePopUp::CloseInstant() {
    // Once Close has begun, the clip that it started is left to finish.
    if (std::exchange(closing, true)) return;
    OnBeforeClose.Raise(this);
    AnimatorInvokeClose();
}

void BasePopUp::AnimatorInvokeOpen() { OnOpened.Raise(this); }

void BasePopUp::AnimatorInvokeClose() {
    if (!std::exchange(closed, true)) OnClose.Raise(this);
}

namespace {

// On a button of a dialog: closes it.
class ClosesPopup : public Component {
    REFLECT_TYPE(ClosesPopup, Component)

protected:
    void Start() override {
        // Close is virtual: through this pointer a dialog's own override runs.
        if (auto* popup = GetObject().GetInParents<BasePopUp>())
            Ref<Button>(Get<Button>())->OnClick.Add(popup, &BasePopUp::Close);
    }
};

} // namespace
