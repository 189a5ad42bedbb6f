// Who is in the hero's way: one enemy after the other, with life and cards. The player fights, or steps back.
#pragma once

#include "engine/definition.h"
#include "map/option_popup.h"

class Animator;
class Button;
class Image;
class Inventory;
class Label;
class LocalizeSmartText;
class EnemyAIBase;

class EncounterPopup : public OptionPopup {
public:
    REFLECTED_TYPE(EncounterPopup)

    std::vector<Shared<EnemyAIBase>> AllEnemies;

    void SetupEnemy(std::shared_ptr<EncounterData> encounter, bool wasTriggeredFromEvent) override;
    void Open() override;

protected:
    virtual void Acknowledge(const EnemyAIBase& enemy) const; // for the bestiary

private:
    void StartBattle();
    void CloseBattle();
    void OnNextEnemy() { Browse(1, "next"); }
    void OnPrevEnemy() { Browse(-1, "prev"); }
    void Browse(int step, const char* trigger);
    Task<> UpdateEnemyView(float delay);
    void ShowEnemy(const EnemyAIBase& enemy);
    void ShowPortrait(const EnemyAIBase& enemy);

    int enemyIndex = 0; // on show
    TaskHandle showDataRoutine;
    Ref<Object> enemyViewContainer, leaveButtonContainer;
    Ref<Button> battleButton, leaveButton, nextEnemyButton, prevEnemyButton;
    Ref<Label> enemiesCount, HpLabel, EnemyLabel;
    Ref<Image> hpFillBar;
    Ref<LocalizeSmartText> levelLocalized;
    Ref<Inventory> inventory;
    Ref<Animator> encounterAnimator;
};

// On the floors of the tower nothing counts as met before the fight.
class TowerPreEncounterPopup : public EncounterPopup {
public:
    REFLECTED_TYPE(TowerPreEncounterPopup)

protected:
    void Acknowledge(const EnemyAIBase&) const override {}
};
