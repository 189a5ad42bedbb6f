// The dialogs of a scene: opens them in front of each other, and lets the player use the one in front.
#pragma once

#include "app/base_pop_up.h"
#include "engine/scenes.h"

class Canvas;

class PopupManager : public Component, public Single<PopupManager> {
public:
    REFLECTED_TYPE(PopupManager)

    Event<BasePopUp*> OnPopupOpen; // after every opening
    Ref<Canvas> canvas;            // its own

    // "RewardPopup" for assets/templates/Popups/RewardPopup.json. Throws when there is no such dialog, so what
    // is answered can be used at once:
    //     PopupManager::Instance()->OpenPopup<RewardPopup>("RewardPopup")->Setup(reward);
    template <class T = BasePopUp> T* OpenPopup(std::string_view popupName, Object* parent = nullptr) {
        return OpenPopup<T>(TemplateRef{"Popups/" + std::string(popupName)}, parent);
    }
    // Without a parent it lies in front of the dialog that is open, wherever that lies.
    template <class T = BasePopUp>
    T* OpenPopup(const TemplateRef& popup, Object* parent = nullptr, bool previousStaysUsable = false) {
        auto* opened = &Make(popup, parent);
        if (auto* fitting = dynamic_cast<T*>(opened)) {
            Open(*opened, previousStaysUsable);
            return fitting;
        }
        opened->GetObject().Destroy();
        throw std::runtime_error("the dialog " + popup.path + " is of another kind");
    }
    void HideCovered(); // who lies behind the one in front comes when that closes
    void CloseAllPopups(bool instant);

    BasePopUp* CurrentActivePopup() const;           // the one in front; none when none is open
    std::vector<BasePopUp*> AllActivePopups() const; // the one in front first
    bool ArePopupsOpen() const { return CurrentActivePopup(); }
    bool IsAnyPopupBeingClosed() const;
    Canvas* PopupCanvas() const { return canvas.Get(); }

protected:
    void Awake() override;

private:
    BasePopUp& Make(const TemplateRef& popup, Object* parent);
    void Open(BasePopUp& popup, bool previousStaysUsable);
    void OnBeforePopupClose(BasePopUp* popup);
    void OnPopupClose(BasePopUp* popup);

    std::vector<Ref<BasePopUp>> allPopupsActive; // the one in front last
    std::vector<Ref<BasePopUp>> ClosingPopups;
};
