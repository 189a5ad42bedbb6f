/*
 * Plays small clips through small controllers, frame by frame, and checks the fields, states and
 * events that come out. The fixture writes both JSON texts to a temporary folder, makes it the
 * root of the definitions and collects what is logged above plain information. Each test builds an
 * object with a child called Body, sets parameters or plays a state, and advances time with
 * Frame::Step. Parameters lead to a new state in the next frame, while Play applies its pose at
 * once.
 */
#include "engine/motion/animator.h"

#include <fstream>

#include <gtest/gtest.h>

#include "engine/frame.h"
#include "engine/json.h"
#include "engine/log.h"
#include "engine/scenes.h"

namespace {

// Clips reach face and the three methods by name through reflection. Each method leaves one letter
// in calls, so a test can read both the order and the number of events from it.
class Figure : public Component {
public:
    REFLECT_TYPE(Figure, Component, color, face)
    REFLECT_METHODS(Step, Opened, Closed)
    Color color;
    std::string face = "calm";
    std::string calls;

    void Step() { calls += 's'; }
    void Opened() { calls += 'o'; }
    void Closed() { calls += 'c'; }
};

// A track's key is a time and a value. A child's name may stand before the colon, and "?" after it
// allows the child to be absent. A leading "+" adds to the resting value and "*" multiplies it:
// Body rests at y 10, so an added 1 gives 11. A clip lasts until its last key unless "length" says
// otherwise. The tests depend on these exact times and values.
constexpr auto clips = R"({
    "Open": {"type": "AnimationClip", "tracks": {"Transform.scale": [[0, 0.5], [0.4, 1, "Linear"]]},
             "events": {"Opened": "end"}},
    "Close": {"type": "AnimationClip", "tracks": {"Transform.scale": [[0, 1], [0.2, 0.5, "Linear"]],
              "Figure.face": [[0, "calm"], [0.1, "tired"]]}, "events": {"Closed": "end"}},
    "Walk": {"type": "AnimationClip", "loop": true, "events": {"Step": [0.1, 0.3]},
             "tracks": {"+Body:Transform.position.y": [[0, 0], [0.2, 2, "Linear"], [0.4, 0, "Linear"]],
                        "Hat?:Transform.scale": 2}},
    "Limp": {"type": "AnimationClip", "length": 1, "loop": true, "tracks": {"*Body:Transform.scale": [2, 0.5], "Body:Transform.rotation": 30}},
    "Broken": {"type": "AnimationClip", "tracks": {"Nose:Transform.scale": 1}}
})";
// "on" names the trigger that leads into a state and "then" the state that follows when its clip
// ends. "speedBy" and "offsetBy" name parameters that scale the pace and shift the phase. Hurt
// takes its states from Figure and only puts Limp in the place of Walk.
constexpr auto controllers = R"({
    "Dialog": {"type": "AnimatorController", "start": "open", "states": {
        "open": {"clip": "Clips/Open"},
        "close": {"clip": "Clips/Close", "on": "DoTransitionOut"}}},
    "Figure": {"type": "AnimatorController", "start": "idle", "states": {
        "idle": {},
        "walk": {"clip": "Clips/Walk", "speedBy": "pace", "offsetBy": "CycleOffset"},
        "hit": {"clip": "Clips/Close", "on": "hit", "then": "idle"},
        "broken": {"clip": "Clips/Broken"}}, "transitions": [
        {"from": "idle", "to": "walk", "when": "walking and pace > 0.1"},
        {"from": "walk", "to": "idle", "when": "!walking", "blend": 0.2}]},
    "Hurt": {"type": "AnimatorController", "base": "Controllers/Figure", "clips": {"Walk": "Clips/Limp"}}
})";

class AnimatorTest : public testing::Test {
protected:
    void SetUp() override {
        folder = testing::TempDir() + "animator_test";
        std::filesystem::create_directories(folder);
        std::ofstream(folder + "/Clips.json") << clips;
        std::ofstream(folder + "/Controllers.json") << controllers;
        Definitions::SetRoot(folder);
        listener = Log::SetListener([this](Log::Level level, std::string_view line) {
            // Information is left out, so an empty log at the end of a test means nothing was
            // complained about.
            if (level != Log::Level::Info) (log += line) += '\n';
        });
    }
    void TearDown() override {
        Frame::End();
        // The test's listener captures this fixture, so the earlier one must be back before the
        // fixture is gone.
        Log::SetListener(listener);
        Definitions::SetRoot("");
        std::filesystem::remove_all(folder);
    }
    // Body gets a resting position and scale other than the defaults, so that adding to them or
    // multiplying them can be told from overwriting them. The pointers figure and body belong to
    // the object built last.
    Animator& Make(const std::string& controller) {
        auto tree = Json::parse(R"({"name": "Slime", "Figure": {}, "children": [
            {"name": "Body", "Transform": {"position": [0, 10], "scale": [3, 3, 3]}}]})");
        tree["Animator"]["controller"] = "Controllers/" + controller;
        auto* object = Object::Build(tree, nullptr);
        figure = object->Get<Figure>();
        body = &object->Find("Body")->GetTransform();
        return *object->Get<Animator>();
    }
    static float ScaleOf(Component& component) { return component.GetTransform().LocalScale().x; }

    std::string folder, log;
    Log::Listener listener; // from before the test
    Figure* figure = nullptr;
    Transform* body = nullptr;
};

TEST_F(AnimatorTest, ADialogOpensAndClosesAndTellsSo) {
    auto& animator = Make("Dialog");
    EXPECT_EQ(ScaleOf(animator), 0.5f); // before the first frame
    // Half of the 0.4 seconds brings the scale halfway from 0.5 to 1, which is 0.75.
    Frame::Step(0.2f);
    EXPECT_NEAR(ScaleOf(animator), 0.75f, 1e-5f);
    EXPECT_EQ(figure->calls, "");
    Frame::Step(5); // however long a frame is
    EXPECT_EQ(figure->calls, "o");
    // A clip that does not loop stays at its end with a normalized time of 1, and its end event is
    // not sent again.
    Frame::Step(0.1f);
    EXPECT_EQ(animator.CurrentState(), "open");
    EXPECT_EQ(animator.NormalizedTime(), 1);

    animator.SetTrigger("DoTransitionOut");
    Frame::Step(0.1f);
    EXPECT_EQ(animator.CurrentState(), "close");
    EXPECT_FLOAT_EQ(animator.Length(), 0.2f);
    Frame::Step(0.1f);
    EXPECT_EQ(figure->face, "tired");
    Frame::Step(0.1f);
    EXPECT_EQ(figure->calls, "oc");
    EXPECT_EQ(ScaleOf(animator), 0.5f);
    EXPECT_EQ(log, "");
}

TEST_F(AnimatorTest, LeavesFieldsAloneOnceTheyStandStill) {
    auto& animator = Make("Dialog");
    Frame::Step(1);
    // Once the clip has ended, the animator no longer writes the scale, so a value set by other
    // code stays. Clearing a trigger that was not set must not start the writing again.
    animator.GetTransform().SetLocalScale(7);
    animator.ResetTrigger("DoTransitionOut");
    Frame::Step(1);
    EXPECT_EQ(ScaleOf(animator), 7);
}

TEST_F(AnimatorTest, TruthsAndNumbersLeadFromStateToState) {
    auto& animator = Make("Figure");
    animator.SetBool("walking", true);
    // The transition needs both conditions, so walking alone with a pace of 0 stays in idle.
    animator.SetFloat("pace", 0);
    Frame::Step(0.1f);
    EXPECT_EQ(animator.CurrentState(), "idle");
    animator.SetFloat("pace", 2);
    Frame::Step(0.1f);
    EXPECT_EQ(animator.CurrentState(), "walk");
    // The length takes speed into account: 0.4 seconds at a pace of 2 last 0.2.
    EXPECT_FLOAT_EQ(animator.Length(), 0.2f);
    // The frame that entered walk did not advance the clip. These 0.05 seconds at double pace
    // reach clip time 0.1, halfway up to 2, so y is 10 + 1.
    Frame::Step(0.05f);
    EXPECT_NEAR(body->LocalPosition().y, 11, 1e-4f);
    // The clip time becomes 0.1 + 2.02 = 2.12, which is five rounds of 0.4 and 0.12 more. Each
    // round has two steps and the sixth has passed its first, making eleven; at 0.12 the track
    // adds 1.2.
    Frame::Step(1.01f); // five rounds
    EXPECT_EQ(figure->calls, "sssssssssss");
    EXPECT_NEAR(body->LocalPosition().y, 11.2f, 1e-3f);
    // The offset is a share of the round: 0.25 of 0.4 moves the clip time from 0.12 to 0.22, where
    // the track is on its way down and adds 1.8.
    animator.SetFloat("CycleOffset", 0.25f);
    Frame::Step(0);
    EXPECT_NEAR(body->LocalPosition().y, 11.8f, 1e-3f);

    animator.SetBool("walking", false);
    Frame::Step(0);
    // Halfway through the blend of 0.2 seconds an eighth of the 1.8 is left, which is 0.225. The
    // blend therefore eases out; a linear one would leave 0.9.
    Frame::Step(0.1f);
    EXPECT_NEAR(body->LocalPosition().y, 10.225f, 1e-3f); // most of the way back
    Frame::Step(0.1f);
    EXPECT_NEAR(body->LocalPosition().y, 10, 1e-4f);
    EXPECT_EQ(log, "");
}

TEST_F(AnimatorTest, ATriggerIsUsedOnceAndCanBeCleared) {
    auto& animator = Make("Figure");
    animator.SetTrigger("hit");
    animator.ResetTrigger("hit");
    Frame::Step(0.1f);
    EXPECT_EQ(animator.CurrentState(), "idle");
    animator.SetTrigger("hit");
    Frame::Step(0.1f);
    EXPECT_EQ(animator.CurrentState(), "hit");
    // Entering the state uses the trigger up, otherwise hit would start again in the next frame.
    EXPECT_FALSE(animator.GetBool("hit"));
    Frame::Step(0.15f);
    animator.SetTrigger("hit"); // starts it anew
    // Had the trigger not restarted the clip, its time would be past 0.15 of 0.2 seconds, a share
    // of 0.75 or more.
    Frame::Step(0.01f);
    EXPECT_LT(animator.NormalizedTime(), 0.1f);
    // The clip ends within this frame and "then" leads to idle. That state has no clip, so the
    // fields the clip had changed return to their resting values.
    Frame::Step(0.5f);
    EXPECT_EQ(animator.CurrentState(), "idle");
    EXPECT_EQ(ScaleOf(animator), 1); // back to its rest
    EXPECT_EQ(figure->face, "calm");
}

TEST_F(AnimatorTest, StandsAtAGivenTimeWithoutSpeed) {
    auto& animator = Make("Dialog");
    animator.speed = 0;
    for (float share : {0.3f, 0.8f}) {
        // The second argument is a share of the clip, not seconds. With a speed of 0 the following
        // frame leaves it there: 0.3 gives a scale of 0.5 + 0.15.
        animator.Play("open", share);
        Frame::Step(1);
        EXPECT_NEAR(ScaleOf(animator), 0.5f + share / 2, 1e-5f);
    }
    // An unknown state is reported in the log and does not throw.
    animator.Play("dance");
    EXPECT_NE(log.find("Controllers/Dialog has no state \"dance\""), log.npos);
}

TEST_F(AnimatorTest, SwapsItsControllerWhilePlaying) {
    auto& animator = Make("Figure");
    // Keeps "!walking" from leading back to idle in the frame after the swap.
    animator.SetBool("walking", true);
    animator.Play("walk", 0.25f);
    animator.SetController(Definitions::Find<AnimatorController>("Controllers/Hurt"));
    EXPECT_EQ(animator.CurrentState(), "walk");
    Frame::Step(0.01f);
    EXPECT_EQ(body->LocalScale(), vec3(6, 1.5f, 3)); // twice and half of what it was
    // Walk had raised Body by 1 at this point. Limp has no track for the position, so it must be
    // back at rest, and the factors of Limp must apply to the resting scale of 3.
    EXPECT_EQ(body->LocalPosition().y, 10);
    EXPECT_NEAR(glm::distance(glm::degrees(glm::eulerAngles(body->LocalRotation())), vec3(0, 0, 30)), 0, 1e-3f);
    auto hurt = Definitions::Find<AnimatorController>("Controllers/Hurt");
    // A replaced clip is found by the old name as well as its own, so Walk gives Limp's length of
    // 1. Close comes unchanged from the base.
    for (auto [name, length] : {std::pair("Limp", 1.f), {"Walk", 1.f}, {"Close", 0.2f}}) {
        ASSERT_TRUE(hurt->FindClip(name)) << name;
        EXPECT_FLOAT_EQ(hurt->FindClip(name)->Length(), length) << name;
    }
    EXPECT_FALSE(hurt->FindClip("Fly"));
}

TEST_F(AnimatorTest, FindsItsFieldsAgainAfterChildrenWereSwapped) {
    auto& animator = Make("Figure");
    animator.Play("walk", 0.25f);
    auto& object = animator.GetObject();
    object.Find("Body")->Destroy();
    Frame::Step(0.01f);
    auto& fresh = Object::Create("Body", &object)->GetTransform();
    // The animator's tracks were bound to the Body that was destroyed. Rebind makes it look for
    // its targets again and take the new child's y of 0 as the rest, so a quarter of the clip
    // gives 1.
    animator.Rebind();
    animator.Play("walk", 0.25f);
    EXPECT_NEAR(fresh.LocalPosition().y, 1, 1e-5f);
    EXPECT_EQ(log, "");
}

TEST_F(AnimatorTest, MovesWhatWasPutOnLater) {
    auto& animator = Make("Figure");
    animator.SetBool("walking", true);
    Frame::Step(0);
    auto* hat = Object::Create("Hat", &animator.GetObject());
    // Hat was absent when walk was entered, and adding it does not bind it to the running state.
    // Only entering the state again through Play finds it and sets its scale to 2.
    Frame::Step(0.1f);
    EXPECT_EQ(ScaleOf(hat->GetTransform()), 1);
    animator.Play("walk");
    EXPECT_EQ(ScaleOf(hat->GetTransform()), 2);
    EXPECT_EQ(log, "");
}

TEST_F(AnimatorTest, GoesOnWhenTheFilesAreReadAgain) {
    auto& animator = Make("Figure");
    // The pace is not set here, yet walk is reached, so its starting value must lie above 0.1.
    animator.SetBool("walking", true);
    Frame::Step(0.1f);
    // The state and parameters must carry over to the definitions that were read anew; walking is
    // not set again afterwards.
    Definitions::Reload();
    animator.SetFloat("CycleOffset", 0.5f);
    Frame::Step(0.1f);
    Frame::Step(0.1f);
    EXPECT_EQ(animator.CurrentState(), "walk");
    EXPECT_EQ(log, "");
}

TEST_F(AnimatorTest, ErrorsSayWhereTheyAre) {
    auto& animator = Make("Figure");
    animator.Play("broken");
    EXPECT_NE(log.find("Clips/Broken, state \"broken\", track \"Nose:Transform.scale\": "), log.npos) << log;
    EXPECT_NE(log.find("/Slime has no object \"Nose\""), log.npos) << log;
    animator.SetTrigger("sneeze");
    EXPECT_NE(log.find("Controllers/Figure has no parameter \"sneeze\""), log.npos) << log;

    struct Case {
        const char *json, *error;
    };
    // These mistakes must be found when the definition is read, without an object to animate: an
    // unknown field, key times that go backwards, an event time that is neither numbers nor "end",
    // and state names that do not exist.
    for (auto& [json, error] : {
             Case{R"({"type": "AnimationClip", "tracks": {"Figure.hat": 1}})", "Figure has no field \"hat\""},
             {R"({"type": "AnimationClip", "tracks": {"Transform.scale": [[1, 0], [0, 1]]}})", "out of order"},
             {R"({"type": "AnimationClip", "events": {"Step": "now"}})", "event Step"},
             {R"({"type": "AnimatorController", "start": "a"})", "\"start\" names no state"},
             {R"({"type": "AnimatorController", "start": "a", "states": {"a": {"then": "b"}}})", "no state \"b\""},
         }) {
        // Cleared for each case, so that an earlier message cannot satisfy the checks of a later
        // one.
        log.clear();
        std::ofstream(folder + "/Wrong.json") << json;
        // Setting the root again after writing makes the lookup below read the new text and not
        // the previous case's.
        Definitions::SetRoot(folder);
        Definitions::FindAny("Wrong");
        EXPECT_NE(log.find("Wrong"), log.npos);
        EXPECT_NE(log.find(error), log.npos) << log;
    }
}

} // namespace
