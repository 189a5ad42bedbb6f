/*
 * Runs an opponent through a battle from the data in its brain. SetupState has to come first: it
 * builds the deck and takes over stats and inventory, which Setup then uses to draw the first hand
 * and join the fight. On its turn it picks a target and starts a routine that acts for it, which
 * StopActions or the next StartTurn stops. The overrides of damage and status effects run the
 * common code and then report to the quests.
 */
#include "battle/combatants/enemy.h"

#include "battle/combatants/enemy_ai_base.h"
#include "battle/combatants/pet_scriptable.h"
#include "battle/combatants/player.h"
#include "battle/combatants/turn_brains.h"
#include "battle/energy/hand.h"
#include "battle/flow/battle_manager.h"
#include "battle/flow/encounter_data.h"
#include "battle/flow/enemy_battle_manager.h"
#include "battle/view/character_ui_view.h"
#include "classes/skill_definition.h"
#include "core/asset_data_manager.h"
#include "core/player_state.h"
#include "core/quest_events.h"
#include "items/inventory.h"
#include "items/item_data.h"
#include "perks/powerups/battle_power_up.h"
#include "perks/statuses/status_effect.h"
#include "zones/zone_definition.h"

REFLECTION_TYPE(Enemy, Character)

std::string Enemy::CharacterName() const { return brain ? brain->enemyName : ""; }
std::string Enemy::ViewPrefab() const {
    // An opponent made of a saved hero has no enemyName, so it takes the look of the hero's class.
    return brain->enemyName.empty() && playerState ? playerState->playerClass : brain->enemyName;
}
EnemyUIView* Enemy::EnemyUI() const { return static_cast<EnemyUIView*>(UIView.Get()); }

// The order matters: InitDeck reads the brain's stats, and the inventory is set up with
// currentStats. InitDeck appends to the deck, so each brain should pass through here once.
void Enemy::SetupState(std::shared_ptr<EnemyAIBase> enemyData) {
    brain = std::move(enemyData);
    brain->InitDeck();
    currentStats = brain->baseStats;
    auto& encounter = *BattleManager::Instance()->encounter;
    auto* zone = encounter.strength.zone;
    // Whether its energies strengthen its items: as the land has it, and always in the arena.
    bool shrineUpgrade = encounter.arenaMode || (zone && zone->EnemiesHaveShrineUpgradeActive());
    if (brain->playerState) {
        // Cloned, so the battle works on a state of its own and leaves the brain's one as it was.
        playerState = PlayerState::CloneFrom(*brain->playerState);
        SetupSkill(playerState->baseStats.SkillLevel, false);
    } else {
        if (UIView && UIView->skillContainer) UIView->skillContainer->SetActive(false);
    }
    inventory->Setup(*brain->currentInventory, this, currentStats, shrineUpgrade);
}

void Enemy::Setup(Transform* position, const std::vector<Character*>& opponents, Transform* turnPlace,
                  const std::string& newClassName) {
    hand->Setup(this, brain->EnergyDeck, false);
    hand->DrawAction(currentStats->EnergyDraw());
    Character::Setup(position, opponents, turnPlace, newClassName);
    AddTowerModsPowerUp();
    // The opponents handed in are those of this moment; allies who join the hero later are
    // reported by this event.
    BattleManager::Instance()->Player->OnAllySpawn.Add(this, &Character::OnTargetSpawned);
}

void Enemy::StartTurn() {
    Character::StartTurn();
    // The common start of a turn may already kill it, and then no routine must be started.
    if (!IsAlive()) return;
    GetTargetByLogic();
    StopTask(AutoBattleRoutine);
    AutoBattleRoutine = StartTask(AutomaticRunActions());
}

void Enemy::EndTurn() {
    Character::EndTurn();
    // Counted before the hand is discarded, or it would be 0. The next hand is drawn right away,
    // so the enemy holds energies during the others' turns, where StealEnergy can take them.
    EnergyRemaining = hand->cardsInHand();
    hand->DiscardHand();
    hand->DrawAction(currentStats->EnergyDraw());
}

void Enemy::StopActions() { StopTask(AutoBattleRoutine); }

void Enemy::UpdateHealth(float change, float effectiveness) {
    Character::UpdateHealth(change, effectiveness);
    // Only losses are reported, as positive numbers: a change of -7 raises 7.
    if (change < 0) QuestEvents::Instance()->OnDamageTarget.Raise(-change);
}

void Enemy::ApplyStatusEffect(const StatusEffects& statuses, Character* from) {
    Character::ApplyStatusEffect(statuses, from);
    auto* quests = QuestEvents::Instance();
    for (auto& status : statuses) quests->OnApplyStatusEffect.Raise(*status, *currentStats);
}

// The hero draws the first blows of a battle; later everybody aims at the weakest.
float Enemy::TargetWeight(const Character& opponent) const {
    float weight = Character::TargetWeight(opponent);
    if (opponent.IsPlayer && BattleManager::Instance()->roundCount <= 2) weight += 60;
    auto weaker = [](auto* a, auto* b) { return a->currentStats->CurrentHP < b->currentStats->CurrentHP; };
    // A weakest hero in round 2 gets 60 + 10 on top of the common weight, any other weakest
    // opponent just 10. On equal health the first in the list counts as weakest. The list must not
    // be empty, as the result is dereferenced.
    if (*std::min_element(targets.begin(), targets.end(), weaker) == &opponent) weight += 10;
    return weight;
}

// A known enemy is copied, so the authored definition stays unchanged; a pet gets a bare brain
// that cannot be captured; an unknown ID gives null. Stats and items come from the caller in both
// cases, and the newcomer faces the same targets as its summoner.
Character* Enemy::SpawnAlly(const std::string& deravID, const std::string&, Shared<ClassScriptable>,
                            std::shared_ptr<CharacterStats> stats, std::shared_ptr<ItemData> items, bool goesNext) {
    auto& assets = *AssetDataManager::Instance();
    std::shared_ptr<EnemyAIBase> summoned;
    if (auto known = assets.GetEnemy(deravID)) {
        summoned = Copy(*known);
    } else if (assets.AllPetsByID().count(deravID)) {
        summoned = std::make_shared<EnemyAIBase>();
        summoned->enemyID = summoned->enemyName = deravID;
        summoned->canBeCaptured = false;
    } else {
        return nullptr;
    }
    summoned->baseStats = std::move(stats);
    summoned->currentInventory = std::move(items);
    return BattleManager::Instance()->enemyBattleManager->SpawnExtraEnemy(summoned, targets, goesNext);
}
