/*
 * Fills a popup with the strength, energies and items of an ally from its stats and item data.
 * Setup does it all in one pass and keeps nothing itself, so it has to be called again when the
 * ally changes.
 */
#include "items/ally_info_popup.h"

#include "core/character_stats.h"
#include "cosmetics/portrait.h"
#include "engine/text/localized_label.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "items/inventory.h"
#include "items/item_data.h"

REFLECTION_TYPE(AllyInfoPopup, BasePopUp, levelLabelLocalizedString, currentPetNameLabel, currentPetLevelLabel,
                currentPetMaxHPLabel, energyCountView, totalEnergyCountLabel, currentPetRender, currentPetInventory)

static std::string CountByColor(const std::vector<EnergyType>& deck) {
    // The order here is the order on screen. An energy type that isn't listed is left out of the
    // text.
    static constexpr std::pair<EnergyType, const char*> pictures[]{{EnergyType::RedEnergy, "energy-red"},
                                                                   {EnergyType::GreenEnergy, "energy-green"},
                                                                   {EnergyType::BlueEnergy, "energy-blue"},
                                                                   {EnergyType::WhiteEnergy, "energy-white"}};
    std::string text;
    // Colours with a count of zero are skipped: two red and one white energy give the red picture
    // with 2, then the white one with 1, and an empty deck gives an empty text.
    for (auto& [type, picture] : pictures)
        if (auto count = std::count(deck.begin(), deck.end(), type))
            text += "<sprite name=" + std::string(picture) + "> " + std::to_string(count) + "   ";
    return text;
}

void AllyInfoPopup::Setup(std::shared_ptr<const CharacterStats> characterStats, const ItemData& itemData,
                          const LocalizedText& localizedName, const std::string& deravName, int petLevel) {
    LocalizedLabel::Show(*currentPetNameLabel, localizedName);
    // Level 0 is shown as 1.
    LocalizedLabel::Show(*currentPetLevelLabel, levelLabelLocalizedString.With({petLevel + 1}));
    auto maxHP = NumberText(characterStats->MaxHP());
    // No current health is passed in, so the ally is shown at full health, the maximum on both
    // sides.
    currentPetMaxHPLabel->text = maxHP + " / " + maxHP;
    currentPetRender->sprite = PortraitOf(deravName);
    energyCountView->text = CountByColor(characterStats->EnergyDeckStored);
    totalEnergyCountLabel->text = NumberText(characterStats->EnergyDraw());
    currentPetInventory->Setup(itemData, nullptr, characterStats, true);
    // The items are only to be looked at here. This follows Setup, which gives the inventory the
    // items to lock.
    currentPetInventory->SetItemsGrabbeable(false);
}
