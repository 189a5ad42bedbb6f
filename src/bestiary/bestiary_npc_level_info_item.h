// How strong a foe is on each level that it can have in a land.
#pragma once

#include "engine/definition.h"
#include "engine/object.h"

class Button;
class EnemyAIBase;
class Inventory;
class Label;
class ZoneDefinition;

class BestiaryNPCLevelInfoItem : public Component {
public:
    REFLECTED_TYPE(BestiaryNPCLevelInfoItem)

    void Setup(Shared<EnemyAIBase> enemy, Shared<ZoneDefinition> from);
    void NextLevel() { ShowLevel(CurrentLevel < maxLevel ? CurrentLevel + 1 : startingLevel); }
    void PrevLevel() { ShowLevel(CurrentLevel > startingLevel ? CurrentLevel - 1 : maxLevel); }

protected:
    void Awake() override;

private:
    void ShowLevel(int level);
    void UpdateEnergiesView(int amount);

    Shared<EnemyAIBase> NPCData;
    Shared<ZoneDefinition> zone;
    int CurrentLevel = 0, startingLevel = 0, maxLevel = 0;
    bool isClimb = false; // up the clock floors make stronger, not maps

    Ref<Button> nextButton, previousButton;
    Ref<Label> currentLevelLabel, healthLabel;
    Ref<Inventory> inventory;
    Ref<Object> energiesContainer;
};
