// The run of the day: one seed for everybody, a race, and something for the first win.
#pragma once

#include "core/resource_definition.h"
#include "engine/date.h"
#include "engine/scenes.h"
#include "engine/task.h"

class DailyRunManager : public Component, public Single<DailyRunManager> {
public:
    REFLECTED_TYPE(DailyRunManager)

    // For the first win of a day's seed.
    std::vector<ResourceRequirement> completionResourcesRewards;
    int completionGoldReward = 0;

    void RegisterDailyTimer(const std::string& seed, TimeSpan bestTime); // among those of all players

protected:
    void Awake() override { ClaimInstance(this); }

private:
    static Task<> Submit(double milliseconds);
};
