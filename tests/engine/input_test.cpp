/*
 * Feeds made-up SDL events into Input and reads back the touches of each frame. Events only queue
 * up in Handle; BeginFrame turns them into touches, so a test has to call Frame to see anything.
 * Fingers, mouse buttons and a lost focus all end up in the same list of touches.
 */
#include "engine/input.h"

#include <gtest/gtest.h>
#include <SDL2/SDL.h>

#include "engine/draw/screen.h"

namespace {

class InputTest : public testing::Test {
protected:
    // Input is shared by all tests, so a finger still down would reach into the next one.
    void TearDown() override { Input::Clear(); }

    static void Finger(Uint32 type, SDL_FingerID id, float x = 0, float y = 0) {
        SDL_Event event{};
        event.tfinger.type = type;
        event.tfinger.fingerId = id;
        event.tfinger.x = x;
        event.tfinger.y = y;
        Input::Handle(event);
    }
    static void Mouse(Uint32 type, Uint8 button, Uint32 which = 0) {
        SDL_Event event{};
        event.button.type = type;
        event.button.button = button;
        event.button.which = which;
        Input::Handle(event);
    }
    // Numbers and phases of this frame's touches.
    static std::string Frame() {
        // The letter is picked by the number of the phase, so "BMSEC" has to keep the order of the
        // enum: begun, moved, still, ended, cancelled.
        Input::BeginFrame();
        std::string all;
        for (auto& touch : Input::Touches()) all += std::to_string(touch.finger) + "BMSEC"[int(touch.phase)] + " ";
        return all;
    }
};

TEST_F(InputTest, FingersAreNumberedFromTheLowestFreeNumber) {
    Finger(SDL_FINGERDOWN, 77, 0.25f, 0.25f);
    Finger(SDL_FINGERDOWN, 99);
    EXPECT_EQ(Frame(), "0B 1B ");
    // SDL counts y from the top, the screen from the bottom: 0.25 becomes 0.75.
    EXPECT_EQ(Input::Touches()[0].position, Screen::Size() * vec2(0.25f, 0.75f));
    Finger(SDL_FINGERMOTION, 99, 1, 0);
    Finger(SDL_FINGERUP, 77);
    EXPECT_EQ(Frame(), "0E 1M ");
    EXPECT_EQ(Input::Touches()[1].position, Screen::Size());
    Finger(SDL_FINGERDOWN, 55);
    // Finger 55 gets the 0 that became free, but stands behind finger 1, which came earlier.
    EXPECT_EQ(Frame(), "1S 0B ");
}

TEST_F(InputTest, EachFingerTakesTheFramesItNeeds) {
    Finger(SDL_FINGERDOWN, 1);
    // Two taps within one frame are spread over four, one step in each, so that none gets lost:
    // begun, ended, begun, ended.
    for (int tap = 0; tap < 2; tap++) {
        Finger(SDL_FINGERDOWN, 2);
        Finger(SDL_FINGERUP, 2);
    }
    Frame();
    Finger(SDL_FINGERMOTION, 1, 1, 1); // doesn't wait for the taps of the other one
    EXPECT_EQ(Frame(), "0M 1E ");
    EXPECT_EQ(Frame(), "0S 1B ");
    EXPECT_EQ(Frame(), "0S 1E ");
}

TEST_F(InputTest, TheMouseIsOneFinger) {
    Mouse(SDL_MOUSEBUTTONDOWN, SDL_BUTTON_LEFT, SDL_TOUCH_MOUSEID); // a finger that came already
    EXPECT_EQ(Frame(), "");
    Mouse(SDL_MOUSEBUTTONDOWN, SDL_BUTTON_RIGHT);
    Mouse(SDL_MOUSEBUTTONDOWN, SDL_BUTTON_LEFT);
    EXPECT_EQ(Frame(), "0B ");
    // The touch keeps the button it began with and ends only when the last one is released.
    EXPECT_EQ(Input::Touches()[0].button, MouseButton::Right);
    Mouse(SDL_MOUSEBUTTONUP, SDL_BUTTON_LEFT);
    EXPECT_EQ(Frame(), "0S ");
    Mouse(SDL_MOUSEBUTTONUP, SDL_BUTTON_RIGHT);
    EXPECT_EQ(Frame(), "0E ");
}

TEST_F(InputTest, AHeldBackKeyIsPressedOnce) {
    std::string pressed;
    for (int i = 0; i < 4; i++) {
        SDL_Event event{};
        event.key.type = SDL_KEYDOWN;
        event.key.repeat = i > 0;
        for (auto key : {SDLK_ESCAPE, SDLK_BACKSPACE}) {
            event.key.keysym.sym = key;
            Input::Handle(event);
        }
        Input::BeginFrame();
        pressed += Input::IsDown(Key::Back) ? 'B' : '-';
        pressed += Input::IsDown(Key::Erase) ? 'E' : '-';
    }
    // Back counts only on the first press, while Erase repeats as long as it is held.
    EXPECT_EQ(pressed, "BE-E-E-E");
}

TEST_F(InputTest, AllFingersGoWithTheFocus) {
    Finger(SDL_FINGERDOWN, 1);
    Frame();
    Finger(SDL_FINGERDOWN, 2); // not seen yet
    Application::ChangeFocus(false);
    Finger(SDL_FINGERUP, 1); // the system may still tell of it
    Finger(SDL_FINGERDOWN, 3);
    // Finger 2 has to begin before it can be cancelled, so that takes one frame more. Finger 3
    // waits until then and gets the free 0.
    EXPECT_EQ(Frame(), "0C 1B ");
    EXPECT_EQ(Frame(), "1C 0B ");
    EXPECT_EQ(Frame(), "0S ");
}

} // namespace
