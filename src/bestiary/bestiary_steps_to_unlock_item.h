// A step of a guide that tells how to reach something. What comes after the next one is a secret.
#pragma once

#include "engine/definition.h"
#include "engine/object.h"

class Label;
class Condition;

enum class BestiaryStepsToUnlockState { COMPLETE = 0, CURRENT = 1, UNKNOWN = 2 };

class BestiaryStepsToUnlockItem : public Component {
public:
    REFLECTED_TYPE(BestiaryStepsToUnlockItem)

    void Setup(Shared<Condition> stepData, BestiaryStepsToUnlockState newState);

    // All steps of a guide, in place of what the container held.
    static void ShowAll(const std::vector<Shared<Condition>>& steps, Object& container);

protected:
    void Awake() override;

private:
    void RefreshView();

    Shared<Condition> step;
    BestiaryStepsToUnlockState state = BestiaryStepsToUnlockState::UNKNOWN;
    Ref<Label> label;
    Ref<Object> completeView, normalView, unknownView;
};
