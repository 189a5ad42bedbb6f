/*
 * Keeps one tab of the bar selected, with at most one subtab, and tells listeners by index when
 * the choice changes. Pointer events go through SelectUnder and code goes through Press; both end
 * in ChangeCurrentSelectedButton, which passes over locked tabs and the current one. ShowSelected
 * does the visible part and raises nothing, so it also serves when the choice was made elsewhere.
 */
#include "city/ui_bottom_menu_bar.h"

#include "app/hint.h"
#include "engine/motion/animator.h"
#include "engine/motion/tween.h"
#include "engine/ui/selectable.h"

REFLECTION_TYPE(UIBottomMenuBar, Component, featureButtonTemplate)

template <class T> static int IndexOf(const std::vector<Ref<T>>& list, const T& one) {
    // Gives the size of the list if the button is not in it, so buttons must be added before they
    // are chosen.
    return int(std::find(list.begin(), list.end(), &one) - list.begin());
}

FeatureButton& UIBottomMenuBar::CreateNewFeatureButton(const SpriteRef& icon, const LocalizedText& title, bool locked) {
    auto& button = *featureButtonTemplate.Instantiate<FeatureButton>(&GetObject());
    button.Setup(icon, title);
    AddNewButton(button, locked);
    return button;
}

void UIBottomMenuBar::AddNewButton(FeatureButton& button, bool locked) {
    button.SetLocked(locked);
    button.UnSelect();
    // The order of adding is the index that OnButtonSelected reports, so listeners depend on it.
    allMenuButtons.push_back(&button);
}

void UIBottomMenuBar::AddNewFeatureSubTabButton(FeatureSubtabButton& subtab, bool locked) {
    subtab.SetLocked(locked);
    subtab.UnSelect();
    allSubMenuButtons.push_back(&subtab);
}

void UIBottomMenuBar::ChangeCurrentSelectedButton(FeatureButton& button) {
    // A finger resting on the current tab gets here again and again; this keeps the event to real
    // changes.
    if (selected == &button || button.Locked()) return;
    ShowSelected(button);
    OnButtonSelected.Raise(IndexOf(allMenuButtons, button));
}

void UIBottomMenuBar::ShowSelected(FeatureButton& button) {
    for (auto& other : allMenuButtons)
        if (!(other == &button)) other->UnSelect();
    selected = &button;
    // A tab with subtabs opens on its first one and shows that one's title instead of its own.
    selectedSubtab = button.allSubMenuButtons.empty() ? nullptr : button.allSubMenuButtons.front();
    button.ShowTitle(selectedSubtab ? selectedSubtab->localizedStringTitle : button.localizedStringTitle);
    button.Select();
    if (selectedSubtab) selectedSubtab->Select();
}

void UIBottomMenuBar::ChangeCurrentSelectedButton(FeatureSubtabButton& subtab) {
    auto& parent = *subtab.featureButton;
    if (selectedSubtab == &subtab || subtab.Locked() || parent.Locked()) return;
    // Comes first, since it selects the parent's first subtab, which the lines below then replace.
    // Gliding to the second subtab of another tab thus raises OnButtonSelected and then
    // OnSubtabButtonSelected. If the parent is already selected, only the second is raised.
    ChangeCurrentSelectedButton(parent);
    for (auto& other : allSubMenuButtons)
        if (!(other == &subtab)) other->UnSelect();
    selectedSubtab = &subtab;
    parent.ShowTitle(subtab.localizedStringTitle);
    subtab.Select();
    OnSubtabButtonSelected.Raise(IndexOf(allSubMenuButtons, subtab));
}

void UIBottomMenuBar::UnSelectAllButtons() {
    for (auto& button : allMenuButtons) button->UnSelect();
    // Forgotten too, or a tap on the same tab would count as no change.
    selected = nullptr;
    selectedSubtab = nullptr;
}

void UIBottomMenuBar::Active(bool show) {
    isShown = show;
    auto* animator = Get<Animator>();
    // Takes back the opposite trigger if it is still waiting, so that a quick hide after a show
    // does not slide the bar in again.
    animator->ResetTrigger(show ? "Hide" : "Show");
    animator->SetTrigger(show ? "Show" : "Hide");
}

void UIBottomMenuBar::BlockInputAllButtons(bool block) {
    for (auto& button : allMenuButtons) button->BlockInput(block);
}

void UIBottomMenuBar::CheckNotificationIcons() {
    for (auto& button : allMenuButtons) button->CheckNotificationIcon();
}

void UIBottomMenuBar::OnPointerDown(PointerEvent& event) {
    dragging = true;
    // Passes over locked tabs in silence, so only a tap, not a glide, gets the refusal below.
    SelectUnder(event);
    if (event.hits.empty()) return;
    auto* button = event.hits[0]->GetInParents<BarButton>();
    if (button && button->Locked()) Refuse(*button);
}

void UIBottomMenuBar::Refuse(BarButton& button) {
    // Ends a shake still running, so that quick taps each start from the rest position and do not
    // leave the button askew.
    Tween::CompleteAll(button);
    Tween::PunchRotation(button, 4, 0.25f);
    Selectable::OnRefused.Raise();
    if (button.lockedReason) Hint::Say(button.GetObject(), button.lockedReason);
}

void UIBottomMenuBar::Press(FeatureButton& button) {
    // Unlike a finger, code can call this while the bar is hidden.
    if (!isShown || !GetObject().IsActiveInTree()) return;
    if (button.Locked()) Refuse(button);
    else ChangeCurrentSelectedButton(button);
}

void UIBottomMenuBar::OnPointerMove(PointerEvent& event) {
    if (dragging) SelectUnder(event);
}

void UIBottomMenuBar::SelectUnder(const PointerEvent& event) {
    if (event.hits.empty()) return;
    // The subtab is asked for first: where a hit lies within both a subtab and a tab, the more
    // precise choice wins.
    if (auto* subtab = event.hits[0]->GetInParents<FeatureSubtabButton>()) ChangeCurrentSelectedButton(*subtab);
    else if (auto* button = event.hits[0]->GetInParents<FeatureButton>()) ChangeCurrentSelectedButton(*button);
}
