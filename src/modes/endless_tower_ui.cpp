/*
 * Shows one champion of the account at a time, with how far its climb has come, or the hall of
 * fame in its place. OpenView switches between the two, while browsing and deleting change the
 * account's selected index and redraw through RefreshChampion. The panel keeps no champion of its
 * own: it looks him up through that index and announces him on the city bus. Starting a climb is
 * left to those who listen to OnBeginTowerClickedHandler.
 */
#include "modes/endless_tower_ui.h"

#include "app/localize_smart_text.h"
#include "app/question_popup.h"
#include "core/account.h"
#include "core/save_manager.h"
#include "engine/text/localized_label.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "modes/champion_view.h"
#include "modes/hall_of_fame_ui.h"
#include "run/run.h"
#include "zones/tower_manager.h"
#include "zones/zone_definition.h"

REFLECTION_TYPE(EndlessTowerUI, CityFeatureUI, towerToggleView, hallOfFameToggleView, towerView,
                championsAvailableContainer, noChampionsAvailableContainer, hallOfFameUI, champion, beginTowerButton,
                deleteChampionButton, nextChampionButton, prevChampionButton, championNumberLabel, climb, notBegun,
                floorLabel, resetsLabel, difficultyLabel, difficultyIcon, difficultyNames)

void EndlessTowerUI::Awake() {
    VisitedFeatureUI::Awake();
    towerToggleView->OnClick.Add(this, &EndlessTowerUI::OpenTowerView);
    hallOfFameToggleView->OnClick.Add(this, &EndlessTowerUI::OpenHallOfFameView);
    nextChampionButton->OnClick.Add(this, &EndlessTowerUI::PreviewNextChampion);
    prevChampionButton->OnClick.Add(this, &EndlessTowerUI::PreviewPrevChampion);
    deleteChampionButton->OnClick.Add(this, &EndlessTowerUI::OnDeleteRequest);
    beginTowerButton->OnClick.Add(this, &EndlessTowerUI::OnBeginTower);
}

void EndlessTowerUI::Start() {
    CityBus().Dispatch(OnEndlessTowerInitializedEvent{{}, this});
    OpenView(false);
}

// ---- The two views

void EndlessTowerUI::OpenTowerView() {
    Log("Check Tower View");
    OpenView(false);
}
void EndlessTowerUI::OpenHallOfFameView() {
    Log("Check Hall of Fame");
    OpenView(true);
}

void EndlessTowerUI::OpenView(bool isHallOfFame) {
    towerView->SetActive(!isHallOfFame);
    hallOfFameUI->GetObject().SetActive(isHallOfFame);
    towerToggleView->SetInteractable(isHallOfFame);
    hallOfFameToggleView->SetInteractable(!isHallOfFame);
    if (!isHallOfFame) return RefreshChampion();
    hallOfFameUI->Setup();
    championNumberLabel->GetObject().Parent()->SetActive(false);
    // Null tells listeners that no champion is on show while the hall is open; RefreshChampion
    // sends the real one on the way back.
    CityBus().Dispatch(OnSelectedTowerStateChangedEvent{{}, nullptr});
}

// ---- The champion on show

TowerState* EndlessTowerUI::CurrentSelectedTowerState() const {
    // The pointer leads into the account's vector and is good only until that changes. An index
    // out of range falls back to the first champion without being corrected: with 3 towers, 5 or
    // -1 gives tower 0.
    auto& towers = Account().AllTowerStates;
    int index = Account().LastTowerStateSelectedIndex;
    if (towers.empty()) return nullptr;
    return &towers[index >= 0 && index < int(towers.size()) ? size_t(index) : 0];
}

void EndlessTowerUI::RefreshChampion() {
    auto& towers = Account().AllTowerStates;
    auto* tower = CurrentSelectedTowerState();
    championsAvailableContainer->SetActive(tower);
    noChampionsAvailableContainer->SetActive(!tower);
    // Sent before the early return, so an account without champions is announced too, as null.
    CityBus().Dispatch(OnSelectedTowerStateChangedEvent{{}, tower});
    bool areMany = towers.size() > 1;
    championNumberLabel->GetObject().Parent()->SetActive(areMany);
    if (!tower) return;
    nextChampionButton->GetObject().SetActive(areMany);
    prevChampionButton->GetObject().SetActive(areMany);
    // The position comes from the pointer, not from the saved index, so it is right after the
    // fallback too: the second of 3 shows 2/3.
    championNumberLabel->text = std::to_string(tower - towers.data() + 1) + "/" + std::to_string(towers.size());
    champion->Show(*tower->Champion);
    UpdateDifficulty(*tower);
}

void EndlessTowerUI::UpdateDifficulty(const TowerState& towerState) {
    climb->SetActive(towerState.Initialized);
    notBegun->SetActive(!towerState.Initialized);
    if (!towerState.Initialized) return;
    auto& zones = TowerManager::Instance()->allTowerZonesByDifficulty;
    // A level beyond the list takes the nearest zone: with 5 zones, 7 becomes 4. There must be at
    // least one zone, and a name for each, since at() throws otherwise.
    auto difficulty = size_t(std::clamp(towerState.TowerDifficultyLevel, 0, int(zones.size()) - 1));
    floorLabel->Setup(towerState.CurrentFloor);
    difficultyIcon->sprite = zones[difficulty]->zoneDifficultyIcon;
    LocalizedLabel::Show(*difficultyLabel, difficultyNames.at(difficulty));
    resetsLabel->GetObject().Parent()->SetActive(towerState.TotalResets > 0);
    resetsLabel->Setup(towerState.TotalResets);
}

void EndlessTowerUI::PreviewNextChampion() {
    Log("Preview Next Champion Request");
    Browse(1);
}
void EndlessTowerUI::PreviewPrevChampion() {
    Log("Preview Prev Champion Request");
    Browse(-1);
}

void EndlessTowerUI::Browse(int step) {
    auto& towers = Account().AllTowerStates;
    int count = int(towers.size());
    int index = int(CurrentSelectedTowerState() - towers.data());
    // Adding count keeps the remainder from going negative: of 3, stepping back from 0 gives (0 -
    // 1 + 3) % 3 = 2, and on from 2 gives 0. Count divides, so there must be a champion.
    Account().LastTowerStateSelectedIndex = (index + step + count) % count;
    RefreshChampion();
}

// ---- What becomes of him

void EndlessTowerUI::OnDeleteRequest() {
    Log("Delete Champion Request");
    StartTask(DeleteCurrentChampion());
}

Task<> EndlessTowerUI::DeleteCurrentChampion() {
    // All that is needed later is taken before the question, because the vector behind tower may
    // change while it is open.
    auto* tower = CurrentSelectedTowerState();
    auto leaving = tower ? tower->Champion : nullptr;
    bool neverClimbed = tower && !tower->Initialized;
    bool sure = co_await Ask("ConfirmDeleteChampionPopup");
    if (!sure || !leaving) co_return;
    if (neverClimbed) leaving->zoneLevel = "Not Selected"; // else it would be the land that he won
    Account().LastTowerStateSelectedIndex = 0;
    Run::GiveUp(leaving, "Champion deleted by User");
    RefreshChampion();
}

void EndlessTowerUI::OnBeginTower() {
    // Locked before the event goes out, so that a second tap can't ask for the climb again.
    beginTowerButton->SetInteractable(false);
    Log("Start Tower Run");
    OnBeginTowerClickedHandler.Raise();
}
