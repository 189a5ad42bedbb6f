/*
 * Decides which parts of the city are open and which of them comes first. Each feature class
 * supplies its own Unlocked answer, but a feature counts as open only if it has a panel template
 * too. The list of open features keeps the order of the definition, and the choice by priority is
 * made from that list.
 */
#include "city/city_feature.h"

#include "city/answers.h"

REFLECTION(CityFeatureDefinition, Definition, allSubFeatures, cityFeatureButtonTemplate,
           cityFeatureSubtabButtonTemplate, cityFeaturePanelTemplate, titleDescription, lockedReason, showPriority,
           subFeature)
REFLECTION_TYPE(CityDefinitionScriptable, Definition, allCityFeatures)

LocalizedText CityFeatureDefinition::WhyLocked() const {
    // A missing panel outweighs the lock: the text is then the one for an empty building, whatever
    // Unlocked says.
    return cityFeaturePanelTemplate ? lockedReason.With({titleDescription}) : LocalizedText{"City", "city_empty"};
}

namespace {

ANSWERS(CityShrineFeature, CityFeatureDefinition, Unlocked, true)
ANSWERS(CityStoreFeature, CityFeatureDefinition, Unlocked, true)
ANSWERS(CityStylistFeature, CityFeatureDefinition, Unlocked, TownHall().isStylistUnlocked)
ANSWERS(CityTownHallFeature, CityFeatureDefinition, Unlocked, true)
ANSWERS(CityArmoryFeature, CityFeatureDefinition, Unlocked, TownHall().isArmoryUnlocked())
ANSWERS(CityTavernFeature, CityFeatureDefinition, Unlocked, TownHall().isTavernUnlocked())
ANSWERS(CityRefineryFeature, CityFeatureDefinition, Unlocked, TownHall().isRefineryUnlocked())
ANSWERS(CityPetHouseFeature, CityFeatureDefinition, Unlocked, TownHall().isPetHouseUnlocked())
ANSWERS(CityArenaFeature, CityFeatureDefinition, Unlocked, TownHall().isArenaUpgraded())
ANSWERS(CityEndlessTowerFeature, CityFeatureDefinition, Unlocked, TownHall().isEndlessTowerUnlocked)

} // namespace

std::vector<Shared<CityFeatureDefinition>> CityDefinitionScriptable::AllUnlockedFeatures() const {
    std::vector<Shared<CityFeatureDefinition>> open;
    for (auto& feature : allCityFeatures)
        if (IsOpen(*feature)) open.push_back(feature);
    return open;
}

Shared<CityFeatureDefinition> CityDefinitionScriptable::HighestPriorityFeature() const {
    auto open = AllUnlockedFeatures();
    // Of equal priorities max_element keeps the first: 1, 3, 3 gives the second feature. With
    // nothing open the result is null.
    auto first =
        std::max_element(open.begin(), open.end(), [](auto& a, auto& b) { return a->showPriority < b->showPriority; });
    return first == open.end() ? nullptr : *first;
}
