// Fingers and keys. The mouse is finger 0.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/event.h"
#include "engine/math.h"

union SDL_Event;

enum class MouseButton { Left, Right, Middle }; // a finger is the left one

struct Touch {
    enum class Phase { Began, Moved, Still, Ended, Cancelled };
    int finger = 0; // numbered from 0, the lowest free number first
    Phase phase = Phase::Began;
    vec2 position{0}; // in screen units
    vec2 delta{0};    // since the last frame
    MouseButton button = MouseButton::Left;

    bool IsOver() const { return phase == Phase::Ended || phase == Phase::Cancelled; }
};

enum class Key { Back, Enter, Erase, Left, Right, Escape, Tab, Other };

class Input {
public:
    // As they stand in this frame. A touch that ended is seen once more, as Ended.
    static const std::vector<Touch>& Touches();
    static std::optional<Touch> FirstTouch();
    static vec2 PointerPosition();         // of the first touch, else where the mouse or the last one is
    static vec2 Wheel();                   // notches of the mouse wheel in this frame: to the right, upwards
    static bool IsDown(Key key);           // went down in this frame
    static const std::vector<Key>& Keys(); // all that did, in their order
    static const std::string& TypedText(); // in this frame, UTF-8

    static inline bool multiTouch = true; // off: only the first finger counts

    // The system's keyboard, which covers the lower part of a phone's screen.
    static void OpenKeyboard(const Rect& field); // what is typed into, in screen units
    static void CloseKeyboard();

    static void Handle(const SDL_Event& event); // of the window; what isn't input is passed over

    // From a script, or from the window through Handle, in the order in which they happened.
    static void Press(int finger, vec2 position, MouseButton button = MouseButton::Left);
    static void Move(int finger, vec2 position);
    static void Release(int finger);
    static void Cancel(int finger);
    static void CancelAll();
    static void TurnWheel(vec2 notches);
    static void KeyDown(Key key);
    static void Type(std::string_view text);

    static void BeginFrame(); // makes what came since the last one visible
    static void Clear();
};

// What the phone tells a game.
class Application {
public:
    static Event<> OnPause, OnResume; // what must be saved is on disk when OnPause returns
    static Event<bool> OnFocus;       // gained or lost
    static Event<> OnQuit;

    static void ChangeFocus(bool gained); // tells so; without the focus no finger stays down

    static void Quit() { quitting = true; }
    static inline bool quitting = false;
};
