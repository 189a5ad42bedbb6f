#include "city/city_feature.h"

#include "core/game_manager.h"
#include "core/game_state.h"

REFLECTION(CityFeatureDefinition, Definition, allSubFeatures, cityFeatureButtonTemplate,
           cityFeatureSubtabButtonTemplate, cityFeaturePanelTemplate, titleDescription, showPriority, subFeature)
REFLECTION_TYPE(CityDefinitionScriptable, Definition, allCityFeatures)

namespace {

const TownHallUpgrades& TownHall() { return GameManager::Instance()->CurrentGameState()->TownHallUpgrades; }

class CityShrineFeature : public CityFeatureDefinition {
    REFLECT_TYPE(CityShrineFeature, CityFeatureDefinition)
    bool Unlocked() const override { return true; }
};
class CityStoreFeature : public CityFeatureDefinition {
    REFLECT_TYPE(CityStoreFeature, CityFeatureDefinition)
    bool Unlocked() const override { return true; }
};
class CityTownHallFeature : public CityFeatureDefinition {
    REFLECT_TYPE(CityTownHallFeature, CityFeatureDefinition)
    bool Unlocked() const override { return true; }
};
class CityArmoryFeature : public CityFeatureDefinition {
    REFLECT_TYPE(CityArmoryFeature, CityFeatureDefinition)
    bool Unlocked() const override { return TownHall().isArmoryUnlocked(); }
};
class CityTavernFeature : public CityFeatureDefinition {
    REFLECT_TYPE(CityTavernFeature, CityFeatureDefinition)
    bool Unlocked() const override { return TownHall().isTavernUnlocked(); }
};
class CityRefineryFeature : public CityFeatureDefinition {
    REFLECT_TYPE(CityRefineryFeature, CityFeatureDefinition)
    bool Unlocked() const override { return TownHall().isRefineryUnlocked(); }
};
class CityPetHouseFeature : public CityFeatureDefinition {
    REFLECT_TYPE(CityPetHouseFeature, CityFeatureDefinition)
    bool Unlocked() const override { return TownHall().isPetHouseUnlocked(); }
};
class CityArenaFeature : public CityFeatureDefinition {
    REFLECT_TYPE(CityArenaFeature, CityFeatureDefinition)
    bool Unlocked() const override { return TownHall().isArenaUpgraded(); }
};
class CityEndlessTowerFeature : public CityFeatureDefinition {
    REFLECT_TYPE(CityEndlessTowerFeature, CityFeatureDefinition)
    bool Unlocked() const override { return TownHall().isEndlessTowerUnlocked; }
};

} // namespace

std::vector<Shared<CityFeatureDefinition>> CityDefinitionScriptable::AllUnlockedFeatures() const {
    std::vector<Shared<CityFeatureDefinition>> open;
    for (auto& feature : allCityFeatures)
        if (IsOpen(*feature)) open.push_back(feature);
    return open;
}

Shared<CityFeatureDefinition> CityDefinitionScriptable::HighestPriorityFeature() const {
    auto open = AllUnlockedFeatures();
    auto first =
        std::max_element(open.begin(), open.end(), [](auto& a, auto& b) { return a->showPriority < b->showPriority; });
    return first == open.end() ? nullptr : *first;
}
