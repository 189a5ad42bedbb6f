// The meter of a class skill. Each copy of a run state has one of its own; skill and skill bar
// listen to the one of their fighter.
#pragma once

#include "core/player_state_data.h"
#include "engine/event.h"

class SkillActivationProgress : public SkillProgressRecord, public Referable {
public:
    explicit SkillActivationProgress(float targetDamage = 0) : SkillProgressRecord{0, targetDamage} {}
    explicit SkillActivationProgress(const SkillProgressRecord& record)
        : SkillProgressRecord{record.currentDamageProgress, record.maxDamageProgress} {}
    SkillActivationProgress(const SkillActivationProgress&) = delete;
    virtual ~SkillActivationProgress() = default;

    Event<float> OnProgressChanged; // with the new charge
    Event<> OnProgressCompleted;
    Event<> OnReset;
    Event<bool> OnExhasuted;

    void AddProgress(float progress); // may be negative; a full meter takes no more, an exhausted one nothing
    void Reset();
    void SetExhausted(bool isExhausted);

    bool IsFulfilled() const { return currentDamageProgress >= maxDamageProgress; }
    float Percentage() const { return currentDamageProgress / maxDamageProgress; }
    std::string ChargeText() const; // "3/10"

    std::shared_ptr<SkillActivationProgress> Clone() const; // rested, and with nobody listening
};
