#include "battle/flow/time_manager.h"

#include <gtest/gtest.h>

#include "engine/frame.h"
#include "engine/input.h"
#include "engine/sound/audio_source.h"

// A fallen hero may get up and win within the same moment.
TEST(TimeManagerTest, SoundsRiseAgainAfterSlowMotionsThatOverlap) {
    auto& sound = Object::Create("Sound")->Add<AudioSource>();
    sound.pitch = 1.2f;
    auto& object = *Object::Create("Time");
    auto& time = object.Add<TimeManager>();
    Frame::Step(0.02f);
    time.StartTask(time.SlomotionRoutine(2));
    Frame::Step(1);
    EXPECT_FLOAT_EQ(sound.pitch, 0.7f);
    time.StartTask(time.SlomotionRoutine(2));
    for (int i = 0; i < 15; i++) Frame::Step(0.1f);
    EXPECT_FLOAT_EQ(sound.pitch, 0.7f);
    EXPECT_FLOAT_EQ(Clock::timeScale, 0.15f);
    for (int i = 0; i < 7; i++) Frame::Step(0.1f);
    EXPECT_FLOAT_EQ(sound.pitch, 1.2f);
    EXPECT_FLOAT_EQ(Clock::timeScale, 1);

    time.StartTask(time.SlomotionRoutine(2)); // a touch ends it, but not one that comes with the last blow
    for (int i = 0; i < 10; i++) {
        if (i == 2 || i == 8) Input::Press(0, {50, 50});
        Frame::Step(0.1f);
        Input::Release(0);
        EXPECT_FLOAT_EQ(Clock::timeScale, i < 8 ? 0.15f : 1) << i;
    }

    time.StartTask(time.SlomotionRoutine(2));
    Frame::Step(0.1f);
    object.Destroy(); // the player leaves
    Frame::Step(0.1f);
    EXPECT_FLOAT_EQ(sound.pitch, 1.2f);
    Frame::End();
}
