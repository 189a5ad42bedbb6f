// What the city offers: each feature has its tab in the bottom bar and its panel.
#pragma once

#include "engine/definition.h"
#include "engine/object.h"
#include "engine/text/texts.h"

class CityFeatureDefinition : public Definition {
public:
    REFLECTED(CityFeatureDefinition)

    std::vector<Shared<CityFeatureDefinition>> allSubFeatures; // tabs on its own tab
    TemplateRef cityFeatureButtonTemplate, cityFeatureSubtabButtonTemplate;
    TemplateRef cityFeaturePanelTemplate; // none: nobody has moved into the building yet
    LocalizedText titleDescription;
    LocalizedText lockedReason{"Overworld", "unlock_upgrade_zone"}; // {0}: its title
    int showPriority = 0;                                           // of several the highest one opens by itself
    bool subFeature = false;                                        // stands on the tab of another one

    virtual bool Unlocked() const = 0;
    LocalizedText WhyLocked() const;
};

// All of them, in the order of the bottom bar.
class CityDefinitionScriptable : public Definition {
public:
    REFLECTED_TYPE(CityDefinitionScriptable)

    std::vector<Shared<CityFeatureDefinition>> allCityFeatures;

    std::vector<Shared<CityFeatureDefinition>> AllUnlockedFeatures() const;
    Shared<CityFeatureDefinition> HighestPriorityFeature() const;
    static bool IsOpen(const CityFeatureDefinition& feature) {
        return feature.Unlocked() && feature.cityFeaturePanelTemplate;
    }
};
