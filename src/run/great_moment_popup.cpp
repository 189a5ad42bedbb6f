/*
 * Shows a list of moments in one popup. ShowNext fills in the next one and starts Last, which
 * brings in the panel, waits and calls ShowNext again; Skip takes the same step early, and after
 * the last moment the popup closes. All times are unscaled, so slowed or paused game time doesn't
 * hold it up.
 */
#include "run/great_moment_popup.h"

#include "app/audio_system.h"
#include "app/popup_manager.h"
#include "cosmetics/player_view_loader.h"
#include "engine/motion/tween.h"
#include "engine/text/localized_label.h"
#include "engine/time.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"

REFLECTION_TYPE(GreatMomentPopup, BasePopUp, picture, hero, what, who, panel)

GreatMomentPopup* GreatMomentPopup::Show(std::vector<Moment> moments) {
    auto* popups = PopupManager::Instance();
    if (moments.empty() || !popups) return nullptr;
    auto* popup = popups->OpenPopup<GreatMomentPopup>("GreatMomentPopup");
    popup->moments = std::move(moments);
    popup->ShowNext();
    return popup;
}

void GreatMomentPopup::ShowNext() {
    // A tap can still arrive while the popup closes.
    if (IsClosing()) return;
    if (shown == moments.size()) return Close();
    auto& moment = moments[shown++];
    picture->sprite = moment.picture;
    picture->GetObject().SetActive(moment.heroClass.empty());
    hero->GetObject().SetActive(!moment.heroClass.empty());
    if (!moment.heroClass.empty()) hero->LoadView(moment.heroClass);
    LocalizedLabel::Show(*what, moment.what);
    LocalizedLabel::Show(*who, moment.who);
    since = Clock::unscaledTime;
    // The old timer must not go on, or it would cut the next moment short after a tap.
    StopTask(lasting);
    lasting = StartTask(Last());
}

Task<> GreatMomentPopup::Last() {
    constexpr float silence = 0.5f, seconds = 2.4f;
    panel->GetTransform().SetLocalScale(0);
    co_await UnscaledSeconds(silence);
    AudioSystem::TriggerEvent("OnGreatMoment");
    Tween::Scale(panel, 1, 0.35f).From(0.4f).Ease(Ease::OutBack).Unscaled();
    co_await UnscaledSeconds(seconds);
    ShowNext();
}

// Who still taps because of the fight before has to see it, too.
void GreatMomentPopup::Skip() {
    // Counted from ShowNext, so the 0.5 seconds of silence are included and about 0.7 seconds
    // remain to see the panel.
    constexpr double least = 1.2;
    if (Clock::unscaledTime - since > least) ShowNext();
}
