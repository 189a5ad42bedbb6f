// Set-up, turns and what the player touches. The end of a battle is in battle_end.cpp.
#include "battle/flow/battle_manager.h"

#include "app/audio_system.h"
#include "app/interactable_buttons_controller.h"
#include "app/popup_manager.h"
#include "battle/combatants/ally_scriptable.h"
#include "battle/combatants/battle_ally_character.h"
#include "battle/combatants/enemy.h"
#include "battle/combatants/enemy_ai_base.h"
#include "battle/combatants/player.h"
#include "battle/energy/energy.h"
#include "battle/flow/battle_events.h"
#include "battle/flow/battle_purpose.h"
#include "battle/flow/encounter_data.h"
#include "battle/flow/enemy_battle_manager.h"
#include "battle/flow/pending_blow.h"
#include "battle/flow/spawn_position.h"
#include "battle/flow/time_manager.h"
#include "battle/view/battle_camera.h"
#include "battle/view/character_ui_view.h"
#include "classes/skill_activation_progress.h"
#include "core/game_events.h"
#include "core/game_manager.h"
#include "core/player_state.h"
#include "core/seed_manager.h"
#include "engine/log.h"
#include "engine/motion/tween.h"
#include "engine/text/localized_label.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/label.h"
#include "items/item_data.h"
#include "perks/statuses/status_effect.h"
#include "services/crash_report_context.h"

REFLECTION_TYPE(BattleManager, Component, Player, enemyBattleManager, playerPosition, PlayerTurnPosition,
                EnemyTurnPosition, playerAllyPositions, enemySpawnPositions, allyTemplate, battleAllyContainer,
                backdropContainer, battleCamera, settingsButton, buttonsToBlockOnEnergyDrag, towerStrengthText,
                slomotionEffect, paladinAllyDefinition, fatigueStatus, strengthStatus)

BattleManager::BattleManager() : LiveScene(Kind::Battle) {}
BattleManager::~BattleManager() = default;

// Null before there is a player and again once the result is booked.
PlayerState* BattleManager::LiveState() const { return Player && !isBooked ? Player->playerState.get() : nullptr; }
SeededRandom* BattleManager::RunChance() const { return chance ? &*chance : nullptr; }
// Created at the first request from the encounter's seed, so the same encounter yields the same
// sequence however late it is first needed.
SeedSubSystem& BattleManager::BattleRandom() {
    if (!battleRandom) battleRandom.emplace(encounter->Seed);
    return *battleRandom;
}
Enemy* BattleManager::Enemy() const { return enemyBattleManager->Enemy(); }

// Works outside battles too, where only open dialogs count.
bool BattleManager::IsHeldUp() {
    auto* dialogs = PopupManager::Instance();
    return (Instance() && Instance()->heldUpBy) || (dialogs && dialogs->ArePopupsOpen());
}

// True while a blow is still to land or deaths are being checked, so the state of the fight may
// yet change.
bool BattleManager::IsUndecided() {
    auto* battle = Instance();
    return PendingBlow::Any() ||
           (battle && battle->enemyBattleManager && battle->enemyBattleManager->IsCheckingDeaths());
}

// ---- Set-up

void BattleManager::Awake() {
    // Whoever creates the battle can set encounter, entrant and purpose before it wakes, as
    // AutomaticBattle::Play does. Only without an encounter are all three taken from the game.
    if (!encounter) {
        encounter = Game().EncounterData;
        entrant = Game().playerState;
        purpose = Game().PurposeOfBattle();
    }
    if (!encounter || !entrant) { // its template was opened by itself
        Log::Error("a battle without an encounter");
        GetObject().Destroy();
        return;
    }
    // Claimed only after the check above, so a battle without an encounter doesn't become the
    // instance.
    ClaimInstance(this);
    // A fight that was left is dealt as before. Arena and riddles have begun their stream by themselves.
    auto& runRandom = SeedManager::Instance()->RunRandom;
    if (!runRandom || (!chance && entrant->Rules().hasMap)) runRandom = SeededRandom(encounter->Seed);
    battleEvents = std::make_unique<BattleEvents>();
    GameEventSystem.AddEventListener(this, &BattleManager::AddSkillProgress);
    ShowBackdrop(encounter->Enviroment);

    Player->SetAutoAttack(encounter->arenaMode);
    Player->SetupState(*entrant);
    Allies.push_back(Player.Get());
    OnBeforeSetup.Raise();
    TellCrashReports();
    // The enemies have to exist before the hero's Setup below, which receives them as a list.
    enemyBattleManager->CreateEnemies(encounter->EnemyBrainInstance);

    auto& enemies = enemyBattleManager->Enemies;
    Player->Setup(playerPosition.Get(), {enemies.begin(), enemies.end()}, PlayerTurnPosition.Get(), Player->className);
    Player->OnDie.Add(this, &BattleManager::OnDefeat);
    Player->OnAllySpawn.Add(this, &BattleManager::OnExtraAllySpawnedHandler);
    // The hero enters the order first, a forced ally is put behind him by its spawn handler, and
    // the enemies follow in the loop below. That gives hero, ally, enemies unless the enemies
    // strike first.
    OriginalCharactersTurnOrder.push_back(Player.Get());
    Player->OnEndTurn.Add(this, &BattleManager::ProcessNextTurn);
    SpawnForcedAlly();

    if (battleCamera) battleCamera->Setup(*Player);
    if (settingsButton) settingsButton->OnClick.Add(this, &BattleManager::OpenSettings);
    Player->BattleStart();
    enemyBattleManager->BattleStart();
    enemyBattleManager->UpdateEnemyTargets(Player.Get());
    for (auto* enemy : enemies) {
        OriginalCharactersTurnOrder.push_back(enemy);
        enemy->OnEndTurn.Add(this, &BattleManager::ProcessNextTurn);
    }
    // Bound only after the loop, which has already entered the enemies present so far. Bound
    // earlier, the handler could enter one of them a second time.
    enemyBattleManager->OnEnemySpawn.Add(this, &BattleManager::OnExtraEnemySpawnedHandler);
    battleEvents->OnEnergyGrabbed.Add(this, &BattleManager::OnEnergyGrabbed);
    battleEvents->OnEnergyReleased.Add(this, &BattleManager::OnEnergyReleased);

    purpose->Prepare(*this);
    OnAfterSetup.Raise();
    OnBattleStart.Raise();
    // Until now the spawn handlers change only the lasting order and Begin does nothing. From here
    // on newcomers can also enter the queue of the current round.
    battleStarted = true;
    Player->AfterBattleStart();
    enemyBattleManager->AfterBattleStart();
}

void BattleManager::ShowBackdrop(std::string path) {
    if (!backdropContainer) return;
    if (!Object::HasTemplate(path)) {
        Log::Error("no backdrop " + path + ": that of the arena stands in");
        path = "BattleEnviroment/Colliseum_environment";
    }
    for (auto* part : backdropContainer->Children()) Object::TryInstantiate(path, part);
}

void BattleManager::TellCrashReports() {
    auto* context = CrashReportContext::Instance();
    if (!context) return;
    // What the previous battle recorded is dropped before this one's names go in.
    context->CharacterUsedItemRecords.clear();
    context->CachedLastPlayerEnemyNames.clear();
    for (auto& enemy : encounter->EnemyBrainInstance) context->CachedLastPlayerEnemyNames.push_back(enemy->enemyName);
    CrashReportContext::UpdatePlayerStateKeyMetadata(Game().CurrentPlayerState().get());
}

void BattleManager::SpawnForcedAlly() {
    auto& ally = encounter->ForcedAllyDefinition;
    if (!ally) return;
    // The hero's level picks the ally's stats and items, so the ally grows along with him.
    auto& level = ally->LevelDefinition(Player->currentStats->Level);
    Player->SpawnAlly(ally->id, ally->deravName, ally->allyClass, std::make_shared<CharacterStats>(level.Stats()),
                      level.Inventory(), false);
}

void BattleManager::Begin() {
    // The second test runs only if the set-up is complete. A call that comes too early therefore
    // doesn't use up the one start.
    if (!battleStarted || std::exchange(begun, true)) return; // the set-up can fail
    GameEventSystem.Dispatch(StartBattleEvent());
    auto& game = Game();

    // As if the side that begins had just lost its shields: those of the set-up outlive its first turn.
    PlayerShieldRemoved = true;
    bool arena = encounter->arenaMode;
    if (entrant->Rules().hasMap && entrant->record->HasFirstStrikeModifier()) LetEnemiesStrikeFirst();
    ProcessNextTurn();

    if (!arena && game.ShouldPlayNormalBattleSound()) return; // the scene's own music
    AudioSystem::Stop("Music/Battle");
    AudioSystem::TriggerEvent(arena ? "OnColliseumBattleStarts" : "OnBossFightStarts");
}

void BattleManager::LetEnemiesStrikeFirst() {
    PlayerShieldRemoved = false;
    EnemyShieldRemoved = true;
    // Keeps the order within each side: hero, ally, A, B becomes A, B, hero, ally. It has to
    // happen before ProcessNextTurn copies this order into the queue.
    std::stable_partition(OriginalCharactersTurnOrder.begin(), OriginalCharactersTurnOrder.end(),
                          [](auto* each) { return dynamic_cast<::Enemy*>(each) != nullptr; });
}

void BattleManager::OnDestroy() {
    TimeManager::SetupTime(1);
    GameEventSystem.Clear();
    if (auto* dialogs = PopupManager::Instance()) dialogs->CloseAllPopups(true);
}

// ---- Turns

void BattleManager::ProcessNextTurn() {
    // Remembers that the turns stopped for lack of living enemies, so that GoOn can resume them.
    // With a dead hero nothing is remembered: ResurrectPlayer starts the turns again by itself.
    halted = enemyBattleManager->AllEnemiesDied();
    if (halted || Player->IsDead) return;
    auto isDead = [](auto* each) { return !each->IsAlive(); };
    // The dead leave the queue at once and the lasting order only when a new round is filled from
    // it. If A dies in the hero's turn with A and B waiting, B is next, and the new round is hero,
    // B.
    std::erase_if(CharactersTurnOrder, isDead);
    if (CharactersTurnOrder.empty()) {
        std::erase_if(OriginalCharactersTurnOrder, isDead);
        CharactersTurnOrder.assign(OriginalCharactersTurnOrder.begin(), OriginalCharactersTurnOrder.end());
    }
    auto* next = CharactersTurnOrder.front();
    // Taken out before StartTurn, because a turn can end within that call and lead back into this
    // method through OnEndTurn. The inner call must find the next one in front.
    CharactersTurnOrder.pop_front();
    auto* enemy = dynamic_cast<::Enemy*>(next);

    DropTeamShields(enemy != nullptr);
    if (settingsButton) settingsButton->SetInteractable(next->IsPlayer);
    // Rounds are counted by the hero's turns. This comes before StartTurn, so the effects of a
    // long battle are applied before he acts.
    if (next->IsPlayer) CountRound();
    if (enemy) enemyBattleManager->SetEnemyTurn(enemy);
    next->StartTurn();
    // If the turn is already over, its successor may have begun, and the targets must not be set
    // back to this combatant.
    if (enemy || !next->IsAlive() || !next->isCurrentTurn) return;
    enemyBattleManager->UpdateEnemyTargets(next);
    if (enemyBattleManager->playerOpensEnemyInventory) enemyBattleManager->ToggleInventory(); // now his own cards count
}

void BattleManager::GoOn() {
    if (halted) ProcessNextTurn();
}

// Once, when the first of a side acts after the other one.
void BattleManager::DropTeamShields(bool ofEnemies) {
    // The flags tell which side has lost its shields last. After a normal start the hero's first
    // turn returns here; the first enemy's turn strips the enemies and swaps the flags, the second
    // enemy's returns, and the hero's next turn strips his side.
    if (ofEnemies ? EnemyShieldRemoved : PlayerShieldRemoved) return;
    EnemyShieldRemoved = ofEnemies;
    PlayerShieldRemoved = !ofEnemies;
    if (ofEnemies) {
        for (auto* enemy : enemyBattleManager->Enemies) enemy->RemoveShield();
        return;
    }
    Player->RemoveShield();
    // Runs over a copy, so the list of allies may change while shields are removed.
    for (auto* ally : std::vector(Player->Allies)) ally->RemoveShield();
}

void BattleManager::Announce(const LocalizedText& news) {
    if (!towerStrengthText) return;
    LocalizedLabel::Show(*towerStrengthText, news);
    // An earlier message may still be moving. Its tweens would pull at the same label as the new
    // ones.
    Tween::KillAll(towerStrengthText);
    Tween::MoveLocalY(towerStrengthText, 500, 3).From(0);
    Tween::Fade(towerStrengthText, 0, 3).From(1).Ease(Ease::InQuint);
}

void BattleManager::CountRound() {
    roundCount++;
    auto longBattle = Player->playerState->Rules().longBattle;
    auto apply = [](Character* character, const StatusEffect& status, size_t times) {
        character->ApplyStatusEffect(Character::StatusEffects(times, status.Clone()), character);
    };
    // Acts in rounds 4, 6, 8 and so on, with three of the effect for everybody alive on the
    // enemies' side and for each of the allies, the hero included.
    if (longBattle == LongBattle::EverybodyTires && roundCount >= 4 && roundCount % 2 == 0 && fatigueStatus) {
        for (auto* ally : std::vector(Allies)) apply(ally, *fatigueStatus, 3);
        for (auto* enemy : enemyBattleManager->EnemiesAlive()) apply(enemy, *fatigueStatus, 3);
        AudioSystem::TriggerEvent(fatigueStatus->audioEvent);
    }
    // Acts in rounds 5, 10, 15 and so on, with five of the effect for each living enemy.
    if (longBattle == LongBattle::EnemiesGrow && roundCount % 5 == 0 && strengthStatus) {
        Announce({"Hud", "battle_tower_strength"});
        for (auto* enemy : enemyBattleManager->EnemiesAlive()) apply(enemy, *strengthStatus, 5);
        AudioSystem::TriggerEvent(strengthStatus->audioEvent);
    }
    enemyBattleManager->StartPlayersTurn();
}

void BattleManager::OnExtraEnemySpawnedHandler(::Enemy* enemy, bool goesNext) {
    // Removed before it is added, so an enemy that is already bound doesn't end up bound twice and
    // advance the turns by two.
    enemy->OnEndTurn.Remove(this, &BattleManager::ProcessNextTurn);
    enemy->OnEndTurn.Add(this, &BattleManager::ProcessNextTurn);

    auto& order = OriginalCharactersTurnOrder;
    auto isEnemy = [](auto* each) { return dynamic_cast<::Enemy*>(each) != nullptr; };
    auto acting = std::find_if(order.begin(), order.end(),
                               [&](auto* each) { return isEnemy(each) && each->IsAlive() && each->isCurrentTurn; });
    bool enemyActs = acting != order.end();
    auto last = std::find_if(order.rbegin(), order.rend(), isEnemy);
    // With hero, A, B and A acting, one that goes next gives hero, A, new, B. Without an acting
    // enemy it goes to the very end.
    if (goesNext) order.insert(enemyActs ? acting + 1 : order.end(), enemy);
    else order.insert(last == order.rend() ? order.end() : last.base(), enemy);
    if (!battleStarted) return;

    if (!goesNext) CharactersTurnOrder.push_back(enemy);
    else if (enemyActs) CharactersTurnOrder.push_front(enemy);
    else {
        // Nobody of the enemies is acting, so their whole side is queued next, the newcomer
        // included. Dead ones copied along are dropped by ProcessNextTurn.
        CharactersTurnOrder.clear();
        std::copy_if(order.begin(), order.end(), std::back_inserter(CharactersTurnOrder), isEnemy);
    }
}

void BattleManager::OnExtraAllySpawnedHandler(Character* ally, bool goesNext) {
    ally->OnEndTurn.Remove(this, &BattleManager::ProcessNextTurn);
    ally->OnEndTurn.Add(this, &BattleManager::ProcessNextTurn);
    auto& order = OriginalCharactersTurnOrder;
    auto place = std::find_if(order.begin(), order.end(),
                              [](auto* each) { return dynamic_cast<BattleAllyCharacter*>(each) != nullptr; });
    if (place == order.end()) place = std::find(order.begin(), order.end(), Player.Get());
    // The place is behind the first ally in the order, or behind the hero if there is none: hero,
    // P, Q becomes hero, P, new, Q.
    order.insert(place == order.end() ? place : place + 1, ally);
    // One that doesn't go next isn't queued here and gets its first turn when the next round is
    // filled.
    if (battleStarted && goesNext) CharactersTurnOrder.push_front(ally);
}

void BattleManager::UnbindTurns() {
    for (auto* each : OriginalCharactersTurnOrder) each->OnEndTurn.Remove(this, &BattleManager::ProcessNextTurn);
}

void BattleManager::AddSkillProgress(const AddSkillProgressEvent& event) {
    auto& meter = *event.character->playerState->skillProgress;
    // The reset comes first, so an event with both a reset and an amount of 2 adds the 2 to the
    // emptied meter.
    if (event.reset) meter.Reset();
    meter.SetExhausted(event.exhausted);
    meter.AddProgress(event.amount);
}

// ---- The player's touch

void BattleManager::OnCharacterTapped(Character& character) {
    // Taps change the view only in the hero's own turn, while he isn't in the middle of an attack
    // and doesn't play by himself.
    if (Player->isCurrentTurn && !Player->IsAttacking() && !Player->autoAttack) FocusCharacter(character);
}

void BattleManager::ShowItemsOf(const Character* shown) {
    for (auto* ally : Allies) {
        if (!ally->UIView) continue;
        if (ally == shown) ally->UIView->ShowUI(true);
        else ally->UIView->HideUI(true);
    }
    // The test for null keeps free positions, whose character is null too, from being selected
    // when nobody is shown.
    for (auto& position : playerAllyPositions) position->Select(shown && position->Character == shown);
}

void BattleManager::FocusCharacter(Character& character) {
    if (!character.IsAlive()) return;
    bool looksAtEnemy = enemyBattleManager->playerOpensEnemyInventory;
    if (auto* enemy = dynamic_cast<::Enemy*>(&character)) {
        // With the enemy's items closed, the player's side stays in view, so it goes back to the
        // hero's own items.
        if (!looksAtEnemy) ShowItemsOf(Player.Get());
        enemyBattleManager->FocusEnemy(enemy);
    } else if (!character.UIView || !character.UIView->InventoryActive()) {
        // The enemy's items are closed before those of the tapped ally open. A tap on somebody
        // whose items are already open does nothing.
        if (looksAtEnemy) enemyBattleManager->ToggleInventory();
        ShowItemsOf(&character);
    }
}

void BattleManager::OnEnergyGrabbed(Energy* energy) {
    energyGrabbed = energy;
    if (buttonsToBlockOnEnergyDrag) buttonsToBlockOnEnergyDrag->SetInteractable(false);
}

void BattleManager::OnEnergyReleased(Energy* energy) {
    // If A is grabbed and then B, the release of A must not unlock the buttons while B is still
    // held.
    if (energyGrabbed && energyGrabbed != energy) return; // another one was used meanwhile
    energyGrabbed = nullptr;
    if (buttonsToBlockOnEnergyDrag) buttonsToBlockOnEnergyDrag->SetInteractable(true);
}

void BattleManager::OpenSettings() {
    PopupManager::Instance()->OpenPopup("SettingsPopup")->OnClose.Add(this, &BattleManager::OnSettingsClose);
    // Blocked while the dialog is open, so it can't be opened twice. OnSettingsClose frees it
    // again.
    settingsButton->SetInteractable(false);
}

void BattleManager::OnSettingsClose(BasePopUp*) { settingsButton->SetInteractable(true); }
