// A lesson on the screen: somebody speaks, a hand shows what to do, and all the rest may have to wait. It lies over
// everything of its scene, holds nothing of it, and is gone with it.
#pragma once

#include "engine/object.h"
#include "engine/task.h"
#include "tutorials/tutorial_data.h"

class BasePopUp;
class CanvasGroup;
class HoleOverlay;
class Label;

class TutorialPopup : public Component {
public:
    REFLECTED_TYPE(TutorialPopup)

    Event<> OnBeforeClose;

    void Setup(Shared<TutorialData> data);
    void Close();

    TutorialType Tutorial() const { return data->tutorial; }
    bool IsClosing() const { return closing; }
    const TutorialAction* CurrentStep() const { return action; } // none while somebody only speaks

protected:
    void LateUpdate() override; // after everything has moved

private:
    Task<> Run();
    Task<> RunSequence();
    Task<> Tapped();
    Task<> Pressed(float timeToWait);
    Task<> Play(const TutorialAction& action);
    Task<> Vanish();
    void Say(const LocalizedText& line);
    void PointAt(const TutorialAction& action);
    void Block(bool all);
    void MoveHand() const;
    void StepAside();
    void LetGoOfTheImpatient();

    Shared<TutorialData> data;
    bool closing = false;

    Ref<CanvasGroup> group;
    Ref<Object> content;
    Ref<HoleOverlay> veil;
    Ref<RectTransform> frame, hand; // around what is pointed at, and the finger on it
    Ref<Object> glow;               // of the frame, where the rest is dark

    Ref<RectTransform> speech;
    Ref<Label> pageDescription, nameLabel;
    Ref<Object> next, masterDerav, warriorDerav, warriorEvilDerav;
    std::vector<float> heights; // of the speech's upper edge by TutorialPosition: shares of the screen
    TutorialPosition position = TutorialPosition::CENTER; // of the speech
    std::string line;
    float spoken = 0; // letters

    const TutorialAction* action = nullptr; // in progress
    Ref<Object> target, goal;
    float pointing = 0, missing = 0; // seconds, and without finding it
    int refused = 0;                 // touches
    Ref<BasePopUp> dialogBelow;      // others that open meanwhile cover it
};
