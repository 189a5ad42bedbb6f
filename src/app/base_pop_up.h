// What every dialog of the game is: opened by the popup manager, closed by itself or by whoever has it.
#pragma once

#include "engine/object.h"

class Animator;
class CanvasGroup;

// A dialog's own component stands on the root of its template, which derives from "Ui/Dialog". An
// override of Open fills the dialog, one of Close saves what was chosen; both end with the base's.
class BasePopUp : public Component {
public:
    REFLECTED_TYPE(BasePopUp)
    REFLECT_METHODS(AnimatorInvokeOpen, AnimatorInvokeClose)

    BasePopUp();
    ~BasePopUp() override;

    Event<BasePopUp*> OnBeforeOpened; // nobody listens yet
    Event<BasePopUp*> OnOpened;       // the open animation has ended
    Event<BasePopUp*> OnBeforeClose;  // closing starts
    Event<BasePopUp*> OnClose;        // the close animation has ended; the dialog is gone after this frame

    Ref<::CanvasGroup> CanvasGroup; // the one beside this component unless the template names another

    virtual void Open();
    virtual void AnimatorInvokeOpen(); // called by the open clip
    virtual void Close();
    virtual void CloseInstant();
    virtual void SetInteractablesActive(bool active);
    void AnimatorInvokeClose(); // called by the close clip

    bool TakesTouches() const;
    bool IsClosing() const { return closing; } // from the start of closing on
    bool HasClosed() const { return closed; }

protected:
    void Awake() override; // an override calls this one first

    Ref<Animator> anim;

private:
    bool closing = false, closed = false;
};
