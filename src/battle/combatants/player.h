// The hero in a battle. It fights on a copy of the run state, which the end of the battle hands
// back; it ends its turn by a button, or plays by itself in the arena, and brings allies to its side.
#pragma once

#include "battle/combatants/character.h"
#include "engine/object.h"

class BasePopUp;
class Button;
class Enemy;

class Player : public Character {
public:
    REFLECTED_TYPE(Player)

    Event<Character*, bool> OnAllySpawn; // whether it acts next
    Event<> OnRescued;                   // from a blow that would have ended the tutorial run
    int TurnsPlayed = 0;

    void SetupState(const PlayerState& state);
    void Resurrect(float healthToResurrectWith);
    void PlayerReturnToMenu();

    std::string CharacterName() const override { return className; }
    void Setup(Transform* position, const std::vector<Character*>& opponents, Transform* turnPlace,
               const std::string& className) override;
    // At most two allies live beside the hero.
    Character* SpawnAlly(const std::string& deravID, const std::string& deravName, Shared<ClassScriptable> allyClass,
                         std::shared_ptr<CharacterStats> stats, std::shared_ptr<ItemData> items,
                         bool goesNext) override;
    void StartTurn() override;
    void EndTurn() override;
    void EndTurnCallback() override; // the end-turn button
    void EndFight(bool win) override;
    void Shield(const ItemAction& action) override;
    void UpdateHealth(float healthModifier, float effectiveness) override;

protected:
    std::string ViewPrefab() const override;
    Task<> BeforeAction(ItemAction& action) override;

private:
    void OnEnemySpawn(Enemy* enemy, bool goesNext);
    void OnConfirmEndTurn(bool endTurn);
    void AllyDiedHandler(Character* ally);
    void SetEndTurnButton(bool interactable);
    bool CanStillPlay() const; // an energy on some item

    Ref<Button> endTurnButton;
    TemplateRef resurrectEffect;
};
