// A quest on the tavern's list: how far it is, what it pays, and where that is collected.
#pragma once

#include "engine/definition.h"
#include "engine/object.h"

class Button;
class Image;
class Label;
class PlayerViewLoader;
class SkinIcon;
class QuestDefinition;
class QuestReward;

class QuestUI : public Component {
public:
    REFLECTED_TYPE(QuestUI)

    Shared<::QuestDefinition> QuestDefinition;

    void Setup(Shared<::QuestDefinition> quest);
    void UpdateProgress(); // one that is finished now can be collected at once
    void UpdateNotificationIcon();

private:
    void ShowReward(const QuestReward* reward);
    void OnClaimPressed();

    Ref<Image> icon, progressFill;
    Ref<Label> title, description, progressText;
    Ref<Object> notificationIcon, done;
    Ref<Object> goldBadge, heroBadge; // what it pays: one of them is shown
    Ref<Label> goldLabel, heroLabel;
    Ref<Label> prizeLabel; // the same in words, above the button of a finished one
    Ref<PlayerViewLoader> hero;
    Ref<SkinIcon> skin;
    Ref<Button> claimButton;
};
