// The Shoebox Dojo: its riddles, which of them are won, and the way into the battle of one.
#pragma once

#include "engine/date.h"
#include "engine/definition.h"
#include "engine/scenes.h"
#include "engine/task.h"

class DailyChallengeData;
class ZoneDefinition;

class DailyChallengeManager : public Component, public Single<DailyChallengeManager> {
public:
    REFLECTED_TYPE(DailyChallengeManager)

    Event<> OnChallengeFreeReady; // a day has passed since a riddle was begun anew; nobody listens yet

    const std::vector<Shared<DailyChallengeData>>& AllDailyChallenges() const { return allDailyChallenges; }
    bool DailyChallengeActive() const;                        // once the first land was won
    Shared<DailyChallengeData> CurrentDailyChallenge() const; // the last one played; none while the dojo is closed

    static bool HasCompletedChallenge(int id);
    static bool IsOpen(const DailyChallengeData& challenge); // the one before it is won
    bool HasUnsolved() const;

    TimeSpan RemainingTime() const;
    bool FreeChallengeReady() const { return RemainingTime() <= 0s; }

    void Open() const;                                               // the list, where the player has left it
    void Setup();                                                    // with every account
    void LoadChallenge(const Shared<DailyChallengeData>& challenge); // leads into its battle, the same at every try
    void SetUp(const Shared<DailyChallengeData>& challenge);         // makes hero and encounter of that battle

    // Told by the battle.
    void OnBegun();             // a riddle that was never won starts the day's clock
    bool OnBattleEnd(bool won); // books and saves it; answers whether it has paid: the first victory does

protected:
    void Awake() override;

private:
    Task<> CheckTimer();
    void DropHero(); // when its battle is left

    Shared<ZoneDefinition> ruinsEasyRef, dojoZoneDefinition;
    std::vector<Shared<DailyChallengeData>> allDailyChallenges;
    Shared<DailyChallengeData> currentDailyChallenge;
    Date LastChallengeDateTimeAppear;
    TaskHandle timerRoutine;
};
