// A story of a foe or a class: how far it is, then the story itself and what it pays.
#pragma once

#include "engine/definition.h"
#include "engine/object.h"

class Button;
class Image;
class Label;
class LoreQuestDefinition;

class BestiaryLoreQuestItem : public Component {
public:
    REFLECTED_TYPE(BestiaryLoreQuestItem)

    // All stories of somebody, in place of what the container held. ownerName: that of the enemy's kind, or of the
    // PlayerClass.
    static void ShowAll(const std::vector<Shared<LoreQuestDefinition>>& stories, const std::string& ownerName,
                        Object& container);

    void Setup(Shared<LoreQuestDefinition> story, const std::string& ownerName, int loreIndex);
    void UpdateNotificationIcons();

protected:
    void Awake() override;

private:
    void ShowState();
    void OnClaimButtonClicked();

    Shared<LoreQuestDefinition> story;
    Ref<Image> questIcon, questProgressBar;
    Ref<Label> questDescription, rewardLabel, questProgressLabel, loreDescriptionLabel;
    Ref<Object> lockedMark, doneMark;                 // in place of its icon
    Ref<Object> lockedView, inProgressView, toldView; // below its name
    Ref<Button> claimButton;
    Ref<Object> canClaimNotificationIcon, newQuestNotificationIcon;
};
