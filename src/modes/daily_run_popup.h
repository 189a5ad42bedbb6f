// Beside the CustomRunPopup of the run of the day: what only this run has. A prize, a ranking, and an end.
#pragma once

#include "engine/object.h"
#include "engine/text/texts.h"

class Button;
class Label;

class DailyRunPopup : public Component {
public:
    REFLECTED_TYPE(DailyRunPopup)

    bool isOfToday = true; // or of an earlier day, and still to be finished

    void SetupRewards(bool alreadyClaimed);
    void SetAsWaitingForNewSeedView(bool waits);

protected:
    void Start() override;
    void Update() override;

private:
    TemplateRef rewardTemplate;
    std::vector<Ref<Object>> rewardsContainers; // before a run, and during one
    std::vector<Ref<Label>> rewardsMessages;    // above them
    LocalizedText rewardsNotYetClaimedMessage, rewardsAlreadyClaimedMessage;
    LocalizedText rewardsClaimedEarlierMessage; // on the road of an earlier day, which ranks no better time
    Ref<Label> timeLeftLabel;
    std::vector<Ref<Button>> openLeaderboardButtons;
    Ref<Object> refreshingSeedView;    // while a new run is on its way ...
    std::vector<Ref<Object>> runViews; // ... in place of these
};
