// The box that explains a power-up while a finger rests on its icon.
#pragma once

#include "engine/motion/tween.h"

class Character;
class Image;
class Label;
struct Sprite;

class PowerUpInfoUI : public Component {
public:
    REFLECTED_TYPE(PowerUpInfoUI)

    virtual void Setup(Character& newOwner);
    virtual void UpdateInfo(const Sprite* icon, const std::string& description);
    void Show(bool show); // nothing while it is on its way there or back

protected:
    Object* AddRow();
    void ShowIcon(const Sprite* icon);

    Ref<Character> owner;
    TemplateRef row; // a text, and an image where each row has its own
    Ref<Object> descriptionContainer;
    Ref<Image> icon;

private:
    Ref<Label> descriptionTxt;
};

// The same for the curses of a run: it lists all that act on the combatant's side.
class TowerPowerUpInfoUI : public PowerUpInfoUI {
public:
    REFLECTED_TYPE(TowerPowerUpInfoUI)

    void Setup(Character& newOwner) override;
    void UpdateInfo(const Sprite* icon, const std::string& description) override;
};
