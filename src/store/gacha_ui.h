// Pays the gumball machine and decides what comes out: something to wear that the player doesn't have yet.
#pragma once

#include "core/resource_definition.h"
#include "zones/weighted_rarity.h"

class Button;
class Label;
class SkinItem;
struct Price;

class GachaUI : public Component {
public:
    REFLECTED_TYPE(GachaUI)

    static bool HasItemsToUnlock() { return !Candidates().empty(); }
    const SkinItem* GetNewItemToUnlock() const; // none when everything in it is owned

protected:
    void Awake() override;

private:
    static std::vector<const SkinItem*> Candidates();
    Price Cost() const;
    void Refresh();
    void OnRoll();
    Task<> Play(const SkinItem& skin);

    int gachaCoinsRollCost = 0;
    WeightedList<WeightedRarity> rarityWeightedList;
    std::vector<Ref<Label>> rollCostLabels;
    Ref<Object> rollBtnContainer, noMoreItemsBtnContainer;
    std::vector<Ref<Object>> offerInStall; // what its card there shows while there is something in it
    Ref<Label> aboutInStall;               // what comes out, or that nothing does any more
    Ref<Button> rollButton, goBackButton;
    bool isRolling = false; // from the payment until the prize is taken
};
