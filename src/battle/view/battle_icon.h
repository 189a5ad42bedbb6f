// A small picture beside a combatant, with a number. It explains itself while it is pressed.
#pragma once

#include "engine/ui/pointer.h"

class Image;
class Label;
struct Sprite;

class BattleIcon : public Component, public Pressable {
public:
    REFLECTED(BattleIcon)

    virtual bool IsQuiet() const { return false; } // tells nothing new in this battle: steps back where it is crowded

    void OnPointerDown(PointerEvent& event) override;
    void OnPointerUp(PointerEvent& event) override;

protected:
    void Show(const Sprite* picture, const std::string& number);
    virtual void Explain(bool show) = 0; // as long as a finger rests on it
    virtual std::string Explanation() const {
        return "";
    } // that a short tap leaves behind; none: it has only the other

    Ref<Image> iconImage;

private:
    Ref<Label> count;
    double pressed = 0;
};
