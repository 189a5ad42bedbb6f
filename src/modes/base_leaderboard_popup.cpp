/*
 * Switches a ranking popup between its four views and fills the parts that its rows have in
 * common. Show is the one place that changes the views, so at most one is visible. A row looks
 * different when its entry belongs to the player on this device.
 */
#include "modes/base_leaderboard_popup.h"

#include "engine/palette.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "platform/platform.h"
#include "services/report_button.h"

REFLECTION(BaseLeaderboardPopup, BasePopUp, leaderboardItemsContainer, updatingView, contentView, noDataView,
           couldntFetchView)
REFLECTION(BaseLeaderboardItem, Component, positionNumberLabel, playerNameLabel, crownIcon, background, selfPlayerLabel,
           selfPlayerBackground, reportButton)

void BaseLeaderboardPopup::Awake() {
    BasePopUp::Awake();
    // No view matches null, so all are hidden until a subclass or caller picks one.
    Show(nullptr);
}

void BaseLeaderboardPopup::Show(const Ref<Object>& view) {
    for (auto& each : {updatingView, contentView, noDataView, couldntFetchView}) each->SetActive(each == view);
}

bool BaseLeaderboardItem::IsSelf(const LeaderboardEntry& entry) {
    return entry.playerId == Platform::Get().accounts->PlayerId();
}

std::string BaseLeaderboardItem::NameWithoutSuffix(const std::string& playerName) {
    // Cuts at the last '#': "A#b#77" becomes "A#b". Without one, rfind returns npos and substr
    // keeps the whole name.
    return playerName.substr(0, playerName.rfind('#'));
}

void BaseLeaderboardItem::ShowPlayer(const LeaderboardEntry& entry, int position) {
    bool isSelf = IsSelf(entry);
    positionNumberLabel->text = std::to_string(position);
    playerNameLabel->text = NameWithoutSuffix(entry.playerName);
    ShowCrown(*crownIcon, position);
    // Odd positions get the default colour, even ones the shade.
    background->color = position % 2 ? Color() : Palette::Get("PaperShade");
    background->GetObject().SetActive(!isSelf);
    selfPlayerBackground->SetActive(isSelf);
    selfPlayerLabel->SetActive(isSelf);
    reportButton->GetObject().SetActive(!isSelf);
    auto& accounts = *Platform::Get().accounts;
    // The report gets the full names, suffix included, unlike the label.
    reportButton->Setup(accounts.PlayerId(), entry.playerId, accounts.PlayerName(), entry.playerName);
}

// Positions start at 1, since position - 1 is the index: 3 takes the last metal, 4 hides the
// crown, and 0 would read before the array.
void ShowCrown(Image& crown, int position) {
    constexpr const char* metals[]{"FirstPlace", "SecondPlace", "ThirdPlace"};
    bool hasOne = position <= int(std::size(metals));
    crown.GetObject().SetActive(hasOne);
    if (hasOne) crown.color = Palette::Get(metals[position - 1]);
}
