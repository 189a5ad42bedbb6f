#include "bestiary/bestiary_steps_to_unlock_item.h"

#include "city/steps_to_unlock.h"
#include "engine/palette.h"
#include "engine/ui/label.h"

REFLECTION_TYPE(BestiaryStepsToUnlockItem, Component, label, completeView, normalView, unknownView)

void BestiaryStepsToUnlockItem::ShowAll(const std::vector<Shared<StepsToUnlock>>& steps, Object& container) {
    using enum BestiaryStepsToUnlockState;
    container.DestroyChildren();
    bool allBeforeAreDone = true;
    for (auto& step : steps) {
        bool isDone = step->IsCompleted();
        auto* row = Object::Instantiate("Bestiary/Step", &container)->Get<BestiaryStepsToUnlockItem>();
        row->Setup(step, !allBeforeAreDone ? UNKNOWN : isDone ? COMPLETE : CURRENT);
        allBeforeAreDone &= isDone;
    }
}

void BestiaryStepsToUnlockItem::Awake() { Texts::OnLocaleChanged.Add(this, &BestiaryStepsToUnlockItem::RefreshView); }

void BestiaryStepsToUnlockItem::Setup(Shared<StepsToUnlock> stepData, BestiaryStepsToUnlockState newState) {
    step = std::move(stepData);
    state = newState;
    RefreshView();
}

void BestiaryStepsToUnlockItem::RefreshView() {
    using enum BestiaryStepsToUnlockState;
    if (!step) return;
    label->text = state == UNKNOWN ? "???" : step->Description();
    label->color = Palette::Get(state == CURRENT ? "PaperText" : "PaperSoftText");
    completeView->SetActive(state == COMPLETE);
    normalView->SetActive(state == CURRENT);
    unknownView->SetActive(state == UNKNOWN);
}
