#include "city/tavern_ui.h"

#include "city/leaving_row.h"
#include "city/quest_ui.h"
#include "core/game_manager.h"
#include "core/save_manager.h"
#include "engine/motion/tween.h"
#include "engine/ui/scroll_view.h"
#include "quests/quest_manager.h"

REFLECTION_TYPE(TavernUI, CityFeatureUI, questsParent, noQuestLabel, questRow)

void TavernUI::Awake() {
    CityFeatureUI::Awake();
    auto& quests = QuestManager::Instance()->QuestEvents;
    quests.OnQuestActivated.Add(this, &TavernUI::OnQuestActivated);
    quests.OnQuestProgress.Add(this, &TavernUI::OnQuestProgress);
    quests.OnQuestClaimed.Add(this, &TavernUI::OnQuestClaimedHandler);
    CityBus().AddEventListener<OnTownHallUpgradedFeature>(this, &TavernUI::RefreshView);
    CityBus().AddEventListener<OnClassUnlockedEvent>(this, &TavernUI::RefreshView);
}

void TavernUI::OnPanelCloseHandler(bool forced) {
    VisitedFeatureUI::OnPanelCloseHandler(forced);
    for (auto& row : rows) {
        row->QuestDefinition->SetSeenByTheUser(true);
        row->UpdateNotificationIcon();
    }
    if (!forced) Game().saveManager->SaveGameState(); // or the dots would be back after a kill
}

void TavernUI::RefreshView() {
    StopTask(showing);
    showing = StartTask(ShowQuests()); // also while the panel is closed
}

// One after the other, so that the panel opens smoothly. Finished ones come last: there is
// something to look forward to at the end.
Task<> TavernUI::ShowQuests() {
    co_await EndOfFrame(); // the manager activates all quests anew, one by one
    // Also one that is leaving: the list would close up once it has been scrolled.
    for (auto* row : questsParent->GetAllInChildren<QuestUI>(true)) row->GetObject().Destroy();
    rows.clear();
    auto quests = QuestManager::Instance()->activeQuests;
    std::ranges::stable_sort(quests, {}, [](auto& quest) {
        return std::tuple(quest->IsCompleted(), quest->tavernPriority,
                          float(quest->CurrentProgress()) / float(quest->TargetProgress()));
    });
    noQuestLabel->SetActive(quests.empty());
    for (auto& quest : quests) {
        if (!rows.empty()) co_await NextFrame();
        auto* row = questRow.Instantiate<QuestUI>(questsParent.Get());
        row->Setup(quest);
        Tween::Scale(row, 1, 0.5f).From(0).Ease(Ease::OutElastic);
        rows.push_back(row);
    }
    co_await NextFrame(); // the list has its new height
    ScrollToNews();
}

// What the dot on the tab speaks of: what is finished stands at the end, what is new anywhere.
void TavernUI::ScrollToNews() {
    auto news = std::ranges::find_if(rows, [](auto& row) { return row->QuestDefinition->IsCompleted(); });
    if (news == rows.end())
        news = std::ranges::find_if(rows, [](auto& row) { return !row->QuestDefinition->HasBeenSeenByTheUser(); });
    auto& list = *questsParent->GetInParents<ScrollView>();
    float height = list.Content()->Size().y, room = height - list.Viewport().Size().y;
    if (news == rows.end() || room <= 0) return;
    float way = height * float(news - rows.begin()) / float(rows.size());
    list.SetVerticalPosition(std::max(1 - way / room, 0.f));
}

void TavernUI::OnPanelOpenedHandler() {
    VisitedFeatureUI::OnPanelOpenedHandler();
    ScrollToNews();
}

QuestUI* TavernUI::Find(const QuestDefinition& quest) const {
    auto found = std::ranges::find_if(rows, [&](auto& row) { return row->QuestDefinition.get() == &quest; });
    return found == rows.end() ? nullptr : found->Get();
}

void TavernUI::OnQuestProgress(const QuestDefinition& quest) {
    if (auto* row = Find(quest)) row->UpdateProgress();
}

void TavernUI::OnQuestClaimedHandler(const QuestDefinition& quest) {
    CurrentActivityTracker.ClaimedQuests.push_back(quest.QuestID());
    auto* row = Find(quest);
    if (!row) return;
    std::erase(rows, row);
    LeavingRow::Start(*row);
    noQuestLabel->SetActive(rows.empty());
}
