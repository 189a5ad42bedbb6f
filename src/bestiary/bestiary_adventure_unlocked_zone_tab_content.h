// Who lives in an open land, by the time of day.
#pragma once

#include "core/serializable_dictionary.h"
#include "engine/definition.h"
#include "engine/object.h"

class Button;
class EnemyAIBase;
class Image;
class Label;
class RecyclingList;
class ZoneDefinition;
class ZoneGroupDefinition;

class BestiaryAdventureZoneDifficultySelectionButton : public Component {
public:
    REFLECTED_TYPE(BestiaryAdventureZoneDifficultySelectionButton)

    Shared<ZoneDefinition> BestiaryZoneDifficulty;
    Ref<Button> tabButton;

    void Setup(Shared<ZoneDefinition> zone);
    void ChangeSelectionView(bool selected) { selectedView->SetActive(selected); }

    // One for each time of day, in place of what the container held.
    static std::vector<Ref<BestiaryAdventureZoneDifficultySelectionButton>>
    ShowAll(const ZoneGroupDefinition& zoneGroup, Object& container, const char* templatePath = "Bestiary/TimeButton");

private:
    Ref<Object> selectedView, lockedViewContainer, lockIcon;
    std::vector<Ref<Image>> allZoneIcons;
};

class BestiaryAdventureUnlockedZoneTabContent : public Component {
public:
    REFLECTED_TYPE(BestiaryAdventureUnlockedZoneTabContent)

    static constexpr const char* SAVED_CURRENT_SELECTED_ZONE_DIFFICULTY_DEFINITION_KEY =
        "SavedLastSelectedDifficultyDefinitionName";

    void Setup(const Shared<ZoneGroupDefinition>& zoneGroup); // at the time of day that was looked at last

protected:
    void Awake() override;
    void OnDisable() override { page.clear(); } // whoever looks away hasn't turned the page

private:
    using ZoneNamesByGroup = SerializableDictionary<std::string, std::string>;
    static ZoneNamesByGroup SavedZoneNames();

    void ChangeDifficulty(const Shared<ZoneDefinition>& zone);
    void OnZoneDifficultyTabButtonTappedHandler(const Shared<ZoneDefinition>& zone);
    void UpdateStats();
    void PopulateNPCCollection();
    void MarkAsSeenAllEnemiesInThePage();

    Shared<ZoneGroupDefinition> zoneGroup;
    Shared<ZoneDefinition> currentBestiaryZoneDifficulty;
    std::vector<Shared<EnemyAIBase>> page; // the known ones first
    std::vector<Ref<BestiaryAdventureZoneDifficultySelectionButton>> difficultyButtons;

    Ref<Label> zoneNameLabel, zoneRunsLabel, zoneWinsLabel;
    Ref<Object> difficultySelectionContainer;
    Ref<RecyclingList> npcCollection;
};
