// The display beside a combatant, as the rules of the battle see it: health, shield, statuses, its items.
#pragma once

#include "engine/object.h"

class BasePopUp;
class Character;
class CharacterStats;
class Enemy;
class IPowerUpBattleIcon;
class ItemCriticalChallenge;
class PowerUpInfoUI;

class CharacterUIView : public Component {
public:
    Ref<Object> PowerUpsParent; // of the icons of power-ups
    Ref<Object> skillContainer; // of the class skill's bar

    virtual void Setup(Character& character) = 0;
    virtual void ShowUI(bool runAnim) = 0;
    virtual void HideUI(bool runAnim) = 0;
    virtual bool InventoryActive() const = 0; // its items are shown
    virtual void HideHP() = 0;
    virtual void EndBattle() = 0;

    virtual void UpdateView(const CharacterStats& stats) = 0;
    virtual void UpdateStatus(const CharacterStats& stats) = 0;
    virtual void UpdateShieldView(float shield) = 0;
    virtual PowerUpInfoUI* PowerUpContainer() const = 0;      // the box that explains power-ups
    virtual PowerUpInfoUI* TowerPowerUpContainer() const = 0; // the one that lists the curses of its side
    virtual ItemCriticalChallenge* ShowChallenge(const std::string& challengeTemplate) = 0;
};

class EnemyUIView : public CharacterUIView {
public:
    Event<Enemy*> OnEnemySelected;
    virtual void SetViewPosition(bool focused, bool invOpen) = 0;
};
