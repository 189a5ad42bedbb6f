// Real fingers on a real tree of objects.
#pragma once

#include <gtest/gtest.h>

#include "engine/frame.h"
#include "engine/input.h"
#include "engine/json.h"
#include "engine/scenes.h"

// Sends finger input and runs the frame that handles it, so a test can check the result right
// after each call. Build the tree first. TearDown ends the frame state and turns multi-touch back
// on, as both are shared by all tests.
class TouchTest : public testing::Test {
protected:
    void TearDown() override {
        Frame::End();
        Input::multiTouch = true;
    }

    // The children of a canvas that fills the screen. Positions count from its middle.
    static Object& Build(const std::string& children) {
        auto tree = R"({"name": "Canvas", "RectTransform": {}, "Canvas": {}, "children": [)" + children + "]}";
        return *Object::Build(Json::parse(tree), nullptr);
    }
    // The middle of a screen of 1080 x 1920. Positive y is up.
    static vec2 At(float x, float y) { return vec2(540 + x, 960 + y); }

    static void Step(int frames = 1) {
        while (frames-- > 0) Frame::Step(1 / 60.f);
    }
    static void Press(vec2 position, int finger = 0) {
        Input::Press(finger, position);
        Step();
    }
    static void Move(vec2 position, int finger = 0) {
        Input::Move(finger, position);
        Step();
    }
    static void Release(int finger = 0) {
        Input::Release(finger);
        Step();
    }
    static void Tap(vec2 position) {
        Press(position);
        Release();
    }
    static void Drag(vec2 from, vec2 to, int frames = 5) {
        Press(from);
        // The last move lands exactly on the goal, and the release comes one frame later without a
        // rest, so whatever was dragged keeps its speed.
        for (int i = 1; i <= frames; i++) Move(glm::mix(from, to, float(i) / float(frames)));
        Release();
    }
};
