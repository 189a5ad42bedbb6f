/*
 * Gathers what the window or a script reports and shows it to the game one frame at a time. Handle
 * turns SDL events into calls such as Press and Move, which only queue; BeginFrame then publishes
 * keys, wheel and text, and applies the queued finger events to the touches. An event that would
 * hide a phase from the game stays queued for a later frame. All state is shared by the static
 * methods, without locks.
 */
#include "engine/input.h"

#include <SDL2/SDL.h>

#include "engine/draw/screen.h"

namespace {

std::vector<Touch> touches;
// Where the pointer is while nothing touches: the last finger's place, or that of a mouse moving
// with no button down.
vec2 lastPosition{0};
vec2 wheel{0}, comingWheel{0};
std::vector<Key> keys, comingKeys;
std::string text, comingText;

// Something a finger did. The position counts for Began and Moved only; an ended touch stays where
// it last was.
struct Happening {
    Touch::Phase phase;
    int finger;
    vec2 position{0};
    MouseButton button = MouseButton::Left;
};
std::vector<Happening> happenings;

Touch* Find(int finger) {
    for (auto& touch : touches)
        if (touch.finger == finger) return &touch;
    return nullptr;
}

// Answers false when it has to wait for the next frame: a finger begins and ends in different
// frames, however fast it was.
bool Apply(const Happening& next) {
    auto* touch = Find(next.finger);
    if (next.phase == Touch::Phase::Began) {
        // The earlier touch of this finger ended in this very frame and must be seen as Ended
        // first.
        if (touch && touch->IsOver()) return false;
        // With one finger allowed, a press during a touch is dropped for good, but one after its
        // end waits for the next frame.
        if (!Input::multiTouch && !touches.empty()) return !touches[0].IsOver();
        if (touch) return true;
        touches.push_back({next.finger, Touch::Phase::Began, next.position, vec2(0), next.button});
        return true;
    }
    if (next.phase == Touch::Phase::Moved && touches.empty()) lastPosition = next.position;
    // Moves and releases without a touch are used up with no effect, such as the release of a
    // press that was dropped.
    if (!touch || touch->IsOver()) return true;
    if (next.phase == Touch::Phase::Moved) {
        // Several moves in one frame add up: 3 and then 2 to the right make a delta of 5.
        touch->delta += next.position - touch->position;
        touch->position = next.position;
        // A new touch stays Began even if it has moved already, or the game would miss the press.
        if (touch->phase != Touch::Phase::Began) touch->phase = Touch::Phase::Moved;
        return true;
    }
    if (touch->phase == Touch::Phase::Began) return false;
    touch->phase = next.phase;
    return true;
}

// The system numbers fingers as it likes; the game counts them from 0.
std::vector<std::optional<SDL_FingerID>> fingers;

// A known finger keeps its number, a new one takes the first free slot, and the list grows only
// when none is free. If 0 is lifted while 1 stays down, the next finger is 0.
int NumberOf(SDL_FingerID id) {
    auto found = std::find(fingers.begin(), fingers.end(), std::optional(id));
    if (found == fingers.end()) found = std::find(fingers.begin(), fingers.end(), std::nullopt);
    if (found == fingers.end()) found = fingers.insert(found, std::nullopt);
    *found = id;
    return int(found - fingers.begin());
}

// SDL gives shares of the window from the top, while y goes upwards here: 0.25 from the top of a
// screen 8 units high is 6.
vec2 PositionOf(const SDL_TouchFingerEvent& finger) { return vec2(finger.x, 1 - finger.y) * Screen::Size(); }

std::optional<MouseButton> ButtonOf(const SDL_MouseButtonEvent& mouse) {
    if (mouse.which == SDL_TOUCH_MOUSEID) return {}; // it came as a finger already
    switch (mouse.button) {
    case SDL_BUTTON_LEFT: return MouseButton::Left;
    case SDL_BUTTON_RIGHT: return MouseButton::Right;
    case SDL_BUTTON_MIDDLE: return MouseButton::Middle;
    default: return {};
    }
}

Key KeyOf(SDL_Keycode key) {
    switch (key) {
    case SDLK_AC_BACK: return Key::Back;
    case SDLK_ESCAPE: return Key::Back; // the desktop's back key
    case SDLK_RETURN:
    case SDLK_KP_ENTER: return Key::Enter;
    case SDLK_BACKSPACE: return Key::Erase;
    case SDLK_LEFT: return Key::Left;
    case SDLK_RIGHT: return Key::Right;
    case SDLK_TAB: return Key::Tab;
    default: return Key::Other;
    }
}

MouseButton heldButton = MouseButton::Left; // a second button while one is held doesn't count
bool mouseHeld = false;

} // namespace

Event<> Application::OnPause, Application::OnResume;
Event<bool> Application::OnFocus;
Event<> Application::OnQuit;

const std::vector<Touch>& Input::Touches() { return touches; }
std::optional<Touch> Input::FirstTouch() { return touches.empty() ? std::nullopt : std::optional(touches[0]); }
vec2 Input::PointerPosition() { return touches.empty() ? lastPosition : touches[0].position; }
vec2 Input::Wheel() { return wheel; }
bool Input::IsDown(Key key) { return std::find(keys.begin(), keys.end(), key) != keys.end(); }
const std::vector<Key>& Input::Keys() { return keys; }
const std::string& Input::TypedText() { return text; }

// This and the calls below only queue; nothing shows before the next BeginFrame.
void Input::Press(int finger, vec2 position, MouseButton button) {
    happenings.push_back({Touch::Phase::Began, finger, position, button});
}
void Input::Move(int finger, vec2 position) { happenings.push_back({Touch::Phase::Moved, finger, position}); }
void Input::Release(int finger) { happenings.push_back({Touch::Phase::Ended, finger}); }
void Input::Cancel(int finger) { happenings.push_back({Touch::Phase::Cancelled, finger}); }
void Input::TurnWheel(vec2 notches) { comingWheel += notches; }
void Input::KeyDown(Key key) { comingKeys.push_back(key); }
void Input::Type(std::string_view typed) { comingText += typed; }

// Walks a copy of the queue, because Cancel appends to it. A finger may be cancelled twice; the
// second time finds its touch over and does nothing.
void Input::CancelAll() {
    // Also those whose press still waits to be seen.
    for (auto happening : std::vector(happenings))
        if (happening.phase == Touch::Phase::Began) Cancel(happening.finger);
    for (auto& touch : touches) Cancel(touch.finger);
    // The button's later release is then ignored, as no press is held any more.
    mouseHeld = false;
    fingers.clear();
}

void Input::OpenKeyboard(const Rect& field) {
    // SDL wants pixels from the top, so the field's upper edge comes first: with a height of 100,
    // an edge at 30 and a scale of 2, the top is at 140.
    float scale = Screen::PixelsPerUnit();
    SDL_Rect area{int(field.min.x * scale), int((Screen::Size().y - field.max.y) * scale), int(field.Size().x * scale),
                  int(field.Size().y * scale)};
    SDL_SetTextInputRect(&area);
    SDL_StartTextInput();
}
void Input::CloseKeyboard() { SDL_StopTextInput(); }

void Input::Handle(const SDL_Event& event) {
    switch (event.type) {
    case SDL_FINGERDOWN: return Press(NumberOf(event.tfinger.fingerId), PositionOf(event.tfinger));
    case SDL_FINGERMOTION: return Move(NumberOf(event.tfinger.fingerId), PositionOf(event.tfinger));
    case SDL_FINGERUP: {
        int number = NumberOf(event.tfinger.fingerId);
        // Frees the slot only after its number was read. A new finger may take the number at once,
        // as its press queues up behind this release.
        fingers[size_t(number)].reset();
        return Release(number);
    }
    case SDL_MOUSEBUTTONDOWN:
        // The button is checked first, so one that doesn't count never marks the mouse as held.
        if (auto button = ButtonOf(event.button); button && !std::exchange(mouseHeld, true)) {
            heldButton = *button;
            Press(0, Screen::FromWindow(float(event.button.x), float(event.button.y)), *button);
        }
        return;
    case SDL_MOUSEBUTTONUP:
        // Likewise, letting go of another button leaves the held one down.
        if (ButtonOf(event.button) != heldButton || !std::exchange(mouseHeld, false)) return;
        return Release(0);
    case SDL_MOUSEMOTION:
        if (event.motion.which == SDL_TOUCH_MOUSEID) return;
        return Move(0, Screen::FromWindow(float(event.motion.x), float(event.motion.y)));
    case SDL_MOUSEWHEEL: return TurnWheel({event.wheel.preciseX, event.wheel.preciseY});
    case SDL_KEYDOWN: {
        auto key = KeyOf(event.key.keysym.sym);
        if (key == Key::Back && event.key.repeat) return; // held, it would open and shut the same dialog
        return KeyDown(key);
    }
    case SDL_TEXTINPUT: return Type(event.text.text);
    }
}

void Input::BeginFrame() {
    keys = std::exchange(comingKeys, {});
    wheel = std::exchange(comingWheel, vec2(0));
    text = std::exchange(comingText, {});
    // Must come before the ended touches are erased, or the pointer would lose the place where the
    // last finger was lifted.
    if (!touches.empty()) lastPosition = touches[0].position;
    std::erase_if(touches, [](auto& touch) { return touch.IsOver(); });
    for (auto& touch : touches) {
        // Began turns into Still here, which is what lets a waiting release take effect.
        touch.phase = Touch::Phase::Still;
        touch.delta = vec2(0);
    }
    // Press, release and press of one finger between two frames take three: Began, then Ended,
    // then Began again. Whatever waits keeps its order.
    std::vector<Happening> waiting;
    for (auto& next : happenings) {
        // What a waiting finger does next waits as well. Alone, the order of all of them counts.
        bool mustWait = std::any_of(waiting.begin(), waiting.end(),
                                    [&](auto& before) { return !multiTouch || before.finger == next.finger; });
        if (mustWait || !Apply(next)) waiting.push_back(next);
    }
    happenings = std::move(waiting);
}

void Input::Clear() {
    touches.clear();
    happenings.clear();
    keys.clear();
    comingKeys.clear();
    text.clear();
    comingText.clear();
    wheel = comingWheel = vec2(0);
    fingers.clear();
    mouseHeld = false;
    multiTouch = true;
}

void Application::ChangeFocus(bool gained) {
    // The cancels are only queued, so listeners to OnFocus still see the touches as they were;
    // they end in the frames that follow.
    if (!gained) Input::CancelAll();
    OnFocus.Raise(gained);
}
