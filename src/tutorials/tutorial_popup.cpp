#include "tutorials/tutorial_popup.h"

#include "app/popup_manager.h"
#include "engine/draw/camera.h"
#include "engine/draw/screen.h"
#include "engine/input.h"
#include "engine/log.h"
#include "engine/motion/tween.h"
#include "engine/text/localized_label.h"
#include "engine/text/unicode.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "engine/ui/mask.h"
#include "engine/ui/scroll_view.h"
#include "tutorials/tutorial_steps.h"

REFLECTION_TYPE(TutorialPopup, Component, group, content, veil, frame, hand, glow, speech, pageDescription, nameLabel,
                next, masterDerav, warriorDerav, warriorEvilDerav, heights)

namespace {

constexpr float lettersPerSecond = 60;

// On the screen, wherever it stands.
Rect PlaceOf(const Object& object) {
    if (auto* rect = object.GetRect()) return rect->WorldBounds();
    auto* camera = Camera::Main();
    vec2 foot = camera ? camera->ToScreen(object.GetTransform().Position()) : vec2(0);
    return {foot - vec2(150, 80), foot + vec2(150, 340)};
}

// The letters still to come keep their places, so that no word jumps to the next line.
std::string Spoken(const std::string& line, size_t letters) {
    size_t end = 0;
    for (; end < line.size() && letters > 0; letters--) do
            end++;
        while (end < line.size() && IsInsideCharacter(line[end]));
    return end == line.size() ? line : line.substr(0, end) + "<color=#00000000>" + line.substr(end) + "</color>";
}

// Also when a finger has scrolled it away.
void BringIntoSight(const Object& object) {
    auto* list = object.GetInParents<ScrollView>();
    if (!list || !object.GetRect()) return;
    Rect place = object.GetRect()->WorldBounds(), window = list->Viewport().WorldBounds();
    float way = std::min(0.f, window.max.y - place.max.y) + std::max(0.f, window.min.y - place.min.y);
    if (std::abs(way) < 1) return;
    auto& content = *list->Content();
    content.SetPosition(content.Position() + vec3(0, way * std::min(1.f, 12 * Clock::unscaledDeltaTime), 0));
}

BasePopUp* Front() {
    auto* dialogs = PopupManager::Instance();
    return dialogs ? dialogs->CurrentActivePopup() : nullptr;
}

} // namespace

void TutorialPopup::Setup(Shared<TutorialData> lesson) {
    data = std::move(lesson);
    position = data->position;
    masterDerav->SetActive(!data->warrior);
    warriorDerav->SetActive(data->warrior && !data->evilWarrior);
    warriorEvilDerav->SetActive(data->warrior && data->evilWarrior);
    speech->GetObject().SetActive(!data->localizedText.empty());
    if (data->dialogOwnerName) LocalizedLabel::Show(*nameLabel, data->dialogOwnerName);
    frame->GetObject().SetActive(false);
    hand->GetObject().SetActive(false);
    dialogBelow = Front();
    Block(true);
    Tween::Fade(group, 1, 0.25f).From(0);
    StartTask(data->sequence ? RunSequence() : Run());
}

Task<> TutorialPopup::Run() {
    auto& pages = data->localizedText;
    auto& steps = data->tutorialActions;
    if (!steps.empty() && steps[0]->until == TutorialUntil::Tap) {
        PointAt(*steps[0]); // all pages speak about it
        Block(true);
    }
    for (size_t page = 0; page < pages.size(); page++) {
        Say(pages[page]);
        if (page + 1 < pages.size()) co_await Tapped();
    }
    for (auto& each : steps) co_await Play(*each);
    Close();
}

Task<> TutorialPopup::RunSequence() {
    for (size_t i = 0; i < data->tutorialActions.size(); i++) {
        position = data->textPositions.at(i);
        Say(data->localizedText.at(i));
        co_await Play(*data->tutorialActions[i]);
    }
    Close();
}

void TutorialPopup::Say(const LocalizedText& text) {
    line = text.Text();
    spoken = 0;
    next->SetActive(true);
    StepAside();
    Tween::CompleteAll(speech);
    Tween::MoveAnchoredY(speech, 0, 0.25f).From(-60);
}

// A finger that comes down now, not the one that opened this.
Task<> TutorialPopup::Tapped() {
    co_await UnscaledSeconds(0.2f);
    co_await Until([&] {
        auto touches = content->IsActive() ? Input::Touches() : std::vector<Touch>();
        return std::ranges::any_of(touches, [](auto& touch) { return touch.phase == Touch::Phase::Began; });
    });
}

Task<> TutorialPopup::Pressed(float timeToWait) {
    float passed = 0;
    co_await Until([&] {
        passed += Clock::deltaTime;
        if (timeToWait > 0 && passed >= timeToWait) return true;
        if (!content->IsActive()) return false;
        bool isAnywhereEnough = timeToWait > 0 && passed >= timeToWait / 3;
        return std::ranges::any_of(Input::Touches(), [&](auto& touch) {
            return touch.phase == Touch::Phase::Ended &&
                   (isAnywhereEnough || (target && PlaceOf(*target).Contains(touch.position)));
        });
    });
}

Task<> TutorialPopup::Play(const TutorialAction& step) {
    TutorialSteps::Prepare(step);
    PointAt(step);
    bool waitsForTap = step.until == TutorialUntil::Tap;
    next->SetActive(waitsForTap);
    Block(data->blockInput || waitsForTap);
    if (waitsForTap) co_await Tapped();
    else if (step.until == TutorialUntil::Pressed) co_await Pressed(step.timeToWait);
    else co_await TutorialSteps::Done(step);
    action = nullptr;
    frame->GetObject().SetActive(false);
    hand->GetObject().SetActive(false);
    Block(true);
}

void TutorialPopup::PointAt(const TutorialAction& step) {
    action = &step;
    pointing = 0;
    target = step.point.empty() ? nullptr : TutorialSteps::Find(step.point);
    goal = step.goal.empty() ? nullptr : TutorialSteps::Find(step.goal);
    frame->GetObject().SetActive(bool(target));
    hand->GetObject().SetActive(bool(target));
    glow->SetActive(data->blockInput);
    glow->Get<Image>()->raycastTarget = step.onlyLook;
    LateUpdate();
    StepAside();
}

void TutorialPopup::Block(bool all) {
    bool isPointing = action && target;
    veil->target = isPointing ? frame.Get() : nullptr;
    veil->raycastTarget = all;
    float dark = data->overlay || (isPointing && data->blockInput) ? 1.f : 0.f;
    Tween::KillAll(veil);
    Tween::Fade(veil, 0.66f * dark, 0.2f);
}

void TutorialPopup::Close() {
    if (std::exchange(closing, true)) return;
    OnBeforeClose.Raise();
    veil->raycastTarget = false;
    StartTask(Vanish());
}

Task<> TutorialPopup::Vanish() {
    co_await Tween::Fade(group, 0, 0.15f);
    GetObject().Destroy();
}

// ---- What moves

void TutorialPopup::LateUpdate() {
    if (!data) return;
    content->SetActive(Front() == dialogBelow.Get());
    spoken += Clock::unscaledDeltaTime * lettersPerSecond;
    pageDescription->text = Spoken(line, size_t(spoken));
    if (!action) return;
    // An energy that was used is another one's place.
    if (!action->point.empty() && (!target || !target->IsActiveInTree())) target = TutorialSteps::Find(action->point);
    hand->GetObject().SetActive(bool(target));
    // It went away, and with it what the lesson waits for.
    missing = target || action->point.empty() ? 0 : missing + Clock::unscaledDeltaTime;
    if (missing > 1) {
        Log::Warning("the lesson " + data->name + " finds no " + action->point);
        return Close();
    }
    LetGoOfTheImpatient();
    if (!target) return;
    BringIntoSight(*target);
    Rect place = PlaceOf(*target);
    frame->SetPosition(vec3(place.Center(), 0));
    frame->SetSize(place.Size());
    pointing += Clock::unscaledDeltaTime;
    MoveHand();
}

void TutorialPopup::MoveHand() const {
    constexpr float tap = 1.2f, sweep = 2.5f, rest = 0.3f;
    Rect place = PlaceOf(*target);
    vec2 from = place.Center(), at = from;
    float pressed = action->hold ? 1 : std::max(0.f, 1 - std::abs(std::fmod(pointing, tap) - 0.3f) / 0.2f);
    if (goal) {
        float way = std::min(std::fmod(pointing, sweep + rest) / sweep, 1.f);
        at = glm::mix(from, PlaceOf(*goal).Center(), glm::smoothstep(0.1f, 0.9f, way));
        pressed = 1;
    }
    // From above where there is no room for it below, and from the side that has some.
    float roomRight = Screen::Size().x - at.x;
    float turn = at.y > 300 ? roomRight > 150 ? 0.f : -80.f : roomRight > 320 ? 112.f : -150.f;
    if (!goal) at.y = glm::mix(place.min.y, place.max.y, at.y > 300 ? 0.2f : 0.8f); // what it means stays readable
    hand->SetPosition(vec3(at, 0));
    hand->SetLocalScale(1 - 0.12f * pressed);
    hand->SetLocalRotation(glm::angleAxis(glm::radians(turn), vec3(0, 0, 1)));
}

// Whoever wants something else, or can't do what is asked for, gets past it.
void TutorialPopup::LetGoOfTheImpatient() {
    constexpr int most = 5;
    if (action->until == TutorialUntil::Tap || !veil->raycastTarget) return;
    for (auto& touch : Input::Touches())
        if (touch.phase == Touch::Phase::Began && veil->Hits(touch.position) && ++refused >= most) return Close();
}

// Speech never covers what it speaks about.
void TutorialPopup::StepAside() {
    if (line.empty()) return;
    float screen = Screen::Size().y, height = speech->Size().y;
    auto covers = [&](float top) {
        Rect box{{0, screen * (1 - top) - height}, {Screen::Size().x, screen * (1 - top) + 50}};
        auto meets = [&](const Ref<Object>& thing) {
            if (!thing) return false;
            Rect place = PlaceOf(*thing);
            return place.min.y < box.max.y && place.max.y > box.min.y;
        };
        return meets(target) || meets(goal);
    };
    float wanted = heights.at(size_t(position)), best = wanted;
    if (covers(wanted)) {
        auto free = heights;
        std::erase_if(free, covers);
        auto nearest = std::ranges::min_element(free, {}, [&](float top) { return std::abs(top - wanted); });
        if (nearest != free.end()) best = *nearest;
    }
    speech->SetAnchors({0.5f, 1 - best}, {0.5f, 1 - best});
}
