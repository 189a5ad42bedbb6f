// The dialogs of the weekly league: its ranking, what the player has made of the week, and what a past one has earned.
#pragma once

#include "arena/arena_leaderboard_manager.h"
#include "modes/base_leaderboard_popup.h"

class Button;
class ScrollView;

class ArenaLeaderboardItem : public BaseLeaderboardItem {
public:
    REFLECTED_TYPE(ArenaLeaderboardItem)

    void Setup(const LeaderboardEntry& entry);

private:
    Ref<Label> eloLabel;
    Ref<Image> favoriteClassIcon, badgeIcon;
};

// A week: the bowl, the points, and the rounds.
class ArenaLeaderboardStatsItem : public Component {
public:
    REFLECTED_TYPE(ArenaLeaderboardStatsItem)

    void Setup(const LeagueStats& stats, double elo);

private:
    Ref<Image> statsCurrentBadge, statsCurrentClassIcon;
    Ref<Label> statsCurrentEloLabel, statsCurrentTierLabel, statsCurrentWinrateLabel, statsCurrentTotalRoundsLabel,
        statsCurrentClassNameLabel;
    Ref<Object> favoriteClassContainer;
};

class ArenaLeaderboardPopup : public BaseLeaderboardPopup {
public:
    REFLECTED_TYPE(ArenaLeaderboardPopup)

protected:
    void Start() override;

private:
    void ShowTab(bool stats);
    void SetupStats();
    void ShowPage(bool topTen);
    Task<> SetupLeaderboardData(bool topTen);
    void ShowPlayers(const ArenaLeaderboardFetchData& data);
    Task<> TimeLeft();
    Task<> ForgetBestWeek();

    TemplateRef leaderboardItemTemplate;
    Ref<ArenaLeaderboardItem> yourLeaderboardData; // below the others when the player isn't among them
    Ref<ScrollView> list;
    Ref<Button> statsTab, leaderboardTab, topTenButton, backToYourLeagueButton, deleteBestStatsButton;
    Ref<Object> rankedStatsView, statsView, buttonsTopTenContainer;
    Ref<Object> playRankedsView; // instead of a week without a round
    Ref<ArenaLeaderboardStatsItem> currentStatsItem, bestStatsItem;
    Ref<Label> timeLeftLabel;

    bool showsTopTen = false;
    std::optional<ArenaLeaderboardFetchData> playersTopTenFetchStatus, playersFetchStatus; // asked for once
};

class ArenaLeaderboardRewardPopup : public BasePopUp {
public:
    REFLECTED_TYPE(ArenaLeaderboardRewardPopup)

    // Shows only: the gifts come from the league. lastShare: gold for a run that the week's end has ended.
    void Setup(const LeagueStats& stats, double elo, float lastShare);

private:
    Ref<ArenaLeaderboardStatsItem> statsItem;
    Ref<Label> lastShareLabel;
    TemplateRef rewardTemplate;
    Ref<Object> rewardContainer, rewardsView;
};
