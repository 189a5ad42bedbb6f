/*
 * Keeps the enemies, the dead included, in one list, with an index that means the enemy in focus
 * on the hero's turn and the acting one on the enemies' turn. SetEnemyTurn and StartPlayersTurn
 * switch between these two meanings, and UpdateView then brings the hero's target, the health bars
 * and the inventory panels into line. A death does not decide the battle at once: OnOneEnemyDie
 * starts a check that looks a frame later and either begins the victory or lets the battle go on.
 */
#include "battle/flow/enemy_battle_manager.h"

#include "app/audio_system.h"
#include "battle/combatants/enemy.h"
#include "battle/combatants/enemy_ai_base.h"
#include "battle/combatants/player.h"
#include "battle/energy/hand.h"
#include "battle/flow/battle_manager.h"
#include "battle/flow/encounter_data.h"
#include "battle/flow/spawn_position.h"
#include "battle/view/battle_character_view.h"
#include "battle/view/character_ui_view.h"
#include "battle/view/status_ui.h"
#include "classes/skill_definition.h"
#include "core/player_state.h"
#include "core/quest_events.h"
#include "engine/draw/particle_system.h"
#include "engine/log.h"
#include "engine/ui/button.h"
#include "items/item_passive.h"

REFLECTION_TYPE(EnemyBattleManager, Component, enemyTemplate, enemiesBattleContainer, enemiesHPContainer,
                spawnEnemyParticle, InventoryButton, enemyTargetIndex)

static BattleManager& Battle() { return *BattleManager::Instance(); }

// ---- Who fights

Enemy* EnemyBattleManager::Enemy() const {
    // Both -1 and an index past the end give none, so callers have to test the result.
    return CurrentEnemyIndex >= 0 && CurrentEnemyIndex < int(Enemies.size()) ? Enemies[size_t(CurrentEnemyIndex)]
                                                                             : nullptr;
}

std::vector<Enemy*> EnemyBattleManager::EnemiesAlive() const {
    std::vector<::Enemy*> alive;
    std::copy_if(Enemies.begin(), Enemies.end(), std::back_inserter(alive),
                 [](auto* enemy) { return enemy->IsAlive(); });
    return alive;
}

int EnemyBattleManager::EnemyAliveCount() const {
    return int(std::count_if(Enemies.begin(), Enemies.end(), [](auto* enemy) { return enemy->IsAlive(); }));
}

bool EnemyBattleManager::AllEnemiesDied() const { return EnemyAliveCount() == 0; }

bool EnemyBattleManager::AllEnemiesAliveAreSummons() const {
    // The dead pass this test, so it also holds when nobody lives. A summon is known by its
    // ItemFrom.
    return std::all_of(Enemies.begin(), Enemies.end(),
                       [](auto* enemy) { return !enemy->IsAlive() || enemy->ItemFrom; });
}

bool EnemyBattleManager::IsBeaten() const {
    return AllEnemiesDied() || (Battle().encounter->arenaMode && AllEnemiesAliveAreSummons());
}

int EnemyBattleManager::IndexOfFirstAlive() const {
    auto first = std::find_if(Enemies.begin(), Enemies.end(), [](auto* enemy) { return enemy->IsAlive(); });
    return first == Enemies.end() ? -1 : int(first - Enemies.begin());
}

// ---- Coming

void EnemyBattleManager::CreateEnemies(const std::vector<std::shared_ptr<EnemyAIBase>>& enemyBrains) {
    auto& places = Battle().enemySpawnPositions;
    if (enemyBrains.size() > places.size()) Log::Error("more enemies than places: the last ones stay away");
    auto isBoss = [](auto& brain) { return brain->enemyType == EnemyType::Boss; };
    // One boss is enough to move the places, and it must happen before AddEnemy hands them out.
    // Unused places move too, so that a later summon finds its place already shifted.
    if (std::any_of(enemyBrains.begin(), enemyBrains.end(), isBoss))
        for (auto& place : places) place->MakeRoomForABoss();
    // With 5 brains and 3 places the loop stops at 3, and the last two brains get no enemy.
    for (size_t i = 0; i < std::min(enemyBrains.size(), places.size()); i++)
        AddEnemy(enemyBrains[i], Battle().Allies, *places[i]);
    UpdateView();
}

Enemy* EnemyBattleManager::AddEnemy(std::shared_ptr<EnemyAIBase> enemyAIBase, const std::vector<Character*>& targets,
                                    SpawnPosition& position) {
    auto* object = enemyTemplate.Instantiate(enemiesBattleContainer.Get());
    object->name = enemyAIBase->enemyName;
    auto* enemy = object->Get<::Enemy>();
    enemy->SetAutoAttack(true);
    // The brain is given away here, so its name has to be read before this line.
    enemy->SetupState(std::move(enemyAIBase));
    enemy->Setup(position.view.Get(), targets,
                 (position.turnPlace ? position.turnPlace : Battle().EnemyTurnPosition).Get(),
                 enemy->playerState ? enemy->playerState->playerClass : "");
    enemy->OnDie.Add(this, &EnemyBattleManager::OnOneEnemyDie);
    if (auto* display = enemy->EnemyUI()) {
        display->OnEnemySelected.Add(this, &EnemyBattleManager::FocusEnemy);
        if (enemiesHPContainer) display->statusUI->GetObject().SetParent(enemiesHPContainer.Get(), false);
    }
    position.Character = enemy;
    // The newcomer joins the list only after this loop. Were it added earlier, it would become its
    // own ally.
    for (auto* other : EnemiesAlive()) {
        other->AddAlly(enemy);
        enemy->AddAlly(other);
    }
    Enemies.push_back(enemy);
    return enemy;
}

void EnemyBattleManager::BattleStart() {
    // Counting down by index stays valid if the list grows during a call. With 2 enemies it visits
    // 1 and 0; one appended at 2 is not visited, which is right, because SpawnExtraEnemy starts
    // its enemy itself.
    for (size_t i = Enemies.size(); i-- > 0;) Enemies[i]->BattleStart();
}
void EnemyBattleManager::AfterBattleStart() {
    for (size_t i = Enemies.size(); i-- > 0;) Enemies[i]->AfterBattleStart();
}

Enemy* EnemyBattleManager::SpawnExtraEnemy(std::shared_ptr<EnemyAIBase> enemyAIBase,
                                           const std::vector<Character*>& targets, bool goNext) {
    auto& places = Battle().enemySpawnPositions;
    auto place = std::find_if(places.begin(), places.end(), [](auto& position) { return position->IsFree(); });
    // The dead do not count, and their places are free again, so a summon can stand where another
    // enemy fell. With 2 alive a third may come; with 3 alive nobody does, even if a place is
    // free.
    if (EnemyAliveCount() > 2 || place == places.end()) return nullptr;

    // Copied now, because the brain is moved away on the next line and the quest event below still
    // needs its id.
    auto id = enemyAIBase->enemyID;
    auto* enemy = AddEnemy(std::move(enemyAIBase), targets, **place);
    // The general BattleStart goes through the list only once, so a latecomer gets its own here,
    // before the listeners of OnEnemySpawn hear of it.
    enemy->BattleStart();
    UpdateInventoryState();
    UpdateHPPositions();
    OnEnemySpawn.Raise(enemy, goNext);
    QuestEvents::Instance()->OnMonsterAcknowledged.Raise(id, Calendar::Now());
    return enemy;
}

void EnemyBattleManager::PlaySpawnEnemyParticle(vec3 position) {
    if (!spawnEnemyParticle) return;
    AudioSystem::TriggerEvent("OnFoeSummoned");
    spawnEnemyParticle->GetTransform().SetPosition(position);
    spawnEnemyParticle->Play();
}

void EnemyBattleManager::AddExtraSpawnTrigger(const std::string& characterID) {
    SpawnTriggerTimesByEnemyID[characterID]++;
}
int EnemyBattleManager::GetTotalSpawnTiggers(const std::string& spawnID) const {
    // Looks without inserting: an id that was never triggered reads as 0 and leaves no entry
    // behind.
    auto found = SpawnTriggerTimesByEnemyID.find(spawnID);
    return found == SpawnTriggerTimesByEnemyID.end() ? 0 : found->second;
}

// ---- Turns and focus

// The hero or one at his side; none while a foe acts.
static Character* ActingFriend() {
    auto& allies = Battle().Allies;
    auto acting = std::find_if(allies.begin(), allies.end(), [](auto* ally) { return ally->isCurrentTurn; });
    return acting == allies.end() ? nullptr : *acting;
}

void EnemyBattleManager::SetEnemyTurn(::Enemy* enemy) {
    // Set before the view is updated, since the panels, the marks and the inventory button all
    // depend on it. OnEnemyTurnStart comes before that update, OnEnemiesTurnStart after it.
    enemiesTurn = true;
    CurrentEnemyIndex = int(std::find(Enemies.begin(), Enemies.end(), enemy) - Enemies.begin());
    OnEnemyTurnStart.Raise();
    UpdateView();
    OnEnemiesTurnStart.Raise();
}

void EnemyBattleManager::StartPlayersTurn() {
    enemiesTurn = false;
    CurrentEnemyIndex = enemyTargetIndex;
    // The preferred enemy may be dead or not exist. If 0 is preferred and 0 and 1 have fallen, the
    // focus goes to 2; if nobody lives it becomes -1, and the view is left as it is.
    if (!Enemy() || !Enemy()->IsAlive()) CurrentEnemyIndex = IndexOfFirstAlive();
    OnEnemiesTurnEnds.Raise();
    if (Enemy()) UpdateView();
}

void EnemyBattleManager::UpdateEnemyTargets(Character* newTarget) {
    for (auto* enemy : EnemiesAlive()) enemy->SetTarget(newTarget);
    UpdateHPPositions();
}

void EnemyBattleManager::FocusEnemy(::Enemy* enemy) {
    // During the enemies' turn the index names the one who acts, so a tap must not move it.
    if (enemiesTurn || !enemy->IsAlive()) return;
    if (enemy == Enemy()) return ToggleInventory();
    AudioSystem::TriggerEvent("OnChangeTarget");
    CurrentEnemyIndex = int(std::find(Enemies.begin(), Enemies.end(), enemy) - Enemies.begin());
    UpdateView();
}

void EnemyBattleManager::ToggleInventory() {
    if (enemiesTurn) return;
    playerOpensEnemyInventory = !playerOpensEnemyInventory;
    auto* acting = ActingFriend();
    // While the enemy's inventory is open, no items of the hero's side are shown. On closing,
    // those of the acting friend return, or the hero's if no friend is acting.
    Battle().ShowItemsOf(playerOpensEnemyInventory ? nullptr : acting ? acting : Battle().Player.Get());
    OnOpenEnemyInventory.Raise(playerOpensEnemyInventory);
    UpdateView();
}

void EnemyBattleManager::UpdateView() {
    // The target comes first, because UpdateHPPositions reads the target of the acting friend, who
    // may be the hero.
    UpdatePlayerTarget();
    UpdateHPPositions();
    UpdateInventoryState();
}

void EnemyBattleManager::UpdatePlayerTarget() {
    // With nobody in focus the hero keeps the target it had.
    if (Enemy()) Battle().Player->SetTarget(Enemy());
}

void EnemyBattleManager::UpdateInventoryState() {
    auto shown = [](auto* enemy) { return enemy->UIView && enemy->UIView->InventoryActive(); };
    // Taken before the loop changes any panel: ShowUI is told whether none was open until now.
    // Only the living enemy in focus can show its panel, and only on the enemies' turn or when the
    // player has opened it.
    bool open = std::any_of(Enemies.begin(), Enemies.end(), shown);
    if (auto* button = InventoryButton ? InventoryButton->Get<Button>() : nullptr)
        button->SetInteractable(!enemiesTurn);
    for (auto* enemy : EnemiesAlive()) {
        if (!enemy->UIView) continue;
        if (enemy != Enemy()) enemy->UIView->HideUI(false);
        else if (playerOpensEnemyInventory || enemiesTurn) enemy->UIView->ShowUI(!open);
        else enemy->UIView->HideUI(shown(enemy));
    }
}

void EnemyBattleManager::UpdateHPPositions() {
    auto* acting = ActingFriend();
    auto* target = acting ? acting->Target : nullptr;
    for (auto& position : Battle().enemySpawnPositions) {
        // The cast relies on these places holding nobody but enemies, as AddEnemy fills them.
        auto* enemy = static_cast<::Enemy*>(position->Living());
        bool aimedAt = enemy && enemy == target;
        // A mark helps only where there is a choice, so a single living enemy gets none.
        position->Select(!enemiesTurn && aimedAt && EnemyAliveCount() > 1);
        if (enemy && enemy->EnemyUI())
            enemy->EnemyUI()->SetViewPosition(aimedAt || enemy == Enemy(), playerOpensEnemyInventory || enemiesTurn);
    }
}

// ---- Death and the end

void EnemyBattleManager::OnOneEnemyDie(Character* character) {
    auto* enemy = static_cast<::Enemy*>(character);
    enemiesDied.push_back(enemy);
    enemy->OnDie.Remove(this, &EnemyBattleManager::OnOneEnemyDie);
    // Each death replaces the check still waiting from the one before. Two deaths in the same
    // frame thus lead to one check, which sees both, and the victory is not started twice.
    StopTask(currentCheckRoutine);
    currentCheckRoutine = StartTask(WaitForEnemyPowerUps());

    // Whoever falls in its own turn ends that turn first, and only then its fight.
    if (enemy->isCurrentTurn) enemy->EndTurn();
    enemy->EndFight(false);
    if (auto* display = enemy->EnemyUI()) {
        display->OnEnemySelected.Remove(this, &EnemyBattleManager::FocusEnemy);
        display->HideUI(false);
        display->HideHP();
    }
}

Task<> EnemyBattleManager::WaitForEnemyPowerUps() {
    // The wait leaves time for what a death sets off. Judged at once, the battle could count as
    // won although somebody is about to rise or be summoned.
    co_await NextFrame();
    if (IsBeaten()) {
        Battle().TryStartWinCondition();
        co_return;
    }
    if (Enemy() && !Enemy()->IsAlive()) {
        // On the enemies' turn the index stays with the fallen one, whose remaining actions are
        // stopped. On the hero's turn the focus moves to the first one alive.
        if (enemiesTurn) Enemy()->StopActions();
        else CurrentEnemyIndex = IndexOfFirstAlive();
    }
    UpdateView();
    Battle().GoOn();
}

void EnemyBattleManager::PlayerDied() {
    // The living get true here, while a fallen enemy gets false in OnOneEnemyDie.
    for (auto* enemy : EnemiesAlive()) enemy->EndFight(true);
}

void EnemyBattleManager::EndAllTurns() {
    for (auto* enemy : EnemiesAlive()) enemy->BreakOffTurn();
}

void EnemyBattleManager::UnbindEnemies() {
    // The dead are included, since one with a hero's state and a skill has to be unbound whether
    // it survived or not. Unbinding comes before the skill's last change to that state.
    for (auto* enemy : Enemies) {
        enemy->OnDie.Remove(this, &EnemyBattleManager::OnOneEnemyDie);
        if (!enemy->playerState || !enemy->Skill) continue;
        enemy->Skill->Unbind();
        enemy->Skill->OnEndBattleBeforeSaveState(*enemy->playerState);
    }
}

void EnemyBattleManager::EndBattle() {
    if (InventoryButton) InventoryButton->SetActive(false);
    for (auto* enemy : Enemies)
        if (enemy->UIView) enemy->UIView->EndBattle();
    UpdateView();
}
