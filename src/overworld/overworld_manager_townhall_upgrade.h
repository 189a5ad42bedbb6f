// Shows on the story map what the town hall has just opened, then goes back to the city.
#pragma once

#include "engine/definition.h"
#include "engine/motion/tween.h"
#include "engine/sound/audio_clip.h"

class BasePopUp;
class OverworldMap;
class SelectZoneButton;
class TownHallZoneUnlockScriptable;
class ZoneArea;
class ZoneGroupDefinition;

class OverworldManagerTownhallUpgrade : public Component {
public:
    REFLECTED_TYPE(OverworldManagerTownhallUpgrade)

    // What was bought is still to be shown, also after a kill.
    static void Owe(const TownHallZoneUnlockScriptable& upgrade);
    static bool IsOwed();

protected:
    void Start() override;

private:
    bool Setup(); // answers whether there is something to show
    bool OpensArea(const ZoneGroupDefinition& group) const;
    Task<> ShowWhatIsNew();
    Task<> UnlockArea();
    static void ReturnToCity();
    Tween FlyTo(const Object& place);
    void Discover() const;

    TemplateRef storyMap, towerMap;
    Ref<OverworldMap> currentMapInstance;
    Ref<Object> mapParent, cameraTransform;
    AudioClip whooshSound, discoverSound;
    Ref<SelectZoneButton> toUnlock;
    Ref<ZoneArea> area;         // that holds it
    Ref<ZoneArea> areaToUnlock; // the same when it opens as well, or none
    Shared<TownHallZoneUnlockScriptable> lastUpgrade;
};
