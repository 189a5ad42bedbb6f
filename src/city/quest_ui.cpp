/*
 * Shows one quest with its progress and reward, and lets the player collect it. Setup stores the
 * quest and fills in what stays the same; UpdateProgress does the rest and can be called again
 * whenever the quest has moved on. A claim goes to QuestManager, and this row then reads from the
 * quest whether it succeeded.
 */
#include "city/quest_ui.h"

#include "city/city_manager.h"
#include "city/city_ui.h"
#include "classes/class_scriptable.h"
#include "core/game_manager.h"
#include "cosmetics/player_skin_item_manager.h"
#include "cosmetics/player_view_loader.h"
#include "cosmetics/skin_icon.h"
#include "engine/text/localized_label.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "gifts/gift_popup.h"
#include "quests/quest_manager.h"

REFLECTION_TYPE(QuestUI, Component, icon, progressFill, title, description, progressText, notificationIcon, done,
                goldBadge, heroBadge, goldLabel, heroLabel, prizeLabel, hero, skin, claimButton)

void QuestUI::Setup(Shared<::QuestDefinition> quest) {
    QuestDefinition = std::move(quest);
    icon->sprite = QuestDefinition->image;
    LocalizedLabel::Show(*title, QuestDefinition->Title());
    claimButton->OnClick.Add(this, &QuestUI::OnClaimPressed);
    UpdateProgress();
}

void QuestUI::ShowReward(const QuestReward* reward) {
    // At most one kind is expected to match. The casts also accept a null reward, and all give
    // null then.
    auto* newClass = dynamic_cast<const QuestClassUnlockReward*>(reward);
    auto* newSkin = dynamic_cast<const QuestStylistReward*>(reward);
    auto* coins = dynamic_cast<const QuestCoinsReward*>(reward);
    bool isDone = QuestDefinition->IsCompleted();
    // Gold is the fallback: it is shown for whatever is neither a class nor a skin.
    goldBadge->SetActive(!newClass && !newSkin && !isDone);
    heroBadge->SetActive((newClass || newSkin) && !isDone); // a finished one needs the room for its button
    prizeLabel->GetObject().SetActive(isDone);
    auto amount = std::to_string(coins ? coins->goldToAdd : 0);
    goldLabel->text = amount;
    // Written as coins first; the end of this method replaces it when the reward has a name.
    prizeLabel->text = "<sprite name=coin> " + amount;
    LocalizedText name;
    if (newClass) {
        auto& playerClass = *Game().GetDeravClass(newClass->unlocks);
        hero->LoadView(std::string(NameOf(playerClass.Class)));
        name = playerClass.localizedClassName;
    }
    // Hidden for other rewards, since this method may run many times on the same row.
    skin->GetObject().SetActive(newSkin);
    if (newSkin)
        if (auto* item = PlayerSkinItemManager::Instance()->GetSkinById(newSkin->styleItemID)) {
            skin->Show(*item);
            name = item->Name();
        }
    // Coins have no name, so their amounts stay in the labels.
    if (!name) return;
    for (auto& label : {heroLabel, prizeLabel}) LocalizedLabel::Show(*label, name);
}

void QuestUI::UpdateProgress() {
    bool isDone = QuestDefinition->IsCompleted();
    done->SetActive(isDone);
    claimButton->GetObject().SetActive(isDone);
    LocalizedLabel::Show(*description, QuestDefinition->Description());
    ShowReward(QuestDefinition->Reward());
    UpdateNotificationIcon();
    int now = QuestDefinition->CurrentProgress(), target = QuestDefinition->TargetProgress();
    // Divided as floats, since 3 / 10 in whole numbers would leave the bar at 0 instead of 0.3.
    // The target must be above zero.
    progressFill->fillAmount = float(now) / float(target);
    progressText->text = std::to_string(now) + " / " + std::to_string(target);
}

void QuestUI::UpdateNotificationIcon() {
    auto& quest = *QuestDefinition;
    // Here a completed quest shows the dot until it is claimed, even if it has been seen.
    notificationIcon->SetActive(!quest.WasClaimed() && (!quest.HasBeenSeenByTheUser() || quest.IsCompleted()));
}

void QuestUI::OnClaimPressed() {
    QuestManager::Instance()->ClaimQuest(*QuestDefinition);
    // The claim can be refused. Then the button stays usable and no coins fly.
    if (!QuestDefinition->WasClaimed()) return;
    // Keeps a second tap from claiming again while the row is still there.
    claimButton->SetInteractable(false);
    UpdateNotificationIcon();
    // Other rewards have no amount to send to the gold counter.
    if (auto* coins = dynamic_cast<const QuestCoinsReward*>(QuestDefinition->Reward()))
        CityManager::Instance()->UI().FlyToGold(GiftPopup::SourceOr(*claimButton->GetObject().GetRect()),
                                                float(coins->goldToAdd));
}
