/*
 * Times a gesture and turns its speed into a score. StartChallenge launches a coroutine that
 * writes the elapsed real time into completationTime each frame, while SwipeChallenge::Update
 * measures how far the finger has moved. Whichever ends first calls the virtual ChallengeComplete:
 * the swipe works out the score there, then the base stops the timer and triggers the closing
 * event.
 */
#include "items/item_critical_challenge.h"

#include "app/audio_system.h"
#include "engine/input.h"
#include "engine/motion/animator.h"

REFLECTION(ItemCriticalChallenge, Component, timeToComplete, MinPerfectTime, anim)
REFLECTION_TYPE(SwipeChallenge, ItemCriticalChallenge, swipeChallenge, SwipeDistance)

void ItemCriticalChallenge::StartChallenge() {
    if (anim) anim->speed /= timeToComplete;
    isComplete = false;
    AudioSystem::TriggerEvent("OnSwipePrompt");
    timerRoutine = StartRoutine(TimerRoutine());
}

Task<> ItemCriticalChallenge::TimerRoutine() {
    double start = Clock::unscaledTime; // the battle's own time nearly stands still
    while ((completationTime = float(Clock::unscaledTime - start)) < timeToComplete) co_await NextFrame();
    // The last frame may overshoot the limit. The exact limit lets the swipe's own formula give 0
    // too: 1 - 1.2 / 1.2.
    completationTime = timeToComplete;
    ChallengeMultiplayer = 0;
    ChallengeComplete();
}

void ItemCriticalChallenge::ChallengeComplete() {
    // Left running, the timer would complete a finished swipe again, as a miss.
    StopTask(timerRoutine);
    isComplete = true;
    AudioSystem::TriggerEvent(ChallengeMultiplayer > 0 ? "OnSwipeDone" : "OnSwipeMissed");
}

void SwipeChallenge::StartChallenge() {
    startMousePos = Input::PointerPosition(); // a finger may be down already
    ItemCriticalChallenge::StartChallenge();
}

void SwipeChallenge::Update() {
    auto touch = Input::FirstTouch();
    if (isComplete || !touch) return;
    if (touch->phase == Touch::Phase::Began) startMousePos = touch->position;
    vec2 move = touch->position - startMousePos;
    float along = swipeChallenge == SwipeType::SWIPEUP      ? move.y
                  : swipeChallenge == SwipeType::SWIPEDOWN  ? -move.y
                  : swipeChallenge == SwipeType::SWIPERIGHT ? move.x
                                                            : -move.x;
    if (along > SwipeDistance) ChallengeComplete();
}

void SwipeChallenge::ChallengeComplete() {
    // With the defaults 0.2 s gives 1, 0.3 s gives 0.75 and 0.6 s gives 0.5.
    ChallengeMultiplayer = completationTime < MinPerfectTime ? 1 : 1 - std::min(completationTime / timeToComplete, 1.f);
    // Comes after the score, since the base chooses its event by it.
    ItemCriticalChallenge::ChallengeComplete();
}
