// How an item card looks: paper in the frame of its rarity, a picture, its energy slots, and whatever
// else there is to tell at the moment.
#pragma once

#include <array>

#include "engine/draw/texture.h"
#include "engine/motion/animator.h"

class CanvasGroup;
class Image;
class Item;
class ItemEnergy;
class Label;

// Stands below its card. What only some cards need at some time is made when it is first shown.
class ItemView : public Component {
public:
    REFLECTED_TYPE(ItemView)

    void Setup(); // after the card has got its item
    std::vector<ItemEnergy*> Slots(size_t count);
    void ShowCopyOf(Item& card); // as it is now, in another place
    void HideName();             // where it stands beside the card

    void Refresh();                                 // before the next picture, however often it is called
    void ShowHover(bool active, bool willComplete); // while an energy hovers over the card
    void ShowOutline(bool on);
    void ShowHold(float share); // how much of a long press has passed; it shows in its second half
    void SetAlpha(float alpha, float duration);

    void ShowPrice(int coins, bool affordable);
    void HidePrice();

    void SkipAppearance();
    void Act();
    void ComeBack();
    void Nudge(); // an energy has landed
    void ShakeHead();

protected:
    void Awake() override;
    void LateUpdate() override;

private:
    Task<> Appear();
    void ShowToolTip(Item* card, bool on);
    void ShowItem();
    void FitWords();
    void ShowName();
    void ShowUses();
    Object& Part(std::string_view name); // of the templates in Items/Card/
    void ShowPart(std::string_view name, bool on);

    Ref<Item> item;
    Ref<Animator> animator;
    Ref<::CanvasGroup> canvasGroup;
    Ref<Image> rarityView, itemIcon;
    Ref<Label> itemNameLabel;
    Ref<Object> slots;
    std::vector<SpriteRef> rarityFrames; // by Rarity
    bool showsName = true;
    bool isReadable = true; // drawn large enough for its name, uses and effects
    std::vector<ItemEnergy*> energies;
    TaskHandle appearance;
    bool stale = false;
    std::array<int, 3> shownUses{}; // whether none is left, those of this turn, and those of all fights
};
