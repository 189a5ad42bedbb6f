// A fighter on the hero's side that is not the hero: an ally of the encounter, a pet, a captured
// soul, a summon. It plays by itself and leaves the battle for good when it dies.
#pragma once

#include "battle/combatants/character.h"
#include "engine/definition.h"

class Button;
class CanvasGroup;
class Enemy;
class EnergyScriptable;

class BattleAllyCharacter : public Character {
public:
    REFLECTED_TYPE(BattleAllyCharacter)

    std::vector<Shared<EnergyScriptable>> EnergyDeck;
    std::string DeravName; // also of its view
    std::string DeravID;   // of the enemy, pet or ally definition that it was made from

    void SetupDerav(const std::string& deravID, const std::string& deravName, std::shared_ptr<CharacterStats> stats,
                    std::shared_ptr<ItemData> itemData);

    std::string CharacterName() const override { return DeravName; }
    void Setup(Transform* position, const std::vector<Character*>& opponents, Transform* turnPlace,
               const std::string& className) override;
    Character* SpawnAlly(const std::string& deravID, const std::string& deravName, Shared<ClassScriptable> allyClass,
                         std::shared_ptr<CharacterStats> stats, std::shared_ptr<ItemData> items,
                         bool goesNext) override; // obeys the hero's limit
    void StartTurn() override;
    void EndTurn() override;
    void Kill() override;

protected:
    void Start() override;
    std::string ViewPrefab() const override;

private:
    void OnEnemySpawn(Enemy* enemy, bool goesNext);
    void OnAllySpawn(Character* character, bool goesNext);
    void FadeReturnButton(float alpha, float delay);
    void ReturnToYou();

    Ref<Button> returnToYou; // gives the focus back to the hero
    Ref<CanvasGroup> returnToYouCanvasGroup;
};
