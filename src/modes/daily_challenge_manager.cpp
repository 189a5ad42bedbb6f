/*
 * Keeps the dojo: which riddles exist, which are won, when the free one is ready, and how a riddle
 * becomes a battle. LoadChallenge goes through SetUp, which restarts chance, builds a hero from
 * the riddle's data and fills the encounter, and then starts the battle. OnBegun and OnBattleEnd
 * work on the riddle that SetUp stored, so they must come after it. Wins and the time of the last
 * start live in the account and are saved from here; once the battle is left, DropHero takes the
 * hero away.
 */
#include "modes/daily_challenge_manager.h"

#include "app/popup_manager.h"
#include "app/scene_transition_manager.h"
#include "battle/combatants/enemy_ai_base.h"
#include "battle/flow/encounter_data.h"
#include "classes/class_scriptable.h"
#include "classes/skill_definition.h"
#include "core/account.h"
#include "core/asset_data_manager.h"
#include "core/game_events.h"
#include "core/player_state.h"
#include "core/quest_events.h"
#include "core/save_manager.h"
#include "core/seed_manager.h"
#include "cosmetics/player_skin_item_manager.h"
#include "engine/app.h"
#include "engine/json.h"
#include "gifts/gift_manager.h"
#include "items/item_data.h"
#include "items/item_scriptable.h"
#include "modes/challenge_battle.h"
#include "modes/challenges_popup.h"
#include "modes/daily_challenge_data.h"
#include "perks/powerups/perk.h"
#include "run/run.h"
#include "services/time_utils.h"
#include "zones/zone_definition.h"

REFLECTION_TYPE(DailyChallengeManager, Component, ruinsEasyRef, dojoZoneDefinition)

namespace {

constexpr const char* seed = "69"; // of every try, so that nothing is left to luck
constexpr TimeSpan day = 24h;

// The guests of a necronomicon that was filled elsewhere, each with a card of its own.
void AddCapturedSouls(PlayerStateData& hero, const DailyChallengeData& challenge) {
    for (auto& enemy : challenge.EnemiesCaptureByNecronomicon) {
        auto item = AssetDataManager::Instance()->GetNecronomiconItemByEnemy(*enemy);
        NecronomiconCapturedSoulData soul{item->ItemID, 5, enemy->enemyID, "Ruins_Medium", 1};
        hero.AddItem(*item, {.slot = {2, 0}, .metadata = ToSaveText(soul)});
    }
}

HeroRecord MakeHero(const DailyChallengeData& challenge) {
    auto& heroClass = *challenge.PlayerClass;
    auto hero = SaveManager::CreateStateData(heroClass);
    auto& stats = hero->currentStats;
    // Draws as many as the deck holds: with 5 energies listed the draw is 5, so the whole deck
    // comes at once.
    stats.BaseEnergyDraw = int(challenge.energiesToDraw.size());
    stats.EnergyDeckStored = challenge.energiesToDraw;
    stats.BaseMaxHp = float(challenge.maxHP);
    stats.CurrentHP = float(challenge.currentHP);
    stats.SkillLevel = challenge.skillLevel;
    // Follows the assignments above, so the bonuses of the riddle's skill level build on its
    // numbers and are not overwritten.
    heroClass.GetCurrentSkill(stats.SkillLevel)->ApplySkillBonuses(stats);

    hero->CurrentPerks.clear();
    for (auto& perk : challenge.currentPerks) hero->CurrentPerks.push_back(perk->ID);
    hero->Inventory = challenge.inventory->itemData;
    hero->ItemPriorityOrder = challenge.inventory->OrderSlots;
    // One new entry for each item, holding just its slot, so nothing from the class's own start
    // stays behind.
    hero->itemPersistantData.clear();
    for (auto* items : {&hero->Inventory, &hero->backPack})
        for (auto& item : *items) hero->itemPersistantData.push_back({.slot = item.slot});
    // Comes after the item lists are replaced, which would wipe out cards added earlier.
    AddCapturedSouls(*hero, challenge);

    float charge = float(heroClass.GetCurrentSkill(heroClass.baseStats.SkillLevel)->targetDamageToActivate);
    // Progress is capped at the full charge: 30 against a charge of 20 becomes 20 of 20.
    hero->skillActivationProgress = {std::min(float(challenge.skillProgress), charge), charge};
    hero->SetKind(RunKind::Challenge);
    hero->playerDeravSkinSelection = PlayerSkinItemManager::Instance()->GetRandomSkinSelectionByClass(heroClass);
    return hero;
}

} // namespace

void DailyChallengeManager::Awake() {
    // A second instance destroys itself before it has registered anything.
    if (!ClaimInstance(this)) return GetObject().Destroy();
    App::NowAndOnReload(this, [this] {
        allDailyChallenges = Definitions::Folder<DailyChallengeData>("DailyChallenges");
        // The popup keeps this order, so the IDs decide how riddles are numbered within a class.
        std::ranges::sort(allDailyChallenges, {}, &DailyChallengeData::challengeID);
    });
    Scenes::OnUnloaded.Add(this, [this](Scenes::Info) { DropHero(); });
}

// ---- What is won

bool DailyChallengeManager::DailyChallengeActive() const {
    auto& won = Account().zonesCompleted;
    return std::ranges::find(won, ruinsEasyRef->name) != won.end();
}

Shared<DailyChallengeData> DailyChallengeManager::CurrentDailyChallenge() const {
    return DailyChallengeActive() ? currentDailyChallenge : nullptr;
}

bool DailyChallengeManager::HasCompletedChallenge(int id) {
    auto& won = Account().ChallengesCompleted;
    return std::ranges::find(won, id) != won.end();
}

bool DailyChallengeManager::IsOpen(const DailyChallengeData& challenge) {
    // Looks one step back only: the required riddle's own requirement is not asked for.
    return !challenge.challengeRequired || HasCompletedChallenge(challenge.challengeRequired->challengeID);
}

bool DailyChallengeManager::HasUnsolved() const {
    // Riddles still locked count as unsolved too; with none loaded the answer is false.
    return !std::ranges::all_of(allDailyChallenges, HasCompletedChallenge, &DailyChallengeData::challengeID);
}

// ---- The day's clock. It locks nothing: it tells when the master is ready again.

TimeSpan DailyChallengeManager::RemainingTime() const {
    // Last start at 10:00 and now 15:30 leaves 18:30; after a full day the result is zero or less.
    return LastChallengeDateTimeAppear + day - Game().timeUtils->UtcNow();
}

void DailyChallengeManager::Setup() {
    LastChallengeDateTimeAppear = ParseDate(Account().lastDailyChallengeAppearTime);
    StopTask(timerRoutine); // of another account
    if (CurrentDailyChallenge()) timerRoutine = StartTask(CheckTimer());
}

Task<> DailyChallengeManager::CheckTimer() {
    while (!FreeChallengeReady()) co_await UnscaledSeconds(1);
    OnChallengeFreeReady.Raise();
}

// ---- A riddle's battle

void DailyChallengeManager::Open() const {
    auto* list = PopupManager::Instance()->OpenPopup<ChallengesPopup>("ChallengesPopup");
    if (auto challenge = CurrentDailyChallenge()) list->OpenClassTab(challenge->PlayerClass->Class);
}

void DailyChallengeManager::LoadChallenge(const Shared<DailyChallengeData>& challenge) {
    SetUp(challenge);
    Game().StartBattle();
}

void DailyChallengeManager::SetUp(const Shared<DailyChallengeData>& challenge) {
    auto& game = Game();
    // The encounter's seed below is drawn from the run's stream, so the stream has to be restarted
    // first.
    SeedManager::Instance()->StartNewRun(seed);
    currentDailyChallenge = challenge;
    // Before the enemies are made: nothing of the run that waits may reach them.
    auto hero = MakeHero(*challenge);
    hero->zoneLevel = dojoZoneDefinition->name;
    Run::Choose(hero);
    game.SetupState(hero);
    game.EncounterData = std::make_shared<EncounterData>(Encounter{
        .enemies = challenge->enemies,
        .environment = "DojoEnviroment",
        .seed = SeedManager::RunStream().Next(),
        .zone = dojoZoneDefinition.get(),
        .purpose = std::make_shared<ChallengeBattle>(challenge),
    });
}

void DailyChallengeManager::DropHero() {
    auto& game = Game();
    // A hero of another kind of run stays, and so does a riddle's hero while the current scene is
    // the battle.
    bool isLeft = game.playerState && game.playerState->Rules().kind == RunKind::Challenge &&
                  game.sceneTrantitionManager->CurrentScene() != Scene::Battle;
    if (isLeft) game.playerState = nullptr;
}

void DailyChallengeManager::OnBegun() {
    // Replaying a won riddle does not start the clock, and a start while it runs does not push it
    // back.
    if (HasCompletedChallenge(currentDailyChallenge->challengeID) || !FreeChallengeReady()) return;
    LastChallengeDateTimeAppear = Game().timeUtils->UtcNow();
    Account().lastDailyChallengeAppearTime = DateText(LastChallengeDateTimeAppear);
    Game().saveManager->SaveGameState();
    StopTask(timerRoutine);
    timerRoutine = StartTask(CheckTimer());
}

bool DailyChallengeManager::OnBattleEnd(bool won) {
    auto& challenge = *currentDailyChallenge;
    // Settled before the ID is added below, or a first win would not count as one in the return
    // value.
    bool isFirst = won && !HasCompletedChallenge(challenge.challengeID);
    if (isFirst) {
        Account().ChallengesCompleted.push_back(challenge.challengeID);
        QuestEvents::Instance()->OnDailyChallengeWon.Raise();
        for (auto& gift : challenge.challengeRewards) GiftManager::Gift(gift);
    }
    // Comes after the win and its gifts are entered; a replayed win saves too, a loss does not.
    if (won) Game().saveManager->SaveGameState();
    Game().persistentEventSystem.Dispatch(OnDailyChallengeCompletedEvent{{}, &challenge, won});
    return isFirst;
}
