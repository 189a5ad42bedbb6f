// Shows one lesson (TutorialData): the speech, a frame around what it speaks of, a hand where the player shall touch,
// and a veil that darkens and blocks the rest. It is drawn over the whole scene, but is no dialog of the PopupManager.
#pragma once

#include "engine/object.h"
#include "engine/task.h"
#include "tutorials/tutorial_data.h"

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
    void Say(const LocalizedText& line, TutorialPosition position);
    void PointAt(const TutorialAction* step); // none: at nothing
    void Block(bool all);
    bool IsCovered() const;
    void FollowTargets();
    void MoveHand(RectTransform& hand, const Object& target) const;
    void PlaceSpeech(vec2 height);
    void StepAside();
    void LetGoOfTheImpatient();

    Shared<TutorialData> data;
    bool closing = false;

    Ref<CanvasGroup> group;
    Ref<Object> content;
    Ref<HoleOverlay> veil;
    Ref<RectTransform> frame;              // around what is spoken of; the veil's hole
    Ref<Object> glow;                      // of the frame, where the rest is dark
    std::vector<Ref<RectTransform>> hands; // one for each target; the pivot is the fingertip

    Ref<RectTransform> speech;
    Ref<Label> pageDescription, nameLabel;
    Ref<Object> next, masterDerav, warriorDerav, warriorEvilDerav;
    std::vector<vec2> heights; // of the speech's upper edge by TutorialPosition: a share of the screen, plus units
    vec2 speechHeight{0};      // one of them
    LocalizedText line;
    float spoken = 0; // letters

    const TutorialAction* action = nullptr; // in progress
    std::vector<Ref<Object>> targets, lit;  // what its point and its frame name
    Ref<Object> goal;
    float pointing = 0, missing = 0; // seconds since the step began, and since its target went away
    int refused = 0;                 // touches that the veil has swallowed
};
