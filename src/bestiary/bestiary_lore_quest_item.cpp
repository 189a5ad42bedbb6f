/*
 * Shows the stories of one owner, each with its progress, its reward and its text. ShowAll makes
 * an item for each story and passes its place in the list, which picks the text. ShowState then
 * chooses between locked, in progress and told, and runs again after a claim, while the two marks
 * are also worked out anew when a main tab is asked for.
 */
#include "bestiary/bestiary_lore_quest_item.h"

#include "bestiary/bestiary_events.h"
#include "bestiary/lore_quests.h"
#include "engine/text/letter_case.h"
#include "engine/text/localized_label.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"

REFLECTION_TYPE(BestiaryLoreQuestItem, Component, questIcon, questProgressBar, questDescription, rewardLabel,
                questProgressLabel, loreDescriptionLabel, lockedMark, doneMark, lockedView, inProgressView, toldView,
                claimButton, canClaimNotificationIcon, newQuestNotificationIcon)

void BestiaryLoreQuestItem::ShowAll(const LoreQuests& stories, const std::string& ownerName, Object& container) {
    container.DestroyChildren();
    for (size_t i = 0; i < stories.size(); i++)
        Object::Instantiate<BestiaryLoreQuestItem>("Bestiary/Story", &container)->Setup(stories[i], ownerName, int(i));
}

void BestiaryLoreQuestItem::Awake() {
    claimButton->OnClick.Add(this, &BestiaryLoreQuestItem::OnClaimButtonClicked);
    CityBus().AddEventListener<OnBestiaryOpenMainTabRequestEvent>(this,
                                                                  &BestiaryLoreQuestItem::UpdateNotificationIcons);
}

void BestiaryLoreQuestItem::Setup(Shared<LoreQuestDefinition> newStory, const std::string& ownerName, int loreIndex) {
    story = std::move(newStory);
    questIcon->sprite = story->questIcon;
    LocalizedLabel::Show(*questDescription, story->Description());
    // A reward of another kind gives null here, and the label shows 0.
    auto* coins = dynamic_cast<const QuestCoinsReward*>(story->Reward());
    rewardLabel->text = "<sprite name=coin> " + std::to_string(coins ? coins->goldToAdd : 0);
    // Converted before the division: 3 of 10 fills 0.3, where whole numbers would give 0.
    questProgressBar->fillAmount = float(story->CurrentProgress()) / float(story->TargetProgress());
    questProgressLabel->text =
        std::to_string(story->CurrentProgress()) + " / " + std::to_string(story->TargetProgress());

    // The first story has no number and the second ends in 2: an owner "Wolf" gives "lore_wolf" at
    // index 0 and "lore_wolf_2" at index 1.
    auto key = "lore_" + LowerCase(ownerName) + (loreIndex > 0 ? "_" + std::to_string(loreIndex + 1) : "");
    LocalizedLabel::Show(*loreDescriptionLabel, {"Bestiary", key, {}});
    ShowState();
    UpdateNotificationIcons();
}

void BestiaryLoreQuestItem::ShowState() {
    // A claimed story is never locked, whatever its requirements say now.
    bool isClaimed = story->WasClaimed(), isLocked = !isClaimed && !story->CanBeActivated();
    bool isTold = !isLocked && story->IsCompleted();
    lockedView->SetActive(isLocked);
    inProgressView->SetActive(!isLocked && !isTold);
    toldView->SetActive(isTold);
    lockedMark->SetActive(isLocked);
    doneMark->SetActive(isTold);
    questIcon->GetObject().SetActive(!isLocked && !isTold);
    // Once claimed, a completed story stays told and only loses its button.
    claimButton->GetObject().SetActive(isTold && !isClaimed);
}

void BestiaryLoreQuestItem::UpdateNotificationIcons() {
    // Awake already listens to the bus, so the event can come before Setup has given a story.
    if (!story) return;
    canClaimNotificationIcon->SetActive(story->IsCompleted() && !story->WasClaimed());
    newQuestNotificationIcon->SetActive(!story->HasBeenSeenByTheUser());
}

void BestiaryLoreQuestItem::OnClaimButtonClicked() {
    story->Claim();
    ShowState();
    UpdateNotificationIcons();
}
