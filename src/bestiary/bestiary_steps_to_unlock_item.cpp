/*
 * Builds the list of steps that lead to a goal, one row for each condition. ShowAll decides the
 * state of each row once, from the conditions as they are at that moment. The rows keep that state
 * and redraw themselves when the language changes.
 */
#include "bestiary/bestiary_steps_to_unlock_item.h"

#include "core/condition.h"
#include "engine/palette.h"
#include "engine/ui/label.h"

REFLECTION_TYPE(BestiaryStepsToUnlockItem, Component, label, completeView, normalView, unknownView)

void BestiaryStepsToUnlockItem::ShowAll(const std::vector<Shared<Condition>>& steps, Object& container) {
    using enum BestiaryStepsToUnlockState;
    container.DestroyChildren();
    // True until the first step that is not met. For steps done, open, done the rows become
    // COMPLETE, CURRENT, UNKNOWN: the third stays hidden although it is met.
    bool allBeforeAreDone = true;
    for (auto& step : steps) {
        bool isDone = step->IsMet();
        auto* row = Object::Instantiate<BestiaryStepsToUnlockItem>("Bestiary/Step", &container);
        row->Setup(step, !allBeforeAreDone ? UNKNOWN : isDone ? COMPLETE : CURRENT);
        // Updated after the row is set up, so that the first open step itself still counts as
        // CURRENT.
        allBeforeAreDone &= isDone;
    }
}

void BestiaryStepsToUnlockItem::Awake() { Texts::OnLocaleChanged.Add(this, &BestiaryStepsToUnlockItem::RefreshView); }

void BestiaryStepsToUnlockItem::Setup(Shared<Condition> stepData, BestiaryStepsToUnlockState newState) {
    step = std::move(stepData);
    state = newState;
    RefreshView();
}

void BestiaryStepsToUnlockItem::RefreshView() {
    using enum BestiaryStepsToUnlockState;
    // The language can change before Setup has given the row its step.
    if (!step) return;
    label->text = state == UNKNOWN ? "???" : step->Description().Text();
    label->color = Palette::Get(state == CURRENT ? "PaperText" : "PaperSoftText");
    completeView->SetActive(state == COMPLETE);
    normalView->SetActive(state == CURRENT);
    unknownView->SetActive(state == UNKNOWN);
}
