#include "core/run_kind.h"

#include "core/account.h"
#include "core/game_state_controller.h"
#include "core/save_manager.h"

namespace {

// What is bought for those who wait in the Basin is not for the one who has set out.
void KeepStory(const HeroRecord& hero) {
    Account().currentDeravState = hero;
    std::erase(Account().summonedSlimesByClass, hero);
}
void ForgetStory(const HeroRecord&) {
    Account().summonedSlimesByClass.clear();
    Account().currentSummonedPetID.clear();
    Game().saveManager->DeletePlayerState();
}

void ForgetChampion(const HeroRecord& hero) {
    GameStateController::RemoveChampion(*hero);
    if (Game().CurrentPlayerState() == hero) Game().saveManager->DeletePlayerState();
}

void KeepDaily(const HeroRecord& hero) {
    Account().DailyRunState.LatestDailyRunStatesBySeed[hero->GameSeed].RunData = hero;
}
void ForgetDaily(const HeroRecord& hero) { Game().saveManager->DeleteDailyPlayerState(hero->GameSeed); }

void KeepCustom(const HeroRecord& hero) {
    auto& runs = Account().CustomRunStates.CustomRunsStatesBySeed;
    runs.Remove(hero->GameSeed); // the one played last stands at the end
    runs[hero->GameSeed].RunData = hero;
}
// A later run of that seed stays.
void ForgetCustom(const HeroRecord& hero) {
    auto& runs = Account().CustomRunStates.CustomRunsStatesBySeed;
    if (auto* run = runs.Find(hero->GameSeed); run && run->RunData && run->RunData->id == hero->id)
        runs.Remove(hero->GameSeed);
}

void KeepArena(const HeroRecord& hero) { Account().arenaState.playerStateData = hero; }
void Nothing(const HeroRecord&) {} // a climb stands in the tower's entry since its champion won a land

// clang-format off
using enum RunKind;
using enum LongBattle;
constexpr RunRules allRules[]{
    // kind, event, led back to, has a map, may rise, counts for the story, same for everybody, is saved,
    // fights fresh, has the energy bonus, a long battle
    {Story,     "Run",   GameModeFrom::Story,          true,  true,  true,  false, true,  false, true,  GoesOn,         KeepStory,    ForgetStory},
    {Tutorial,  "Run",   GameModeFrom::Story,          true,  true,  true,  false, true,  false, true,  GoesOn,         KeepStory,    ForgetStory},
    {Tower,     "Tower", GameModeFrom::Tower,          true,  false, true,  false, true,  false, true,  EnemiesGrow,    Nothing,      ForgetChampion},
    {Daily,     "Run",   GameModeFrom::DailyRun,       true,  true,  false, true,  true,  false, true,  GoesOn,         KeepDaily,    ForgetDaily},
    {Custom,    "Run",   GameModeFrom::Story,          true,  true,  false, true,  true,  false, true,  GoesOn,         KeepCustom,   ForgetCustom},
    {Arena,     "Run",   GameModeFrom::Arena,          false, false, false, false, true,  true,  true,  EverybodyTires, KeepArena,    Nothing},
    {Challenge, "Run",   GameModeFrom::ClassChallenge, false, false, false, true,  false, false, false, GoesOn,         Nothing,      Nothing},
};
// clang-format on
static_assert(std::ranges::is_sorted(allRules, {}, &RunRules::kind) && std::size(allRules) == size_t(Challenge) + 1);

} // namespace

RunKind HeroState::Kind() const {
    if (isChallenge) return Challenge;
    if (isArena) return Arena;
    if (IsDailyRun) return Daily;
    if (IsCustomRun) return Custom;
    if (isChampion) return Tower;
    return Class == NameOf(PlayerClass::WARRIOR_TUTORIAL) ? Tutorial : Story;
}

void HeroState::SetKind(RunKind kind) {
    isChampion = kind == Tower;
    isArena = kind == Arena;
    isChallenge = kind == Challenge;
    IsDailyRun = kind == Daily;
    IsCustomRun = kind == Custom;
}

const RunRules& HeroState::Rules() const { return allRules[size_t(Kind())]; }
