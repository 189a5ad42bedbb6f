// Who would fight beside the hero: its strength, its items and its energies.
#pragma once

#include "app/base_pop_up.h"
#include "engine/text/texts.h"

class CharacterStats;
class Image;
class Inventory;
class ItemData;
class Label;

class AllyInfoPopup : public BasePopUp {
public:
    REFLECTED_TYPE(AllyInfoPopup)

    // deravName is that of its picture; the level counts from 0.
    void Setup(std::shared_ptr<const CharacterStats> characterStats, const ItemData& itemData,
               const LocalizedText& localizedName, const std::string& deravName, int petLevel);

private:
    LocalizedText levelLabelLocalizedString;
    Ref<Label> currentPetNameLabel, currentPetLevelLabel, currentPetMaxHPLabel;
    Ref<Label> energyCountView, totalEnergyCountLabel;
    Ref<Image> currentPetRender;
    Ref<Inventory> currentPetInventory;
};
