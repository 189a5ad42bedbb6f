// An opponent of the hero. It always plays by itself and chooses whom it attacks at the start of
// its turn.
#pragma once

#include "battle/combatants/character.h"

class EnemyAIBase;
class EnemyUIView;

class Enemy : public Character {
public:
    REFLECTED_TYPE(Enemy)

    const std::shared_ptr<EnemyAIBase>& Brain() const { return brain; }
    EnemyUIView* EnemyUI() const; // UIView as what it is

    void SetupState(std::shared_ptr<EnemyAIBase> enemyData);
    void StopActions(); // of the running turn

    std::string CharacterName() const override;
    void Setup(Transform* position, const std::vector<Character*>& opponents, Transform* turnPlace,
               const std::string& className) override;
    Character* SpawnAlly(const std::string& deravID, const std::string& deravName, Shared<ClassScriptable> allyClass,
                         std::shared_ptr<CharacterStats> stats, std::shared_ptr<ItemData> items,
                         bool goesNext) override;
    void StartTurn() override;
    void EndTurn() override;
    void ApplyStatusEffect(const StatusEffects& status, Character* from) override;
    void UpdateHealth(float healthModifier, float effectiveness) override;

protected:
    std::string ViewPrefab() const override;
    float TargetWeight(const Character& opponent) const override;

private:
    std::shared_ptr<EnemyAIBase> brain;
};
