// The arena: a run of ten rounds at most, which three lost ones end. Before each round its hero shops, then fights by
// itself against what another player, or chance, has built.
//
// The run stands in the account's ArenaState. While it is played its hero is the game's current one, as on a map.
#pragma once

#include "core/arena_records.h"
#include "core/seeded_systems.h"
#include "engine/definition.h"
#include "engine/scenes.h"

class ClassScriptable;
class PlayerState;

class ArenaManager : public Component, public Single<ArenaManager> {
public:
    REFLECTED_TYPE(ArenaManager)

    static constexpr int TOTAL_LIFES = 3, TOTAL_ROUNDS = 10;

    static Shared<ClassScriptable> FindClass(const std::string& name); // none for an empty or unknown one

    // ---- How the run stands

    static ::ArenaState& ArenaState();
    static bool HasStateData(); // a run is in progress, or over and not yet closed
    static int CurrentWins() { return Count(true); }
    static int CurrentDefeats() { return Count(false); }
    static bool HasWon() { return ArenaState().arenaLevel >= TOTAL_ROUNDS; } // it has seen all rounds
    static bool IsOver() { return HasWon() || CurrentDefeats() >= TOTAL_LIFES; }

    // What the run so far is worth in points. Rounds that weren't played count as lost.
    static float CalculateEloRating();
    static float Share(); // and in gold, for the account
    // Whether the hero and its gold are worth no more than the run has paid.
    static bool ValidateArenaPlayerState(const PlayerState& hero);

    // ---- Its way

    static void StartRun(const ClassScriptable& heroClass, bool ranked); // in place of any other; leads nowhere yet
    void ContinueRun();                                                  // to the shop, or to the fight that was left
    void ResumeHero();                                                   // makes the run's hero the current one

    // For the coming round. A kill from here on brings back the same one.
    static std::shared_ptr<PlayerState> ChooseOpponent();
    static void LoadBattle(std::shared_ptr<PlayerState> enemyState);
    static void FinishRound(const PlayerState& fought, bool won);

    // Opponents for a ranked run, in the league's present week. False when nobody answered in time.
    static Task<bool> StartMatchMaking();

    static Task<bool> GiveUp(); // asks first. All rounds that are left are lost then. Answers whether it was done
    static void EndArenaRun(bool manuallyDeleted);
    static void ClearArenaState();
    static void ReturnToCity();

    // ---- The league's weeks

    static constexpr const char* LAST_PROMOTION = "last_promotion"; // the points whose bowl the player saw last
    static constexpr const char* CUT_SHORT =
        "arena_cut_short"; // the gold of the run that the last week's end has ended
    // One is over, and a ranked run with it. What it came to waits to be shown.
    static void ResetArenaElo();
    static bool TryShowPendingRewards(); // answers whether there was something to show
    static void UnlockTierSkins();       // of the bowl that the points are good for, and of all smaller ones

    // The run's streams begin anew with each visit of the shop.
    std::optional<::SeedSubSystem> SeedSubSystem;

protected:
    void Awake() override { ClaimInstance(this); }

private:
    static int Count(bool won);
    static void BookRun(bool manuallyDeleted, bool countsPoints); // pays and counts what it has come to
};
