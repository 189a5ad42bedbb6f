/*
 * Shows the ranking of the daily run together with the prizes for its first places. Setup fills
 * what is known at once, the seed and the podium, then puts up the updating view and starts a task
 * that asks the platform for the best times and the player's own entry. When the answers are in,
 * ShowPlayers builds the rows; if nothing could be fetched, an error view takes their place.
 */
#include "modes/daily_run_leaderboard_popup.h"

#include "engine/log.h"
#include "engine/motion/tween.h"
#include "engine/text/localized_label.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "engine/ui/layout.h"
#include "modes/daily_run_manager.h"
#include "modes/daily_run_reward.h"
#include "platform/platform.h"

REFLECTION_TYPE(DailyRunLeaderboardItem, BaseLeaderboardItem, timerLabel)
REFLECTION_TYPE(DailyRunLeaderboardItemShowcase, Component, positionNumberLabel, crownIcon, rewardsContainer,
                rewardTemplate)
REFLECTION_TYPE(DailyRunLeaderboardPopup, BaseLeaderboardPopup, itemTemplate, showcaseTemplate, itemsShowcaseContainer,
                prizes, seedLabel, yourLeaderboardData)

void DailyRunLeaderboardItem::Setup(const LeaderboardEntry& entry, int position) {
    ShowPlayer(entry, position);
    // The score is a time in milliseconds, as DailyRunManager submits it: 3725000 is shown as
    // 01:02:05.
    auto time = std::chrono::duration<double, std::milli>(entry.score);
    timerLabel->text = TimeSpanText(std::chrono::duration_cast<TimeSpan>(time), "hh:mm:ss");
}

void DailyRunLeaderboardItemShowcase::Setup(int position, const LeaderboardRunRewards& rewards) {
    positionNumberLabel->text = std::to_string(position);
    ShowCrown(*crownIcon, position);
    DailyRunReward::ShowAll(rewards.Rewards, rewards.GoldReward, false, rewardTemplate, *rewardsContainer);
}

void DailyRunLeaderboardPopup::Setup(const std::string& seed, const std::vector<LeaderboardRunRewards>& rewards) {
    seedLabel->GetObject().SetActive(!seed.empty());
    LocalizedLabel::Show(*seedLabel, {"Popups", "ranking_seed", {seed}});
    // Stays hidden until the answer tells whether the player needs a row of his own.
    yourLeaderboardData->GetObject().SetActive(false);
    if (Platform::Get().leaderboards->IsLocal()) prizes->SetActive(false); // nobody would pay them
    else ShowPrizes(rewards);
    SetAsUpdatingView();
    StartTask(GetPlayersInLeaderboard());
}

void DailyRunLeaderboardPopup::ShowPrizes(const std::vector<LeaderboardRunRewards>& rewards) {
    for (size_t i = 0; i < rewards.size(); i++) {
        auto* place = showcaseTemplate.Instantiate(itemsShowcaseContainer.Get());
        place->Need<DailyRunLeaderboardItemShowcase>().Setup(int(i) + 1, rewards[i]);
        if (i == 0) place->Need<LayoutElement>().preferredSize.y *= 1.2f; // the winner stands highest ...
        // With three prizes the row reads 2, 1, 3 from its start, since only the second place
        // moves to the front.
        if (i == 1) place->SetAsFirst();                                  // ... and in the middle
    }
}

Task<> DailyRunLeaderboardPopup::GetPlayersInLeaderboard() {
    constexpr int shown = 25;
    constexpr auto board = DailyRunManager::DAILY_RUN_LEADERBOARD_ID;
    auto& leaderboards = *Platform::Get().leaderboards;
    std::vector<LeaderboardEntry> players;
    std::optional<LeaderboardEntry> own;
    try {
        // This list is assigned before the second request starts, so when OwnEntry fails the rows
        // can still be shown, just without a place for the player.
        players = co_await leaderboards.TopScores(board, shown);
        own = co_await leaderboards.OwnEntry(board);
    } catch (const ServiceError& error) {
        // Not found: the player has no time of today yet.
        if (players.empty() && error.Failure() != ServiceFailure::NotFound) {
            Log::Info(std::string("Error fetching daily run leaderboard: ") + error.what());
            SetAsCouldntFetchView();
            co_return;
        }
    }
    ShowPlayers(players, own);
}

void DailyRunLeaderboardPopup::ShowPlayers(const std::vector<LeaderboardEntry>& players,
                                           const std::optional<LeaderboardEntry>& own) {
    // An empty but successful answer arrives here too and switches to the view without content.
    SetAsContentView(!players.empty());
    for (size_t i = 0; i < players.size(); i++) {
        auto* row = itemTemplate.Instantiate(leaderboardItemsContainer.Get());
        row->Need<DailyRunLeaderboardItem>().Setup(players[i], int(i) + 1);
        // Rows pop up one after another: the first at once, the 25th after 24 * 0.05 = 1.2
        // seconds.
        Tween::Scale(row, 1, 0.2f).From(0).Delay(float(i) * 0.05f).Ease(Ease::OutBack);
    }
    bool isFurtherDown = own && std::none_of(players.begin(), players.end(), &BaseLeaderboardItem::IsSelf);
    yourLeaderboardData->GetObject().SetActive(isFurtherDown);
    // The rank counts from zero, so rank 30 is written as place 31.
    if (isFurtherDown) yourLeaderboardData->Setup(*own, own->rank + 1);
}
