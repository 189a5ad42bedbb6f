/*
 * Shows one bubble at a time beside an object and takes it away again. Open replaces the current
 * bubble, Say and SayText fill the new one, Update decides when it has to go, and LateUpdate keeps
 * it in place as its object moves. TapHint holds the text that an object says when tapped; Explain
 * and LockWith set it, and an empty text silences the object.
 */
#include "app/hint.h"

#include "app/popup_manager.h"
#include "engine/draw/screen.h"
#include "engine/input.h"
#include "engine/motion/tween.h"
#include "engine/text/localized_label.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/label.h"
#include "engine/ui/selectable.h"

REFLECTION_TYPE(Hint, Component, label)

Hint* Hint::Open(Object& about, std::string_view templatePath) {
    if (current) current->GetObject().Destroy();
    current = nullptr;
    auto* popups = PopupManager::Instance();
    if (!popups) return nullptr;
    current = Object::Instantiate<Hint>(templatePath, &popups->GetObject());
    current->about = &about;
    current->opened = Clock::unscaledTime;
    return current.Get();
}

void Hint::Say(Object& about, const LocalizedText& text) {
    if (auto* hint = Open(about, "Ui/Hint")) LocalizedLabel::Show(*hint->label, text);
}

void Hint::SayText(Object& about, const std::string& text) {
    if (auto* hint = Open(about, "Ui/Hint")) hint->label->text = text;
}

const Object* Hint::CurrentlyAbout() { return current ? current->about.Get() : nullptr; }

// Late enough for the second tap of a double tap to come first.
void Hint::Start() { Tween::Fade(Get<CanvasGroup>(), 1, 0.12f).From(0).Delay(0.12f).Unscaled(); }

void Hint::Update() {
    auto touch = Input::FirstTouch();
    bool isAnswered = (touch && touch->phase == Touch::Phase::Began) || Input::IsDown(Key::Back);
    // The touch that opened the bubble can still count as begun in the same frame, so only input
    // of a later frame closes it.
    if ((isAnswered && Clock::unscaledTime > opened) || !about || !about->IsActiveInTree()) return Close();
    auto* dialog = about->GetInParents<BasePopUp>();
    if (dialog && dialog->IsClosing()) Close();
}

void Hint::Close() {
    // A newer bubble may have taken over already; its reference must stay.
    if (current == this) current = nullptr;
    GetObject().Destroy();
}

void Hint::LateUpdate() {
    if (!about) return;
    constexpr float margin = 24, distance = 12;
    auto what = about->GetRect()->WorldBounds();
    auto own = GetObject().GetRect()->WorldBounds();
    auto screen = Screen::Size();
    bool isInSight = what.Overlaps({vec2(0), screen});
    if (wasInSight && !isInSight) return Close(); // a foe's card goes with its turn
    wasInSight |= isInSight;
    vec2 half = own.Size() / 2.f;
    // It goes above if everything fits: with the object's top at 900 a bubble 100 high needs 900 +
    // 12 + 100 + 24 = 1036, which a screen of 1080 has. Otherwise it goes below.
    bool above = what.max.y + distance + own.Size().y + margin <= screen.y;
    vec2 middle(what.Center().x, above ? what.max.y + distance + half.y : what.min.y - distance - half.y);
    // The upper limit is kept from falling under the lower one, which would leave the clamp
    // without a valid range. A bubble too large for the screen thus starts at the left or lower
    // margin.
    middle = glm::clamp(middle, half + margin, glm::max(screen - half - margin, half + margin));
    // Moved by the difference of the centres, so the pivot of the template doesn't matter.
    GetTransform().SetPosition(vec3(GetTransform().Position()) + vec3(middle - own.Center(), 0));
}

namespace {

// On whatever has something to say when it is tapped.
class TapHint : public Component, public Clickable {
    REFLECT_TYPE(TapHint, Component, text)

public:
    LocalizedText text;

    void Tell(const LocalizedText& reason) {
        // The time is taken when a reason comes where there was none; a new wording for an object
        // that already has one keeps it.
        if (!text) began = Clock::unscaledTime;
        text = reason;
    }

private:
    void OnPointerClick(PointerEvent&) override {
        // The tap that locked it was about something else.
        if (text && Clock::unscaledTime > began) Hint::Say(GetObject(), text);
    }

    double began = -1;
};

} // namespace

void Explain(Object& object, const LocalizedText& text) {
    auto* hint = object.Get<TapHint>();
    if (!hint) hint = &object.Add<TapHint>();
    hint->Tell(text);
}

// An empty reason makes the control usable again and silences its tap at once.
void LockWith(Selectable& control, const LocalizedText& reason) {
    Explain(control.GetObject(), reason);
    control.SetInteractable(!reason);
}

// With a price of 50 and 30 gold the text gets 20, what is still missing. Exactly enough gold
// gives the empty text, which LockWith takes as free to use.
LocalizedText GoldMissing(float price, float gold) {
    return gold >= price ? LocalizedText() : LocalizedText{"Popups", "why_gold", {price - gold}};
}
