// A ranking of players: their rows, or why there are none. What a row tells is up to the game it belongs to.
#pragma once

#include "app/base_pop_up.h"
#include "engine/task.h"
#include "platform/leaderboards.h"

class Image;
class Label;
class ReportButton;

class BaseLeaderboardPopup : public BasePopUp {
public:
    REFLECTED(BaseLeaderboardPopup)

    virtual void SetAsUpdatingView() { Show(updatingView); }
    virtual void SetAsCouldntFetchView() { Show(couldntFetchView); }

protected:
    void Awake() override;
    void SetAsContentView(bool hasRows) { Show(hasRows ? contentView : noDataView); }

    Ref<Object> leaderboardItemsContainer;

private:
    void Show(const Ref<Object>& view);

    Ref<Object> updatingView, contentView, noDataView, couldntFetchView;
};

// One player in it.
class BaseLeaderboardItem : public Component {
public:
    REFLECTED(BaseLeaderboardItem)

    static bool IsSelf(const LeaderboardEntry& entry);
    static std::string NameWithoutSuffix(const std::string& playerName); // that the service gives it

protected:
    void ShowPlayer(const LeaderboardEntry& entry, int position); // from 1 on

    Ref<Label> playerNameLabel;

private:
    Ref<Label> positionNumberLabel;
    Ref<Image> crownIcon;                              // of the first three
    Ref<Image> background;                             // two shades, by turns
    Ref<Object> selfPlayerLabel, selfPlayerBackground; // of the player's own row ...
    Ref<ReportButton> reportButton;                    // ... and of all others
};

// Gold, silver and bronze; hidden beyond the third place.
void ShowCrown(Image& crown, int position);
