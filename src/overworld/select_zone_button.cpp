/*
 * Runs one zone's stone on the map: its lock, its title and its answer to a tap. Setup decides the
 * state. A short tap ends in ForceMouseDown, which can also be called directly, and listeners hear
 * of the choice before the sound or the reason for the lock follows. TriggerUnlockAnimation
 * changes only what is seen; Unlocked() goes on answering what Setup was told.
 */
#include "overworld/select_zone_button.h"

#include "app/audio_system.h"
#include "city/town_hall_upgrade_scriptable.h"
#include "engine/input.h"
#include "engine/motion/animator.h"
#include "engine/palette.h"
#include "engine/text/localized_label.h"
#include "engine/time.h"
#include "engine/ui/label.h"

REFLECTION_TYPE(SelectZoneButton, Component, zoneDefinition, difficulty, text, Canvas, SelectedImage, LockView,
                UnlockView, unlockTextAnimation, unlockTextLabel, unlockTextBubble, animator)

void SelectZoneButton::Setup(bool isUnlocked) {
    unlocked = isUnlocked;
    animator->SetTrigger(unlocked ? "unlock" : "lock");
    ShowTitle(unlocked);
    ShowLocked(!unlocked);
    // What is missing takes more room than there is beside the stone, and so does a long title: they lean towards the
    // map's middle.
    constexpr float middleOfMap = 540, lean = 0.45f, leanOfTitle = 0.12f;
    // A stone at x 340 is 200 left of the middle, so its bubble moves 90 to the right and its
    // title 24; at 740 both move as far to the left.
    float toMiddle = middleOfMap - GetTransform().Position().x;
    unlockTextBubble->SetAnchoredPosition({toMiddle * lean, unlockTextBubble->AnchoredPosition().y});
    auto& title = Canvas->GetTransform();
    title.SetLocalPosition({toMiddle * leanOfTitle, title.LocalPosition().y, title.LocalPosition().z});
}

void SelectZoneButton::ShowLocked(bool locked) {
    for (auto& object : LockView) object->SetActive(locked);
    for (auto& object : UnlockView) object->SetActive(!locked);
}

void SelectZoneButton::ShowTitle(bool known) {
    LocalizedLabel::Show(*text, known ? zoneDefinition->zoneTitle : LocalizedText{});
    // This has to follow Show, whose empty text would otherwise replace the marks.
    if (!known) text->text = "????";
}

void SelectZoneButton::SetActive(bool isChosen) {
    selected = isChosen;
    SelectedImage->SetActive(selected);
    text->color = Palette::Get(selected ? "Honey" : "Text");
}
void SelectZoneButton::ActivateCanvas(bool active) { Canvas->SetActive(active); }

void SelectZoneButton::TriggerUnlockAnimation() {
    ShowTitle(true);
    ShowLocked(false);
    animator->SetTrigger("unlockAnimation");
}

// Its answer goes with the next touch, as every hint does.
void SelectZoneButton::Update() {
    auto touch = Input::FirstTouch();
    // The time has to be later than the answer's, so a touch at that same moment doesn't hide the
    // hint at once.
    if (touch && touch->phase == Touch::Phase::Began && Clock::unscaledTime > answered)
        unlockTextAnimation->Play("hidden");
}

void SelectZoneButton::OnPointerDown(PointerEvent&) { pressTime = Clock::unscaledTime; }

void SelectZoneButton::OnPointerClick(PointerEvent&) {
    constexpr double longestTap = 0.15; // whoever presses longer is about to move the map
    if (Clock::unscaledTime - pressTime <= longestTap) ForceMouseDown();
}

void SelectZoneButton::ForceMouseDown() {
    // Locked zones raise this too, so a listener has to ask Unlocked() itself.
    OnZoneSelected.Raise(*zoneDefinition, *this);
    if (unlocked) return AudioSystem::TriggerButtonSFX();
    LocalizedLabel::Show(*unlockTextLabel, WhyLocked());
    unlockTextAnimation->SetTrigger("anim");
    answered = Clock::unscaledTime;
    AudioSystem::TriggerEvent("OnTilePressed");
}

LocalizedText SelectZoneButton::WhyLocked() const {
    // Needs a zone with an unlockUpgrade. Its title is named when it can be shown; otherwise the
    // upgrade gives its own reason.
    auto& upgrade = *zoneDefinition->unlockUpgrade;
    return upgrade.CanBeShown() ? LocalizedText{"Overworld", "unlock_upgrade_zone", {upgrade.Title}} : upgrade.WhyNot();
}
