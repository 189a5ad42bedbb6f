// How strong a foe is on each level that it can have in a land.
#pragma once

#include "engine/definition.h"
#include "engine/object.h"

class Button;
class EnemyAIBase;
class Inventory;
class Label;
class ZoneDefinition;
struct EnemyLevelStats;

class BestiaryNPCLevelInfoItem : public Component {
public:
    REFLECTED_TYPE(BestiaryNPCLevelInfoItem)

    void Setup(Shared<EnemyAIBase> enemy, const ZoneDefinition& zone);
    void NextLevel() { ShowLevel(CurrentLevel < maxLevel ? CurrentLevel + 1 : startingLevel); }
    void PrevLevel() { ShowLevel(CurrentLevel > startingLevel ? CurrentLevel - 1 : maxLevel); }

protected:
    void Awake() override;

private:
    void ShowLevel(int level);
    const EnemyLevelStats& CurrentStatsByLevel() const;
    void UpdateEnergiesView(int amount);

    Shared<EnemyAIBase> NPCData;
    int CurrentLevel = 0, startingLevel = 0, maxLevel = 0;
    float percentHpPerLevel = 0;
    int flatExtraStartingHp = 0, extraEnergies = 0;

    Ref<Button> nextButton, previousButton;
    Ref<Label> currentLevelLabel, healthLabel;
    Ref<Inventory> inventory;
    Ref<Object> energiesContainer;
};
