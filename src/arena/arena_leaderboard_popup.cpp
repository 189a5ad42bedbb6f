/*
 * Fills the league's dialogs from fetched entries and from the account's win rates. The main
 * dialog has two tabs: the statistics come straight from the account, while the ranking is fetched
 * in the background and kept for each of its two pages. A page is drawn if it is still the chosen
 * one when its answer arrives. The reward dialog reuses the statistics view for a past week, whose
 * numbers its caller hands over.
 */
#include "arena/arena_leaderboard_popup.h"

#include "app/question_popup.h"
#include "arena/arena_manager.h"
#include "arena/arena_tier_info_asset.h"
#include "classes/class_scriptable.h"
#include "core/account.h"
#include "core/game_events.h"
#include "core/live_scene.h"
#include "core/save_manager.h"
#include "engine/json.h"
#include "engine/numbers.h"
#include "engine/text/localized_label.h"
#include "engine/text/unicode.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "engine/ui/layout.h"
#include "engine/ui/scroll_view.h"
#include "modes/daily_run_reward.h"

REFLECTION_TYPE(ArenaLeaderboardItem, BaseLeaderboardItem, eloLabel, favoriteClassIcon, badgeIcon)
REFLECTION_TYPE(ArenaLeaderboardStatsItem, Component, statsCurrentBadge, statsCurrentEloLabel, statsCurrentTierLabel,
                statsCurrentWinrateLabel, statsCurrentTotalRoundsLabel, statsCurrentClassIcon,
                statsCurrentClassNameLabel, favoriteClassContainer)
REFLECTION_TYPE(ArenaLeaderboardPopup, BaseLeaderboardPopup, leaderboardItemTemplate, yourLeaderboardData, list,
                statsTab, leaderboardTab, topTenButton, backToYourLeagueButton, deleteBestStatsButton, rankedStatsView,
                statsView, buttonsTopTenContainer, playRankedsView, currentStatsItem, bestStatsItem, timeLeftLabel)
REFLECTION_TYPE(ArenaLeaderboardRewardPopup, BasePopUp, statsItem, lastShareLabel, rewardTemplate, rewardContainer,
                rewardsView)

// ---- A player

// The class that a player fights with most; none for somebody who hasn't said so.
static Shared<ClassScriptable> FavouriteClass(const LeaderboardEntry& entry) {
    // The text was sent by other players' devices. Parsing without exceptions turns an empty or
    // broken one into a value that isn't an object, and the checks after it make sure that "fc" is
    // a string before it is read.
    auto told = Json::parse(entry.metadata.value_or(""), nullptr, false);
    if (!told.is_object() || !told.contains("fc") || !told["fc"].is_string()) return nullptr;
    return ArenaManager::FindClass(told["fc"].get<std::string>());
}

void ArenaLeaderboardItem::Setup(const LeaderboardEntry& entry) {
    constexpr size_t longestName = 8;
    // Ranks count from zero, places from one. This comes before the name is cut, because the cut
    // works on the label's text.
    ShowPlayer(entry, entry.rank + 1);
    if (entry.playerName.find('#') != entry.playerName.npos)
        playerNameLabel->text = CutToUtf16Length(playerNameLabel->text, longestName);
    eloLabel->text = NumberText(entry.score);
    badgeIcon->sprite = ArenaTierInfoAsset::Of(entry.score).tierIcon;
    auto favourite = FavouriteClass(entry);
    // The rows come from a template, so the icon is switched both ways rather than just hidden.
    favoriteClassIcon->GetObject().SetActive(favourite != nullptr);
    if (favourite) favoriteClassIcon->sprite = favourite->classSelectionIcon;
}

// ---- A week

void ArenaLeaderboardStatsItem::Setup(const LeagueStats& stats, double elo) {
    auto& tier = ArenaTierInfoAsset::Of(elo);
    statsCurrentBadge->sprite = tier.tierIcon;
    LocalizedLabel::Show(*statsCurrentTierLabel, tier.Name());
    statsCurrentEloLabel->text = NumberText(elo);
    // In whole percent: 7 wins in 10 rounds give 70. Without rounds the divisor is 1, and the rate
    // 0.
    int rate = Round(100 * float(stats.wins) / float(std::max(stats.rounds, 1)));
    LocalizedLabel::Show(*statsCurrentWinrateLabel, {"Arena", "league_rate", {rate}});
    LocalizedLabel::Show(*statsCurrentTotalRoundsLabel, {"Arena", "league_rounds", {stats.rounds}});
    auto favourite = ArenaManager::FindClass(stats.favouriteClass);
    // A class that isn't known here hides its own part; tier, points and rates are still shown.
    favoriteClassContainer->SetActive(favourite != nullptr);
    if (!favourite) return;
    statsCurrentClassIcon->sprite = favourite->classSelectionIcon;
    LocalizedLabel::Show(*statsCurrentClassNameLabel, favourite->localizedClassName);
}

// ---- The league

void ArenaLeaderboardPopup::Start() {
    leaderboardTab->OnClick.Add(this, [this] { ShowTab(false); });
    statsTab->OnClick.Add(this, [this] { ShowTab(true); });
    topTenButton->OnClick.Add(this, [this] { ShowPage(true); });
    backToYourLeagueButton->OnClick.Add(this, [this] { ShowPage(false); });
    deleteBestStatsButton->OnClick.Add(this, [this] { StartTask(ForgetBestWeek()); });
    // Another week has begun: nothing here is true any more.
    if (auto* city = LiveScene::Current())
        city->GameEventSystem.AddEventListener<OnArenaEloReset>(this, &ArenaLeaderboardPopup::CloseInstant);
    StartTask(TimeLeft());
    ShowTab(false);
}

// Reads the remaining time anew each second instead of counting down, so a reset time that becomes
// known later shows up by itself. Until then it stands at zero.
Task<> ArenaLeaderboardPopup::TimeLeft() {
    for (;;) {
        auto left = TimeSpanText(ArenaLeaderboardManager::Instance()->RemainingTime(), "dd:hh:mm:ss");
        LocalizedLabel::Show(*timeLeftLabel, {"Arena", "league_left", {left}});
        co_await Seconds(1);
    }
}

void ArenaLeaderboardPopup::ShowTab(bool stats) {
    // The button of the open tab is disabled, so it can't be chosen twice.
    statsTab->SetInteractable(!stats);
    leaderboardTab->SetInteractable(stats);
    statsView->SetActive(stats);
    rankedStatsView->SetActive(!stats);
    if (stats) SetupStats();
    else ShowPage(false);
}

void ArenaLeaderboardPopup::SetupStats() {
    auto& account = Account();
    auto show = [](ArenaLeaderboardStatsItem& item, const LeagueStats& stats, double elo) {
        // A week without any class has nothing to show. Its view is hidden and Setup skipped, so
        // old numbers may remain in it unseen.
        item.GetObject().SetActive(!stats.favouriteClass.empty());
        if (!stats.favouriteClass.empty()) item.Setup(stats, elo);
    };
    show(*currentStatsItem, LeagueStats(account.currentArenaWinRateState), account.currentElo);
    show(*bestStatsItem, LeagueStats(account.bestArenaWinRateState), account.bestEloReached);
    // Both lines read what show has just set: the invitation to play stands in for a missing
    // current week, and there is a button to delete the best week while there is one.
    playRankedsView->SetActive(!currentStatsItem->GetObject().IsActive());
    deleteBestStatsButton->GetObject().SetActive(bestStatsItem->GetObject().IsActive());
}

Task<> ArenaLeaderboardPopup::ForgetBestWeek() {
    bool confirmed = co_await Ask("ConfirmDeleteBestArenaStatsPopup");
    if (!confirmed) co_return;
    // Ten is also what the league gives to somebody who joins. ResetArenaElo takes over a week
    // that ends above this value, so the next one with more than ten becomes the best again.
    Account().bestEloReached = 10;
    Account().bestArenaWinRateState.Clear();
    Game().saveManager->SaveGameState();
    // The cleared week has no favourite class, so this hides its view and the delete button.
    SetupStats();
}

// ---- The ranking

void ArenaLeaderboardPopup::ShowPage(bool topTen) {
    // Set before the task starts, since the task compares it with its own page once the answer is
    // there.
    showsTopTen = topTen;
    topTenButton->GetObject().SetActive(!topTen);
    backToYourLeagueButton->GetObject().SetActive(topTen);
    StartTask(SetupLeaderboardData(topTen));
}

Task<> ArenaLeaderboardPopup::SetupLeaderboardData(bool topTen) {
    // One store for each page, so going back and forth doesn't ask the league again. The reference
    // points into the dialog and is filled after the wait.
    auto& known = topTen ? playersTopTenFetchStatus : playersFetchStatus;
    if (!known) {
        SetAsUpdatingView();
        buttonsTopTenContainer->SetActive(false);
        yourLeaderboardData->GetObject().SetActive(false);
        known = co_await ArenaLeaderboardManager::GetPlayersInLeaderboard(topTen);
    }
    if (showsTopTen == topTen) ShowPlayers(*known); // else the player looks at the other page by now
}

void ArenaLeaderboardPopup::ShowPlayers(const ArenaLeaderboardFetchData& data) {
    constexpr int nearTheTop = 10;
    leaderboardItemsContainer->DestroyChildren();
    auto& players = data.PlayersData;
    auto own = std::ranges::find_if(players, &BaseLeaderboardItem::IsSelf);
    // There is an own entry, but it isn't among those listed, as on the top ten page for somebody
    // in place 40. After a failed fetch there is none, so the row stays hidden.
    bool isFurtherDown = data.PlayerData && own == players.end();
    yourLeaderboardData->GetObject().SetActive(isFurtherDown);
    if (isFurtherDown) yourLeaderboardData->Setup(*data.PlayerData);
    buttonsTopTenContainer->SetActive(!players.empty() && (own == players.end() || own->rank > nearTheTop));
    // Comes after the old rows and the own row have been dealt with, so the error view doesn't
    // stand among them.
    if (!data.FetchSucceeded) return SetAsCouldntFetchView();

    SetAsContentView(!players.empty());
    for (auto& player : players)
        leaderboardItemTemplate.Instantiate<ArenaLeaderboardItem>(leaderboardItemsContainer.Get())->Setup(player);
    // The new rows need their layout before scrolling, because the position is relative to the
    // height of the content.
    LayoutGroup::Rebuild(*leaderboardItemsContainer);
    // The share of the way down: third of ten is 2 / 9, about 0.22, which gives a scroll position
    // of 0.78, where 1 is the top. A single row would divide by zero without the lower limit of 1.
    float place = own == players.end() ? 0 : float(own - players.begin()) / std::max(float(players.size()) - 1, 1.f);
    list->SetVerticalPosition(1 - place);
}

// ---- A week that is over

void ArenaLeaderboardRewardPopup::Setup(const LeagueStats& stats, double elo, float lastShare) {
    // Uses the values passed in and not the account's, which by now may belong to the new week.
    statsItem->Setup(stats, elo);
    lastShareLabel->GetObject().SetActive(lastShare > 0);
    LocalizedLabel::Show(*lastShareLabel, {"Arena", "league_last_run", {lastShare}});
    // The rewards follow from the tier of the week's final points; a tier without gold and
    // resources hides their whole section.
    auto& rewards = ArenaTierInfoAsset::Of(elo).rewards;
    rewardsView->SetActive(rewards.gold > 0 || !rewards.resources.empty());
    DailyRunReward::ShowAll(rewards.resources, int(rewards.gold), false, rewardTemplate, *rewardContainer);
}
