/*
 * Leads an arena run from the choice of a class to its payout, and closes the league's week. The
 * run lives in the account's ArenaState: StartRun fills it, ResumeHero makes the playing hero from
 * it, and ChooseOpponent and LoadBattle lead into a fight that FinishRound records. EndArenaRun
 * books the result before it clears the state. ResetArenaElo does the same for a ranked run when a
 * week ends, and sets the finished week aside until TryShowPendingRewards shows it. Changes to the
 * run are saved at once, so ContinueRun can pick it up in the shop or in the fight.
 */
#include "arena/arena_manager.h"

#include "app/audio_system.h"
#include "app/popup_manager.h"
#include "app/question_popup.h"
#include "app/scene_transition_manager.h"
#include "arena/arena_battle.h"
#include "arena/arena_counters.h"
#include "arena/arena_economy_so.h"
#include "arena/arena_end_popup.h"
#include "arena/arena_enemy_repository.h"
#include "arena/arena_leaderboard_manager.h"
#include "arena/arena_leaderboard_popup.h"
#include "arena/arena_tier_info_asset.h"
#include "battle/flow/encounter_data.h"
#include "classes/class_scriptable.h"
#include "classes/skill_definition.h"
#include "core/account.h"
#include "core/current_run.h"
#include "core/game_events.h"
#include "core/live_scene.h"
#include "core/player_state.h"
#include "core/purse.h"
#include "core/save_manager.h"
#include "core/seed_manager.h"
#include "engine/log.h"
#include "engine/storage/preferences.h"
#include "gifts/gifts_messages_manager.h"
#include "items/item_data.h"
#include "items/item_scriptable.h"
#include "run/run.h"
#include "services/game_analytics_manager.h"

REFLECTION_TYPE(ArenaManager, Component)

static constexpr float startingGold = 10;

// Null for a name without a definition; callers use this to test whether a build can be played
// here.
Shared<ClassScriptable> ArenaManager::FindClass(const std::string& name) {
    return Definitions::Find<ClassScriptable>("ArenaClassData/" + name);
}

// The account's own record, not a copy. ClearArenaState assigns into it, so a reference held
// across it stays valid but then shows a blank run.
ArenaState& ArenaManager::ArenaState() { return Account().arenaState; }

// A hero without a class counts as no run.
bool ArenaManager::HasStateData() {
    auto& hero = ArenaState().playerStateData;
    return hero && !hero->Class.empty();
}

int ArenaManager::Count(bool won) {
    auto& results = ArenaState().enemyResults;
    return int(std::ranges::count(results, won, &ArenaRoundResult::hasWon));
}

// ---- In

// As the player has dressed this class for the arena.
static void Dress(PlayerStateData& hero) {
    if (auto* look = Account().CosmeticsState.ArenaCosmeticsByClassTypeMap.Find(hero.Class))
        hero.playerDeravSkinSelection = *look;
}

void ArenaManager::StartRun(const ClassScriptable& heroClass, bool ranked) {
    // Comes first, because it also draws the seed that the hero takes over below.
    ClearArenaState();
    auto& arena = ArenaState();
    auto hero = SaveManager::CreateStateData(heroClass);
    // The points at the start are kept with the hero: CalculateEloRating measures the whole run
    // against them, whatever the account holds by then.
    hero->eloRating = Account().currentElo;
    hero->Gold = startingGold;
    hero->SetKind(RunKind::Arena);
    hero->zoneLevel = "Arena_Zone";
    hero->GameSeed = arena.seed;
    Dress(*hero);
    auto skill = heroClass.GetCurrentSkill(0);
    hero->skillActivationProgress = {0, float(skill->targetDamageToActivate)};
    skill->ApplySkillBonuses(hero->currentStats);
    hero->Inventory.clear();
    hero->itemPersistantData.clear();
    // These entries go by position: the grid's items first, then those of the backpack. The grid
    // has just been emptied, so there is one for each backpack item.
    for (auto& item : hero->backPack) hero->itemPersistantData.push_back({.slot = item.slot});
    if (heroClass.Class == PlayerClass::NECROMANCER) { // whose book is half of its purse
        hero->Inventory.push_back(ItemSerializableData::Create({0, 0}, ArenaEconomySO::Get().necronomicon->ItemID));
        // Put in front to match the grid item just added; with two backpack items the order
        // becomes book, first, second.
        hero->itemPersistantData.insert(hero->itemPersistantData.begin(), {.slot = {0, 0}});
        hero->Gold = startingGold / 2;
    }
    arena.isRanked = ranked;
    arena.playerStateData = std::move(hero);

    // Listeners get a pointer to this local copy, so they mustn't keep it beyond the dispatch.
    ArenaPlayerStateData snapshot;
    snapshot.OverrideState(*arena.playerStateData);
    Game().persistentEventSystem.Dispatch(OnColosseumRunStartedEvent{.PlayerStateData = &snapshot});
    Game().saveManager->SaveGameState();
}

// Needs a run with a hero. The item stream is seeded with the first number drawn after the run's
// seed is set, so an earlier draw would change what the shop and the made-up rivals get.
void ArenaManager::ResumeHero() {
    auto& arena = ArenaState();
    Run::Choose(arena.playerStateData);
    Game().SetupState(arena.playerStateData);
    auto& seeds = *SeedManager::Instance();
    seeds.StartNewRun(arena.seed);
    SeedSubSystem.emplace(seeds.RunRandom->Next());
}

void ArenaManager::ContinueRun() {
    if (!HasStateData()) return;
    // The look may have been changed since the run began, so it is taken from the account again.
    Dress(*ArenaState().playerStateData);
    ResumeHero();
    auto& enemy = ArenaState().currentEnemy;
    // FinishRound removes the enemy, so one that is still there means a fight that was left. If
    // his class isn't known here, the player goes to the shop instead.
    bool fights = enemy && !IsOver() && FindClass(enemy->Class);
    if (!fights) return Game().sceneTrantitionManager->ChangeScene(Scene::ArenaShop);
    auto rival = PlayerState::CopyOf(*enemy);
    // A saved build lacks the plan. It is derived from the seed and the level, so he gets the one
    // he had before.
    if (enemy->playerName.empty()) ArenaRandomEnemyRepositorySO::MakePlan(*rival); // he is nobody's
    LoadBattle(rival);
}

// Each of the two requests may take seven seconds. The answer is empty after a timeout, and the
// test below asks just for its presence: an account that is already in a league still looks for
// opponents when joining has returned false. Without a joined league that false stands.
Task<bool> ArenaManager::StartMatchMaking() {
    constexpr float longestWait = 7;
    auto answer = co_await WithTimeout(ArenaLeaderboardManager::JoinCurrentLeague(), longestWait);
    // Points that no league knows would be gone with the next one.
    bool joined = !Account().currentLeaderboardVersion.empty();
    if (answer && joined) answer = co_await WithTimeout(ArenaLeaderboardManager::UpdateArenaOpponents(), longestWait);
    if (!answer) Log::Error("Matchmaking timed out. Cancelling request.");
    co_return answer.value_or(false);
}

// ---- Rounds

std::shared_ptr<PlayerState> ArenaManager::ChooseOpponent() {
    auto& arena = ArenaState();
    ArenaCloudEnemyRepository others;
    ArenaRandomEnemyRepositorySO chance;
    int round = arena.arenaLevel + 1;
    arena.currentEnemy = arena.isRanked ? others.GetEnemy(round) : nullptr;
    // Whoever supplied the snapshot must also build the state: a fetched build is copied as it is,
    // while a made-up one still has to go shopping.
    IArenaEnemyRepository& source = arena.currentEnemy ? static_cast<IArenaEnemyRepository&>(others) : chance;
    if (!arena.currentEnemy) arena.currentEnemy = chance.GetEnemy(round);
    auto enemy = source.GeneratePlayerState(*arena.currentEnemy);
    // Comes before the record is read, so that what the bot has bought gets into the saved
    // snapshot.
    enemy->WriteObjects();
    arena.currentEnemy->OverrideState(*enemy->record);
    Game().saveManager->SaveGameState();
    return enemy;
}

void ArenaManager::LoadBattle(std::shared_ptr<PlayerState> enemyState) {
    if (!HasStateData()) return;
    AudioSystem::Stop("Music/ArenaShop");
    // A build may carry shield and effects from the moment it was stored; the fight starts without
    // them.
    enemyState->baseStats.CurrentShield = 0;
    enemyState->baseStats.statusEffects.clear();
    // Each round shuffles anew; a fight that was left is dealt as before.
    enemyState->GameSeed = ArenaState().seed + " " + std::to_string(ArenaState().arenaLevel);
    int seed = SeedManager::ConvertSeedToEightDigitInt(enemyState->GameSeed);
    // Replaces the run's generator, so a repeated fight draws the same numbers. For seed "S" and
    // level 2 it is made from "S 2", while the rival's plan uses "S plan 2".
    SeedManager::Instance()->RunRandom = SeededRandom(seed);
    Game().EncounterData = std::make_shared<EncounterData>(
        Encounter{.heroes = {enemyState}, .seed = seed, .arenaMode = true, .purpose = std::make_shared<ArenaBattle>()});
    Game().StartBattle();
}

// Closes the round in the run's state and takes over the hero as he left the fight, provided that
// his worth can be explained by the gold handed out so far.
void ArenaManager::FinishRound(const PlayerState& fought, bool won) {
    auto& arena = ArenaState();
    if (!HasStateData()) return;
    // Raised before the check, whose budget is the number of finished rounds times the gold per
    // round.
    arena.arenaLevel++;
    arena.reRollTimes = 0;
    arena.savedShopData.clear();
    if (arena.isRanked) GameAnalyticsManager::TriggerArenaProgress(won, arena.playerStateData->Class, arena.arenaLevel);
    // Must precede the removal of the enemy, whose points are needed at the end of the run.
    arena.enemyResults.push_back({arena.currentEnemy ? arena.currentEnemy->eloRating : 0, won});
    arena.currentEnemy = nullptr;

    auto& saves = *Game().saveManager;
    if (ValidateArenaPlayerState(fought)) {
        auto& hero = Hero();
        hero.OverrideState(fought);
        hero.baseStats.CurrentHP = hero.baseStats.MaxHP();
        hero.baseStats.statusEffects.clear();
        hero.WriteObjects();
        // Stored under the round's index from zero, and before the next round's gold is added, so
        // the build shows what was really fought with.
        saves.AddPlayerDataRound(*hero.record, arena.arenaLevel - 1);
        hero.Gold += float(ArenaEconomySO::Get().GoldPerRound);
    } else {
        arena.arenaDefeats = TOTAL_LIFES;
        arena.arenaLevel = TOTAL_ROUNDS;
        // Fills the whole run with defeats against the account's points. If these haven't changed
        // since the start, each round costs 16 * 0.5 = 8 points.
        arena.enemyResults.assign(size_t(TOTAL_ROUNDS), {Account().currentElo, false});
        arena.hasCheated = true;
    }
    saves.SaveGameState();
}

// Gold for new offers and energies, and what selling brings, aren't counted: they only make a hero worth less.
bool ArenaManager::ValidateArenaPlayerState(const PlayerState& hero) {
    auto& arena = ArenaState();
    auto& economy = ArenaEconomySO::Get();
    float worth = hero.Gold;
    if (hero.playerClass == NameOf(PlayerClass::NECROMANCER))
        worth -= float(economy.GetItemCost(economy.necronomicon->rarity)); // it was free
    for (auto* grid : {hero.currentInventory.get(), hero.currentBackpack.get()})
        for (auto& item : grid->itemData) worth += float(economy.GetItemCost(item.itemInfo->rarity));
    // Upgrades are priced by step, so level 3 adds the costs of steps 0, 1 and 2.
    for (int i = 0; i < arena.arenaHPUpgradeLevel; i++) worth += float(economy.GetHPUpgradeCost(i));
    auto& thresholds = hero.currentClassData()->LevelThresholds;
    // Level 1 has cost nothing; level 3 means steps 0 and 1. Steps beyond the last threshold use
    // that one again.
    for (int step = 0; step < hero.baseStats.Level - 1; step++) {
        auto& offer = economy.GetExpCost(step);
        int needed = thresholds[std::min(size_t(step), thresholds.size() - 1)];
        if (offer.Exp > 0) worth += float(needed / offer.Exp * offer.Cost);
    }
    return worth <= float(arena.arenaLevel * economy.GoldPerRound);
}

// ---- Out

float ArenaManager::CalculateEloRating() {
    auto& arena = ArenaState();
    auto own = float(arena.playerStateData->eloRating);
    float won = 0, expected = 0;
    for (size_t round = 0; round < size_t(TOTAL_ROUNDS); round++) {
        bool played = round < arena.enemyResults.size();
        float other = played ? float(arena.enemyResults[round].enemyElo) : own;
        won += played && arena.enemyResults[round].hasWon;
        expected += 1 / (1 + std::pow(10.f, (other - own) / 400));
    }
    return std::nearbyint(16 * (won - expected));
}

float ArenaManager::Share() { return float(ArenaEconomySO::Get().GoldPerRoundWon * CurrentWins()); }

Task<bool> ArenaManager::GiveUp() {
    auto& arena = ArenaState();
    std::vector<TextArgument> roundsLeft;
    if (arena.isRanked) roundsLeft = {TOTAL_ROUNDS - arena.arenaLevel};
    bool confirmed =
        co_await Ask(arena.isRanked ? "ConfirmNewArenaRunPopup" : "ConfirmNewArenaRunPopup Practice", roundsLeft);
    // The run is looked up again after the dialog, because the week may have ended meanwhile and
    // taken it away.
    if (!confirmed || !HasStateData()) co_return false;
    auto& results = arena.enemyResults;
    // The rounds left are entered as defeats, so that they show up in the win rate as well as in
    // the points.
    if (results.size() < size_t(TOTAL_ROUNDS)) results.resize(size_t(TOTAL_ROUNDS), {Account().currentElo, false});
    // Opened before the run is ended, since it tells of a state that EndArenaRun clears.
    ArenaEndPopup::OpenForRun();
    EndArenaRun(true);
    co_return true;
}

// Without a run this does nothing, so a second call can't pay twice. The league is told last, when
// points and state are saved.
void ArenaManager::EndArenaRun(bool manuallyDeleted) {
    if (!HasStateData()) return;
    BookRun(manuallyDeleted, true);
    ClearArenaState();
    Game().saveManager->SaveGameState();
    if (auto* league = ArenaLeaderboardManager::Instance()) league->UpdateElo();
}

// Pays the share and, for a ranked run, adds its rounds to the week. It reads the run's state and
// leaves it in place, so callers must clear it afterwards or the run could be booked again.
void ArenaManager::BookRun(bool manuallyDeleted, bool countsPoints) {
    auto& arena = ArenaState();
    auto& account = Account();
    int wins = CurrentWins(), losses = CurrentDefeats();
    ArenaPlayerStateData snapshot;
    snapshot.OverrideState(*arena.playerStateData);
    Game().persistentEventSystem.Dispatch(OnColosseumRunEndedEvent{
        .PlayerStateData = &snapshot, .Wins = wins, .Loses = losses, .ManuallyDeleted = manuallyDeleted});
    // Practice runs are paid too; what follows is for ranked ones.
    Purse::OfAccount().Earn({.gold = Share()});
    if (!arena.isRanked) return;
    auto& rate = account.currentArenaWinRateState[arena.playerStateData->Class];
    rate.totalRuns++;
    rate.roundWins += wins;
    rate.roundLosses += losses;
    if (countsPoints) account.AddElo(CalculateEloRating());
}

void ArenaManager::ClearArenaState() {
    ArenaState() = {};
    // A blank state has no seed, so the next run's is drawn here.
    ArenaState().seed = SeedManager::GenerateRandomRunKey();
    for (int life = 0; life < TOTAL_LIFES; life++)
        Preferences::Delete(ArenaDefeatsCounter::ANIMATION_KEY + std::to_string(life));
}

void ArenaManager::ReturnToCity() { Game().GoToCity(); }

// ---- The league's weeks

void ArenaManager::ResetArenaElo() {
    auto& account = Account();
    auto& stats = account.currentArenaWinRateState;
    bool endsRun = HasStateData() && ArenaState().isRanked;
    // Read while the run still has its wins. Zero is written as well, so that the reward dialog
    // doesn't show the share of an earlier week.
    Preferences::SetFloat(CUT_SHORT, endsRun ? Share() : 0);
    if (endsRun) BookRun(false, IsOver()); // rounds that were cut off cost no points
    UnlockTierSkins();
    if (account.currentElo > account.bestEloReached) {
        account.bestEloReached = account.currentElo;
        account.bestArenaWinRateState = stats;
    }
    // A week without rounds leaves an earlier one that hasn't been shown yet in place.
    if (!stats.IsEmpty()) {
        account.pendingElo = account.currentElo;
        account.PendingWinRateStates = stats;
    }
    if (auto* gifts = GiftsMessagesManager::Instance()) gifts->CheckForGiftMessages();
    account.SetElo(0); // to the least that there is
    Preferences::SetFloat(LAST_PROMOTION, float(account.currentElo));
    stats.Clear();
    // Empty means not joined: SubmitElo then sends nothing until JoinCurrentLeague has entered the
    // new week.
    account.currentLeaderboardVersion.clear();
    account.arenaRoundEnemies.arenaRoundMementos.clear();
    // A practice run goes on; it has nothing to do with the week.
    if (endsRun) ClearArenaState();
    LiveScene::Tell(OnArenaEloReset());
    Game().saveManager->SaveGameState();
}

// Returns whether the dialog was opened. The pending week is emptied after its numbers have been
// handed over, so it is shown once.
bool ArenaManager::TryShowPendingRewards() {
    auto& account = Account();
    if (account.pendingElo <= 0 || account.PendingWinRateStates.IsEmpty()) return false;
    PopupManager::Instance()
        ->OpenPopup<ArenaLeaderboardRewardPopup>("ArenaLeaderboardRewardPopup")
        ->Setup(LeagueStats(account.PendingWinRateStates), account.pendingElo, Preferences::GetFloat(CUT_SHORT));
    account.PendingWinRateStates.Clear();
    account.pendingElo = 0;
    Game().saveManager->SaveGameState();
    return true;
}

// Goes by the points of the moment and opens every tier up to them, not just the highest. Looking
// a skin up with [] creates its entry, and one that is there already stays.
void ArenaManager::UnlockTierSkins() {
    for (auto& tier : ArenaTierInfoAsset::All())
        if (double(tier->baseEloRating) <= Account().currentElo)
            for (auto& skin : tier->skinsIdsToUnlock) Account().unlockedSkinDictonary[skin];
}
