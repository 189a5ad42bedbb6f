// The page of a foe: how strong it is in a land, what it carries, and its stories.
#pragma once

#include "engine/definition.h"
#include "engine/object.h"

class BestiaryNPCLevelInfoItem;
class Button;
class EnemyAIBase;
class Image;
class Label;
class ZoneDefinition;

class BestiaryAdventureExtraInfoPanel : public Component {
public:
    REFLECTED_TYPE(BestiaryAdventureExtraInfoPanel)

    void Open(const std::string& zoneGroupName, const std::string& npcID, Shared<ZoneDefinition> from);

protected:
    void Awake() override;

private:
    void RefreshView();
    void PopulateBestiaryLoreQuests();

    Shared<EnemyAIBase> NPCData;
    std::string ZoneGroupName;
    Shared<ZoneDefinition> zoneDefinition;

    Ref<Button> backButton;
    Ref<Image> npcRender, zoneIcon, zoneDificultyIcon;
    Ref<Label> npcNameLabel, npcKillsLabel, zoneNameLabel;
    Ref<Label> hintLabel; // how to beat it
    Ref<BestiaryNPCLevelInfoItem> npcInfo;
    Ref<Object> difficultyButtonsContainer, storiesTitle, loreQuestsContainer;
};
