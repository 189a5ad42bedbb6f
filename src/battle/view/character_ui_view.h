// The display of a combatant: the panel that follows it over the battlefield, and the tray with its
// items and energies. The tray comes with its turns, and stays behind, pale and out of reach, until that of
// another one has covered it.
//
// The panel looks at its combatant in every frame: whoever changes health, shield or statuses tells nobody.
#pragma once

#include <map>

#include "engine/object.h"

class Animator;
class Button;
class Canvas;
class Character;
class CharacterStats;
class Enemy;
class Image;
class ItemCriticalChallenge;
class PowerUpInfoUI;
class StatusEffect;
class StatusIcon;
class StatusUI;
struct OnPaladinBlessingStatusEffectInfoTappedEvent;
struct Sprite;

class CharacterUIView : public Component {
public:
    REFLECTED_TYPE(CharacterUIView)

    Event<> OnStatusIconCreated; // nobody listens yet
    Ref<Object> PowerUpsParent;  // of the icons of power-ups
    Ref<Object> skillContainer;  // of the class skill's bar
    Ref<StatusUI> statusUI;

    virtual void Setup(Character& owner);
    virtual void ShowUI(bool runAnim);
    virtual void HideUI(bool runAnim);
    virtual void EndBattle();
    bool InventoryActive() const { return inventoryActive; } // its items are shown
    void HideHP();

    PowerUpInfoUI* PowerUpContainer() const;      // the box that explains power-ups
    PowerUpInfoUI* TowerPowerUpContainer() const; // the one that lists curses
    void UpdatePowerUpToolTip(bool active, const std::string& description, const Sprite* icon, PowerUpInfoUI& box);
    ItemCriticalChallenge* ShowChallenge(const TemplateRef& challenge);

protected:
    virtual void OnStartTurn();
    virtual void OnEndTurn();
    void LateUpdate() override;

    Ref<Character> character;
    void ShowTray(const char* motion);

    Ref<Animator> anim; // of the tray
    bool inventoryActive = false;

private:
    void MoveTray(const char* motion);
    void LeaveTrayToOthers();
    void PlacePanel();
    void Follow();
    void UpdateView(const CharacterStats& stats);
    void UpdateShieldView(float shield);
    void UpdateStatus(const CharacterStats& stats);
    void OnStatusInfo(bool shown, const std::string& description, const Sprite* icon);
    void OnBlessingInfo(const OnPaladinBlessingStatusEffectInfoTappedEvent& event);
    void ShowBlessing(bool show);
    StatusIcon* IconOf(const std::shared_ptr<StatusEffect>& effect);

    Ref<Object> ChallengeParent;
    Color greenLifeColor, yellowLifeColor, redLifeColor;
    TemplateRef elementalIcon;
    vec3 statsHpOffset{0};  // of the panel from the slime, in the slime's own measure
    bool aboveHead = false; // and from the top of its head rather than from the ground

    float shownShield = 0;
    bool hasShieldBroken = false; // since the badge was last looked after
    std::map<std::shared_ptr<StatusEffect>, Ref<StatusIcon>> statusIconMap;
    Ref<StatusEffect> statusEffectInfoActive; // whose bubble was opened last

    Ref<Canvas> tray;
    bool trayLies = false; // left behind, still to be seen
    double trayShownAt = 0;
    static inline Ref<CharacterUIView> latest; // whose tray came last
};

// That of an enemy: larger while the enemy is in focus, and touched to bring it there.
class EnemyUIView : public CharacterUIView {
public:
    REFLECTED_TYPE(EnemyUIView)

    Event<Enemy*> OnEnemySelected;

    void Setup(Character& owner) override;
    void ShowUI(bool runAnim) override;
    void EndBattle() override;
    void SetViewPosition(bool focused, bool invOpen);

protected:
    void OnEndTurn() override {} // it stays between turns
    void LateUpdate() override;  // its panel moves to the left, out of the way of those to its right

private:
    std::vector<Rect> PanelParts() const; // on the screen: the bar with heart and shield, and each icon
    float RoomNeeded() const;             // by the panels to its right

    std::vector<Rect> parts;    // where they are in this frame
    float homeX = 0, aside = 0; // where the panel belongs, and how far to the left of that it is
    float focusScale = 1, defaultScale = 0.8f, focusInfoScale = 1, defaultInfoScale = 1;
    Ref<Button> returnToYou; // from its items; not while it acts
};
