// The enemy side of a battle: who fights, who has fallen, who is in focus.
#pragma once

#include <map>

#include "engine/object.h"

class Character;
class Enemy;
class EnemyAIBase;
class ParticleSystem;
class SpawnPosition;

class EnemyBattleManager : public Component {
public:
    REFLECTED_TYPE(EnemyBattleManager)
    REFLECT_METHODS(ToggleInventory)

    Event<::Enemy*, bool> OnEnemySpawn; // during the battle; whether it acts next
    Event<> OnEnemiesTurnStart;
    Event<> OnEnemyTurnStart, OnEnemiesTurnEnds; // nobody listens yet
    Event<bool> OnOpenEnemyInventory;            // nor to this one

    std::vector<::Enemy*> Enemies; // dead or alive, in the order of their coming
    std::vector<::Enemy*> enemiesDied;
    int CurrentEnemyIndex = 0; // in focus, or acting; -1 when none is alive
    bool playerOpensEnemyInventory = false;
    bool enemiesTurn = false;
    Ref<Object> InventoryButton;

    ::Enemy* Enemy() const; // in focus; none when none is alive
    std::vector<::Enemy*> EnemiesAlive() const;
    int EnemyAliveCount() const;
    bool AllEnemiesDied() const;
    bool AllEnemiesAliveAreSummons() const;
    bool IsBeaten() const; // all are dead, or in the arena only their summons live
    bool IsCheckingDeaths() const { return IsRunning(currentCheckRoutine); }

    void CreateEnemies(const std::vector<std::shared_ptr<EnemyAIBase>>& enemyBrains);
    void BattleStart();
    void AfterBattleStart();

    // None when there is no place, or three enemies live already.
    ::Enemy* SpawnExtraEnemy(std::shared_ptr<EnemyAIBase> enemyAIBase, const std::vector<Character*>& targets,
                             bool goNext);
    void PlaySpawnEnemyParticle(vec3 position);
    void AddExtraSpawnTrigger(const std::string& characterID);
    int GetTotalSpawnTiggers(const std::string& spawnID) const; // in this battle

    void SetEnemyTurn(::Enemy* enemy);
    void StartPlayersTurn();
    void UpdateEnemyTargets(Character* newTarget);

    void FocusEnemy(::Enemy* enemy); // the one in focus: opens or closes its inventory
    void ToggleInventory();
    void UpdateView();

    void PlayerDied();
    void EndAllTurns(); // the hero has fallen, and may rise again
    void UnbindEnemies();
    void EndBattle();

private:
    ::Enemy* AddEnemy(std::shared_ptr<EnemyAIBase> enemyAIBase, const std::vector<Character*>& targets,
                      SpawnPosition& position);
    void OnOneEnemyDie(Character* character);
    Task<> WaitForEnemyPowerUps(); // a death may have called somebody, or brought somebody back
    int IndexOfFirstAlive() const;
    void UpdatePlayerTarget();
    void UpdateHPPositions();
    void UpdateInventoryState();

    TemplateRef enemyTemplate;
    Ref<Object> enemiesBattleContainer, enemiesHPContainer;
    Ref<ParticleSystem> spawnEnemyParticle;
    int enemyTargetIndex = 0; // whom the hero prefers at the start of its turn
    std::map<std::string, int> SpawnTriggerTimesByEnemyID;
    TaskHandle currentCheckRoutine;
};
