/*
 * Plays one lesson: types its speech, points hands at things on the screen, lights them and waits
 * for the player. Setup stores the data and starts Run or RunSequence as a task; both hand each
 * step to Play, which sets the current action through PointAt, waits, and clears it again. Beside
 * that task LateUpdate reads the same action, targets and lit things, and keeps hands, frame and
 * speech with whatever moves. Either side can end the lesson through Close, which takes effect
 * once and fades the popup out before destroying it.
 */
#include "tutorials/tutorial_popup.h"

#include "app/typewriter.h"
#include "engine/draw/camera.h"
#include "engine/draw/screen.h"
#include "engine/input.h"
#include "engine/log.h"
#include "engine/motion/tween.h"
#include "engine/rays.h"
#include "engine/text/localized_label.h"
#include "engine/ui/canvas.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "engine/ui/mask.h"
#include "engine/ui/scroll_view.h"
#include "tutorials/tutorial_steps.h"

REFLECTION_TYPE(TutorialPopup, Component, group, content, veil, frame, hands, glow, speech, pageDescription, nameLabel,
                next, masterDerav, warriorDerav, warriorEvilDerav, heights)

namespace {

constexpr float lettersPerSecond = 60;
constexpr float glowAround = 22; // the frame

Rect Around(const Rect& a, const Rect& b) { return {glm::min(a.min, b.min), glm::max(a.max, b.max)}; }

// Above the lower edge of the screen.
float EdgeAt(vec2 height) { return height.x * Screen::Size().y + height.y; }

// On the screen. Of a figure or a tile: where it takes touches.
Rect PlaceOf(const Object& object) {
    auto* body = object.GetRect() ? object.Get<Collider>() : object.GetInChildren<Collider>();
    auto* camera = Camera::Main();
    // Without a collider or a camera the rectangle itself serves; an object that has none gives an
    // empty Rect.
    if (!body || !camera) return object.GetRect() ? object.GetRect()->WorldBounds() : Rect{};
    Bounds box = body->GetBounds();
    vec2 middle = camera->ToScreen(box.Center());
    Rect place{middle, middle};
    for (int corner = 0; corner < 8; corner++) {
        // The bits of the number choose the corner: 5 gives (1, 0, 1), the far end in x and z and
        // the near end in y. All eight are needed, since a turned camera can bring any of them to
        // the outside.
        vec2 point = camera->ToScreen(box.min + box.Size() * vec3(corner % 2, corner / 2 % 2, corner / 4));
        place = Around(place, {point, point});
    }
    return place;
}

// Those that were found before stay, also under a finger that carries them away. An energy that was used gives way to
// the next.
void KeepFound(std::vector<Ref<Object>>& objects, const std::string& name) {
    auto isThere = [](auto& object) { return object && object->IsActiveInTree(); };
    // One lost object is enough to search for the whole group again; an empty list is searched for
    // on each call.
    if (!objects.empty() && std::ranges::all_of(objects, isThere)) return;
    auto found = TutorialSteps::FindAll(name);
    objects.assign(found.begin(), found.end());
}

// Also when a finger has scrolled it away.
void BringIntoSight(const Object& object) {
    auto* list = object.GetInParents<ScrollView>();
    if (!list || !object.GetRect()) return;
    Rect place = object.GetRect()->WorldBounds(), window = list->Viewport().WorldBounds();
    // How far the content must move. With a window from 100 to 500, a thing that reaches up to 560
    // gives -60, and one that begins at 40 gives 60.
    float way = std::min(0.f, window.max.y - place.max.y) + std::max(0.f, window.min.y - place.min.y);
    if (std::abs(way) < 1) return;
    auto& content = *list->Content();
    // Moves a share of the way in each frame: at 60 frames a second 12/60, so 12 of 60 units. The
    // limit of 1 keeps a long frame from overshooting.
    content.SetPosition(content.Position() + vec3(0, way * std::min(1.f, 12 * Clock::unscaledDeltaTime), 0));
}

} // namespace

void TutorialPopup::Setup(Shared<TutorialData> lesson) {
    data = std::move(lesson);
    masterDerav->SetActive(!data->warrior);
    warriorDerav->SetActive(data->warrior && !data->evilWarrior);
    warriorEvilDerav->SetActive(data->warrior && data->evilWarrior);
    speech->GetObject().SetActive(!data->localizedText.empty());
    if (data->dialogOwnerName) LocalizedLabel::Show(*nameLabel, data->dialogOwnerName);
    // Needs data, which is set above. It also comes before Block, which reads the current action.
    PointAt(nullptr);
    Block(true);
    Tween::Fade(group, 1, 0.25f).From(0);
    StartTask(data->sequence ? RunSequence() : Run());
}

Task<> TutorialPopup::Run() {
    auto& pages = data->localizedText;
    auto& steps = data->tutorialActions;
    if (!steps.empty() && steps[0]->until == TutorialUntil::Tap) {
        PointAt(steps[0].get()); // all pages speak about it
        Block(true);
    }
    for (size_t page = 0; page < pages.size(); page++) {
        Say(pages[page], data->position);
        // The last page isn't waited for here, it stays while the steps run. With three pages and
        // one Tap step, two taps turn the pages and the third ends the step.
        if (page + 1 < pages.size()) co_await Tapped();
    }
    for (auto& each : steps) co_await Play(*each);
    Close();
}

Task<> TutorialPopup::RunSequence() {
    for (size_t i = 0; i < data->tutorialActions.size(); i++) {
        // There must be a text and a position for each step, otherwise at() throws.
        Say(data->localizedText.at(i), data->textPositions.at(i));
        co_await Play(*data->tutorialActions[i]);
    }
    Close();
}

void TutorialPopup::Say(const LocalizedText& text, TutorialPosition position) {
    line = text;
    spoken = 0;
    next->SetActive(true);
    // The anchors carry the height, so the slide below always ends at an anchored y of 0. Slides
    // still running are completed first, so that two of them don't move the speech at once.
    PlaceSpeech(heights.at(size_t(position)));
    StepAside();
    Tween::CompleteAll(speech);
    Tween::MoveAnchoredY(speech, 0, 0.25f).From(-60);
}

// A finger that comes down now, not the one that opened this.
Task<> TutorialPopup::Tapped() {
    // Unscaled, so it also passes while the game's time stands still.
    co_await UnscaledSeconds(0.2f);
    co_await Until([&] {
        // While something covers the lesson its content is inactive, and taps then belong to
        // whatever lies on top.
        auto touches = content->IsActive() ? Input::Touches() : std::vector<Touch>();
        return std::ranges::any_of(touches, [](auto& touch) { return touch.phase == Touch::Phase::Began; });
    });
}

Task<> TutorialPopup::Pressed(float timeToWait) {
    float passed = 0;
    co_await Until([&] {
        passed += Clock::deltaTime;
        // With a time of 6 seconds, a finger must be lifted inside the frame during the first 2;
        // after that anywhere will do, and at 6 the step ends by itself. The time runs on while
        // the lesson is covered. With 0 there is no limit, and only the frame counts.
        if (timeToWait > 0 && passed >= timeToWait) return true;
        if (!content->IsActive()) return false;
        bool isAnywhereEnough = timeToWait > 0 && passed >= timeToWait / 3;
        return std::ranges::any_of(Input::Touches(), [&](auto& touch) {
            return touch.phase == Touch::Phase::Ended &&
                   (isAnywhereEnough || (!lit.empty() && frame->WorldBounds().Contains(touch.position)));
        });
    });
}

Task<> TutorialPopup::Play(const TutorialAction& step) {
    // Before PointAt, which looks for its targets at once and should find the energies or the card
    // that the step brings along.
    TutorialSteps::Prepare(step);
    PointAt(&step);
    bool waitsForTap = step.until == TutorialUntil::Tap;
    next->SetActive(waitsForTap);
    Block(data->blockInput || waitsForTap);
    if (waitsForTap) co_await Tapped();
    else if (step.until == TutorialUntil::Pressed) co_await Pressed(step.timeToWait);
    else co_await TutorialSteps::Done(step);
    // Between two steps nothing is lit and the veil takes all touches, until the next step decides
    // anew.
    PointAt(nullptr);
    Block(true);
}

void TutorialPopup::PointAt(const TutorialAction* step) {
    action = step;
    pointing = missing = 0;
    // Emptied first, because KeepFound would hold on to the things of the last step as long as
    // they are active.
    targets.clear();
    lit.clear();
    glow->SetActive(data->blockInput);
    // For a step that is only to be looked at, the glow takes the touches itself.
    glow->Need<Image>().raycastTarget = step && step->onlyLook;
    FollowTargets();
    StepAside();
}

void TutorialPopup::Block(bool all) {
    // Touches and darkness are decided apart: the argument says whether the veil takes touches,
    // the lesson and its step whether it is dark. A Tap step can therefore block everything and
    // still leave the scene bright.
    bool isPointing = action && !action->point.empty();
    veil->raycastTarget = all;
    float dark = data->overlay || (isPointing && data->blockInput) ? 1.f : 0.f;
    Tween::KillAll(veil);
    Tween::Fade(veil, 0.66f * dark, 0.2f);
}

void TutorialPopup::Close() {
    // The task and LateUpdate may both get here, also during the fade; only the first call raises
    // the event.
    if (std::exchange(closing, true)) return;
    OnBeforeClose.Raise();
    // The scene can be touched again while the popup is still fading.
    veil->raycastTarget = false;
    StartTask(Vanish());
}

Task<> TutorialPopup::Vanish() {
    co_await Tween::Fade(group, 0, 0.15f);
    GetObject().Destroy();
}

// ---- What moves

void TutorialPopup::LateUpdate() {
    // Nothing to do until Setup has given it a lesson.
    if (!data) return;
    // Tapped, Pressed and this line work together: they take no touches while the content is
    // inactive.
    content->SetActive(!IsCovered());
    spoken += Clock::unscaledDeltaTime * lettersPerSecond;
    pageDescription->text = TypedSoFar(line.Text(), size_t(spoken));
    if (!action) return;
    pointing += Clock::unscaledDeltaTime;
    FollowTargets();
    if (Input::Touches().empty()) StepAside(); // a dialog that opens or a list that scrolls brings the target along
    // It went away, and with it what the lesson waits for.
    missing = !targets.empty() || action->point.empty() ? 0 : missing + Clock::unscaledDeltaTime;
    // The target may be absent for up to a second, for instance while a list makes its entries
    // anew. Finding it sets the time back to 0, and so does each PointAt.
    if (missing > 1 && !closing) {
        Log::Warning("the lesson " + data->name + " finds no " + action->point);
        return Close();
    }
    LetGoOfTheImpatient();
}

// Whatever lies over the thing that it speaks of, or over the whole scene, has the player's eye now.
bool TutorialPopup::IsCovered() const {
    auto* thing = lit.empty() ? nullptr : lit[0].Get();
    return Canvas::Cover(thing && thing->GetRect() ? thing : nullptr, &GetObject());
}

void TutorialPopup::FollowTargets() {
    if (action) {
        KeepFound(targets, action->point);
        // A step without a frame of its own lights what it points at.
        KeepFound(lit, action->frame.empty() ? action->point : action->frame);
        goal = TutorialSteps::Find(action->goal);
    }
    if (!targets.empty()) BringIntoSight(*targets[0]);
    for (size_t i = 0; i < hands.size(); i++) {
        // One hand for each target, as far as there are hands; spare ones are hidden. Without an
        // action the targets are empty, so the first condition keeps action from being read as
        // null.
        bool isShown = i < targets.size() && !action->onlyLook;
        hands[i]->GetObject().SetActive(isShown);
        if (isShown) MoveHand(*hands[i], *targets[i]);
    }
    frame->GetObject().SetActive(!lit.empty());
    veil->target = lit.empty() ? nullptr : frame.Get();
    if (lit.empty()) return;
    Rect place = PlaceOf(*lit[0]);
    for (auto& each : lit) place = Around(place, PlaceOf(*each));
    // Keeps the frame 22 units inside the screen: a thing that reaches from -50 to 300 is framed
    // from 22 to 300.
    place = place.Intersect({vec2(glowAround), Screen::Size() - glowAround});
    frame->SetPosition(vec3(place.Center(), 0));
    frame->SetSize(place.Size());
}

void TutorialPopup::MoveHand(RectTransform& hand, const Object& target) const {
    constexpr float tap = 1.2f, sweep = 2.5f, rest = 0.3f;
    Rect place = PlaceOf(target);
    vec2 from = place.Center(), at = from, end = goal ? PlaceOf(*goal).Center() : from;
    // A tap every 1.2 seconds: the finger is fully down at 0.3, half at 0.2 and 0.4, and up before
    // 0.1 and after 0.5.
    float pressed = action->hold ? 1 : std::max(0.f, 1 - std::abs(std::fmod(pointing, tap) - 0.3f) / 0.2f);
    if (goal) {
        // One round takes 2.8 seconds, 2.5 for the way and 0.3 of rest at the goal. Smoothstep
        // holds the hand still until 0.25 and from 2.25 on; at 1.25 it is halfway.
        float way = std::min(std::fmod(pointing, sweep + rest) / sweep, 1.f);
        at = glm::mix(from, end, glm::smoothstep(0.1f, 0.9f, way));
        pressed = 1;
    }
    // From above where there is no room for it below, and from the side that has some; the same on all of its way.
    float roomRight = Screen::Size().x - end.x;
    // On a screen 1080 wide, an end at (900, 800) leaves 180 to the right, so the hand isn't
    // turned; at (1000, 800) only 80 are left, and it turns by -80 degrees.
    float turn = end.y > 300 ? roomRight > 150 ? 0.f : -80.f : roomRight > 320 ? 112.f : -150.f;
    // Near the edge, the more so the smaller the thing is, so that it can still be seen.
    float inset = place.Size().y * std::min(0.3f, place.Size().y / 400);
    if (!goal) at.y = at.y > 300 ? place.min.y + inset : place.max.y - inset;
    hand.SetPosition(vec3(at, 0));
    hand.SetLocalScale(1 - 0.12f * pressed);
    hand.SetLocalRotation(glm::angleAxis(glm::radians(turn), vec3(0, 0, 1)));
}

// Whoever wants something else, or can't do what is asked for, gets past it.
void TutorialPopup::LetGoOfTheImpatient() {
    constexpr int most = 5;
    // In a Tap step a touch is the answer, and where the veil takes no touches none is refused.
    if (action->until == TutorialUntil::Tap || !veil->raycastTarget) return;
    // The count isn't set back between steps: the fifth new touch that the veil catches closes the
    // lesson.
    for (auto& touch : Input::Touches())
        if (touch.phase == Touch::Phase::Began && veil->Hits(touch.position) && ++refused >= most) return Close();
}

void TutorialPopup::PlaceSpeech(vec2 height) {
    speechHeight = height;
    // The height is a share of the screen and an offset: (0.5, 100) on a screen 1920 high is 1060,
    // an anchor of about 0.55.
    vec2 anchor(0.5f, EdgeAt(height) / Screen::Size().y);
    speech->SetAnchors(anchor, anchor);
}

// Speech never covers what it speaks about.
void TutorialPopup::StepAside() {
    constexpr float nameAbove = 50;
    if (!line || lit.empty()) return;
    // The frame must already lie around the current things, which is why PointAt and LateUpdate
    // call FollowTargets first.
    Rect place = frame->WorldBounds();
    if (goal) place = Around(place, PlaceOf(*goal));
    auto covers = [&](vec2 height) {
        float edge = EdgeAt(height);
        // The height is the upper edge of the speech, and the name stands above it. With the edge
        // at 800 and a speech 300 high, 500 to 850 is taken; a thing that begins at 860 counts
        // from 838 and is covered.
        return place.min.y - glowAround < edge + nameAbove && place.max.y + glowAround > edge - speech->Size().y;
    };
    if (!covers(speechHeight)) return;
    // Takes the nearest height that covers nothing, and stays where it is when there is none. It
    // doesn't return by itself once the old place is free, so the speech doesn't jump to and fro.
    auto free = heights;
    std::erase_if(free, covers);
    auto way = [&](vec2 height) { return std::abs(EdgeAt(height) - EdgeAt(speechHeight)); };
    if (!free.empty()) PlaceSpeech(std::ranges::min(free, {}, way));
}
