// The row of a land's zones, from morning to midnight, over the bar of lands.
#pragma once

#include "overworld/overworld_difficulty_button_ui.h"

class SelectZoneButton;

class OverworldDifficultyUI : public Component {
public:
    REFLECTED_TYPE(OverworldDifficultyUI)

    void Setup(const std::vector<Ref<SelectZoneButton>>& list); // the zones of the land under the camera

protected:
    void Start() override;

private:
    void OnDifficultSelect(size_t index);
    void OnDifficultSelect(SelectZoneButton& button);
    void OnButtonPress(const ZoneDefinition& zone, SelectZoneButton& button); // on the map
    bool Mark(SelectZoneButton& button); // answers whether another one was marked before
    void HideInfo();

    std::vector<Ref<OverworldDifficultyButtonUI>> allButtons;
    Ref<Object> infoPanel; // what a zone is like
    Ref<Label> descriptionLabel;
    std::vector<Ref<SelectZoneButton>> ZoneButtons;
    Ref<SelectZoneButton> currentZoneButtonSelected;
};
