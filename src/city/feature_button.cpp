/*
 * Gives the tabs of the bottom bar and their subtabs their look and behaviour: locking, choosing
 * and the marks for news. The shared base moves, scales and tints the icon and raises OnSelected;
 * a tab also widens, unfolds its subtabs and shows whether one of them has news. A blocked button
 * ignores Select and UnSelect alike, and a tab hands the block on to its subtabs.
 */
#include "city/feature_button.h"

#include "app/audio_system.h"
#include "city/notification_icons.h"
#include "engine/motion/tween.h"
#include "engine/text/localized_label.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "engine/ui/layout.h"

REFLECTION(BarButton, Component, localizedStringTitle, chosen, icon, lockedIcon, selectedIconPos, unselectedIconPos,
           selectedIconScale, selectedIconColor, unselectedIconColor, transitionDuration)
REFLECTION_TYPE(FeatureButton, BarButton, subTabContainer, titleLabel, picture, shadow, layoutElement, selectedWidth,
                notificationIcon, chosenNews)
REFLECTION_TYPE(FeatureSubtabButton, BarButton, notificationIcon)

void BarButton::SetLocked(bool nowLocked) {
    locked = nowLocked;
    icon->SetActive(!locked);
    lockedIcon->SetActive(locked);
}

void BarButton::Select() {
    // While input is blocked, calls from code are dropped just like presses: neither the look
    // changes nor is OnSelected raised.
    if (blockInput) return;
    chosen->SetActive(true);
    MoveIcon(selectedIconPos, selectedIconScale, selectedIconColor);
    AudioSystem::TriggerEvent("OnTabChange");
    OnSelected.Raise();
}

void BarButton::UnSelect() {
    if (blockInput) return;
    chosen->SetActive(false);
    MoveIcon(unselectedIconPos, 1, unselectedIconColor);
}

void BarButton::MoveIcon(vec2 place, float scale, Color color) {
    // Ends what an earlier change began, so that a quick switch starts from where the icon is now
    // and no old tween pulls it back.
    Tween::KillAll(icon);
    Tween::MoveAnchored(icon, place, transitionDuration);
    Tween::Scale(icon, scale, transitionDuration);
    Tween::Tint(icon, color, transitionDuration);
}

void FeatureButton::Setup(const SpriteRef& sprite, const LocalizedText& title) {
    picture->sprite = sprite;
    localizedStringTitle = title;
    ShowTitle(title);
}

void FeatureButton::ShowTitle(const LocalizedText& title) { LocalizedLabel::Show(*titleLabel, title); }

void FeatureButton::SetLocked(bool nowLocked) {
    BarButton::SetLocked(nowLocked);
    titleLabel->GetObject().SetActive(!nowLocked);
    // The shadow takes over the picture of this moment. A sprite set later by Setup reaches it
    // only at the next SetLocked.
    shadow->sprite = picture->sprite;
}

void FeatureButton::Select() {
    // Checked here as well as in the base, or a blocked tab would still unfold and widen before
    // the base refused.
    if (blockInput) return;
    ShowSubFeatures(true);
    Tween::FlexibleSize(layoutElement, {selectedWidth, 1}, 0.15f);
    BarButton::Select();
}

void FeatureButton::UnSelect() {
    if (blockInput) return;
    ShowSubFeatures(false);
    Tween::FlexibleSize(layoutElement, {1, 1}, 0.15f);
    BarButton::UnSelect();
}

void FeatureButton::ShowSubFeatures(bool show) {
    if (allSubMenuButtons.empty()) return;
    Tween::CompleteAll(subTabContainer);
    // Only the height changes: 0 folds the container flat, 1 opens it fully.
    Tween::Scale(subTabContainer, {1, show ? 1.f : 0.f, 1}, 0.1f);
    // Subtabs are reset on opening as well as on folding, so whoever wants one chosen has to
    // select it after this.
    for (auto& subtab : allSubMenuButtons) subtab->UnSelect();
    ShowNewsOfSubtabs();
}

void FeatureButton::BlockInput(bool block) {
    blockInput = block;
    for (auto& subtab : allSubMenuButtons) subtab->BlockInput(block);
}

void FeatureButton::CheckNotificationIcon() {
    // The subtabs go first, because the mark of the tab is read from theirs.
    for (auto& subtab : allSubMenuButtons) subtab->CheckNotificationIcon();
    ShowNewsOfSubtabs();
}

void FeatureButton::ShowNews(bool show) {
    notificationIcon->SetActive(show);
    if (chosenNews) chosenNews->SetActive(show);
}

// any_of gives false for an empty list, so a tab without subtabs has its mark switched off here.
void FeatureButton::ShowNewsOfSubtabs() {
    ShowNews(std::any_of(allSubMenuButtons.begin(), allSubMenuButtons.end(),
                         [](auto& subtab) { return subtab->HasNews(); }));
}

void FeatureSubtabButton::Select() {
    BarButton::Select();
    // Runs even when the base has returned early because input is blocked, so the mark is
    // refreshed in either case.
    CheckNotificationIcon();
}
void FeatureSubtabButton::UnSelect() {
    BarButton::UnSelect();
    CheckNotificationIcon();
}
void FeatureSubtabButton::CheckNotificationIcon() {
    if (notificationIcon) notificationIcon->UpdateView();
}
// A subtab without a notification icon counts as having no news, and so never lights the mark of
// its tab.
bool FeatureSubtabButton::HasNews() const { return notificationIcon && notificationIcon->NotificationIconActive(); }
