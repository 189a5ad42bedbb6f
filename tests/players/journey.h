// A journey: a hero sets out on a run of any kind, and finds the way back to it through the doors that a player takes.
// Tests that go through all kinds of run derive from it.
#pragma once

#include "core/game_test.h"
#include "support/finger.h"

struct Journey {
    RunKind kind;
    std::string name;
    int seed;

    // One for each kind and each seed from SEED in the environment on; that variable says how many seeds.
    static std::vector<Journey> All(const char* countVariable);

    friend void PrintTo(const Journey& journey, std::ostream* stream) { *stream << journey.name << journey.seed; }
};

class JourneyTest : public GameTest, public testing::WithParamInterface<Journey> {
protected:
    JourneyTest();
    ~JourneyTest() override;

    void SetOut(); // a riddle is solved beside the story's run
    void GoOn();   // from the city
    void CloseNews();
    void StartGameAgain();
    void KillGame();
    void KillAndComeBack();

    bool OneIn(int times) { return finger.chance.Next(times) == 0; }
    bool TryToTouch(std::string_view name);
    void Touch(std::string_view name); // throws when no finger reaches it

    const RunKind kind = GetParam().kind;
    const int seed = GetParam().seed;
    Date now = ParseDate("01/02/2026 10:00:00") + seed * 24h;
    Finger finger{seed * 10 + int(kind)};

private:
    void OpenAccount();
    const char* ClassOfTheJourney() const;
    std::string WordFor(const std::string& heroClass) const;
    void OpenSeededRun();

    bool hasAccount = false;
    std::string word; // of the run by a seed
};
