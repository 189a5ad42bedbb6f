// A foe in a list: its picture and name, or its shadow as long as nobody has met it.
#pragma once

#include "engine/definition.h"
#include "engine/object.h"

class Button;
class EnemyAIBase;
class Image;
class Label;

class BestiaryGridItem : public Component {
public:
    REFLECTED_TYPE(BestiaryGridItem)

    void Setup(const Shared<EnemyAIBase>& enemy, std::function<void()> onExtraInfoPanelButtonTapped);
    void RefreshView();

private:
    bool HasNews() const;

    Shared<EnemyAIBase> NPCData;
    Ref<Button> extraInfoPanelButton; // below the known view: a stranger has no page
    std::vector<Ref<Image>> enemyViewRenders;
    std::vector<Ref<Label>> npcNameLabels;
    Ref<Object> knownView, unknownView, notificationIcon;
};
