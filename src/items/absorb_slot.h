// Where an unwanted item goes: it is absorbed into the hero and fills a bar, and each full bar makes
// the hero tougher.
#pragma once

#include "engine/definition.h"
#include "engine/motion/tween.h"
#include "items/card_place.h"

class Animator;
class Image;
class Label;
class LocalizeSmartText;
class Perk;
enum class Rarity;

class AbsorbSlot : public CardPlace {
public:
    REFLECTED_TYPE(AbsorbSlot)

    Event<> OnAbsorb; // the hero has been saved with it

    bool Takes(const Item& card) const override;
    void Hover(Item* card) override;
    void Drop(Item& card) override;            // asks first
    void DropItem(Item* item);                 // absorbs it; the card itself is the caller's
    Tween PullIn(Item& card, float delay = 0); // the card flies into the slime's mouth

    static float GetPercent(Rarity rarity); // of the bar
    void UpdateView();

protected:
    void Awake() override;

private:
    void Expect(Item* item); // absorbs this one as soon as it is thrown away, and no other
    void LevelUp();
    float PercentWith(const Item& card) const;
    std::vector<Shared<Perk>> NextPerks() const;

    float percent = 0; // of the bar; below 1 except while it absorbs
    Ref<Image> fillBar, futureBar, background;
    Ref<Image> slime; // in the colour of the hero's class
    Color futureColorOnLevelUp, futureStartColor;
    Ref<LocalizeSmartText> levelLabel;
    Ref<Label> maxHPLabel;
    Ref<Animator> anim;
    Ref<Item> currentItem;
};
