// The leaderboard of the daily run, and the prizes of its first places.
#pragma once

#include "modes/base_leaderboard_popup.h"

struct LeaderboardRunRewards;

class DailyRunLeaderboardItem : public BaseLeaderboardItem {
public:
    REFLECTED_TYPE(DailyRunLeaderboardItem)

    void Setup(const LeaderboardEntry& entry, int position);

private:
    Ref<Label> timerLabel;
};

// A place of the podium.
class DailyRunLeaderboardItemShowcase : public Component {
public:
    REFLECTED_TYPE(DailyRunLeaderboardItemShowcase)

    void Setup(int position, const LeaderboardRunRewards& rewards);

private:
    Ref<Label> positionNumberLabel;
    Ref<Image> crownIcon;
    Ref<Object> rewardsContainer;
    TemplateRef rewardTemplate;
};

class DailyRunLeaderboardPopup : public BaseLeaderboardPopup {
public:
    REFLECTED_TYPE(DailyRunLeaderboardPopup)

    void Setup(const std::string& seed, const std::vector<LeaderboardRunRewards>& rewards); // and asks who is on it

private:
    void ShowPrizes(const std::vector<LeaderboardRunRewards>& rewards);
    Task<> GetPlayersInLeaderboard();
    void ShowPlayers(const std::vector<LeaderboardEntry>& players, const std::optional<LeaderboardEntry>& own);

    TemplateRef itemTemplate, showcaseTemplate;
    Ref<Object> prizes, itemsShowcaseContainer;
    Ref<Label> seedLabel;
    Ref<DailyRunLeaderboardItem> yourLeaderboardData; // below the others when the player isn't among them
};
