// A gesture that the player makes while the battle nearly stands still. The quicker it is done, the
// better the item's action.
#pragma once

#include "engine/object.h"

class Animator;

class ItemCriticalChallenge : public Component {
public:
    REFLECTED(ItemCriticalChallenge)

    bool isComplete = false;
    float ChallengeMultiplayer = 0; // the result, from 0 to 1
    float timeToComplete = 1.2f;    // real seconds
    float completationTime = 0;
    float MinPerfectTime = 0.3f; // anything quicker is perfect

    virtual void StartChallenge();

protected:
    virtual void ChallengeComplete();
    Task<> TimerRoutine();

    Ref<Animator> anim; // the prompt's

private:
    TaskHandle timerRoutine;
};

enum class SwipeType { SWIPEUP, SWIPEDOWN, SWIPERIGHT, SWIPELEFT };
REFLECT_ENUM(SwipeType, SWIPEUP, SWIPEDOWN, SWIPERIGHT, SWIPELEFT)

class SwipeChallenge : public ItemCriticalChallenge {
public:
    REFLECTED_TYPE(SwipeChallenge)

    SwipeType swipeChallenge = SwipeType::SWIPEUP;
    float SwipeDistance = 200; // in units of the screen

    void StartChallenge() override;

protected:
    void Update() override;
    void ChallengeComplete() override;

private:
    vec2 startMousePos{0}; // where the finger came down
};
