// A row of tabs at the foot of the screen: a tap chooses one, and so does a finger that glides over them.
#pragma once

#include "city/feature_button.h"
#include "engine/ui/pointer.h"

class Animator;

class UIBottomMenuBar : public Component, public Pressable, public Hoverable {
public:
    REFLECTED_TYPE(UIBottomMenuBar)

    Event<int> OnButtonSelected, OnSubtabButtonSelected; // by their place in the two lists; the city has no subtabs yet

    FeatureButton* CurrentSelectedBtn() const { return selected.Get(); }
    FeatureSubtabButton* CurrentSelectedSubtabBtn() const { return selectedSubtab.Get(); }
    const std::vector<Ref<FeatureButton>>& AllMenuButtons() const { return allMenuButtons; }
    const std::vector<Ref<FeatureSubtabButton>>& AllSubMenuButtons() const { return allSubMenuButtons; }

    FeatureButton& CreateNewFeatureButton(const SpriteRef& icon, const LocalizedText& title, bool locked);
    void AddNewButton(FeatureButton& button, bool locked);
    void AddNewFeatureSubTabButton(FeatureSubtabButton& subtab, bool locked);

    void Press(FeatureButton& button); // as a finger does
    void ChangeCurrentSelectedButton(FeatureButton& button);
    void ChangeCurrentSelectedButton(FeatureSubtabButton& subtab);
    void ShowSelected(FeatureButton& button); // chosen in another way; it may be locked
    void UnSelectAllButtons();

    void Active(bool show); // slides in or out
    bool IsShown() const { return isShown; }
    void BlockInputAllButtons(bool block);
    void CheckNotificationIcons();

    void OnPointerDown(PointerEvent& event) override;
    void OnPointerMove(PointerEvent& event) override;
    void OnPointerUp(PointerEvent&) override { dragging = false; }

private:
    void SelectUnder(const PointerEvent& event);
    static void Refuse(BarButton& button);

    std::vector<Ref<FeatureButton>> allMenuButtons;
    std::vector<Ref<FeatureSubtabButton>> allSubMenuButtons;
    Ref<FeatureButton> selected;
    Ref<FeatureSubtabButton> selectedSubtab;
    TemplateRef featureButtonTemplate;
    bool dragging = false, isShown = true;
};
