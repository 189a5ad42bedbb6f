// Finds zones by their names, and knows which are open and which were won.
#pragma once

#include "engine/scenes.h"
#include "zones/zone_definition.h"

class ZoneManager : public Component, public Single<ZoneManager> {
public:
    REFLECTED_TYPE(ZoneManager)

    std::vector<Shared<ZoneGroupDefinition>> allZones; // in the order of the story map
    std::vector<Shared<ZoneDefinition>> TowerZones;
    Shared<ZoneDefinition> TowerZoneEntrance, ArenaZone, tutorialZoneDefinition;

    using ZonesByName = std::map<std::string, Shared<ZoneDefinition>>;
    const ZonesByName& ZoneDefinitionsMap() const { return zoneDefinitionsMap; }
    Shared<ZoneDefinition> GetZoneByName(const std::string& name) const; // or none
    const std::map<std::string, Shared<ZoneGroupDefinition>>& AllZonesByNameMap() const { return allZonesByNameMap; }

    const Shared<ZoneDefinition>& DefaultZone() const { return allZones.at(0)->zones.at(0); }
    const Shared<ZoneDefinition>& TutorialZoneDefinition() const { return tutorialZoneDefinition; }
    static bool CanShowZoneDifficulties() { return false; }

    static bool IsUnlocked(const ZoneDefinition& zone);
    static bool IsZoneCompleted(const ZoneDefinition& zone);
    static void CompleteZone(const ZoneDefinition& zone); // the caller saves

protected:
    void Awake() override;

private:
    ZonesByName zoneDefinitionsMap;
    std::map<std::string, Shared<ZoneGroupDefinition>> allZonesByNameMap;
};
