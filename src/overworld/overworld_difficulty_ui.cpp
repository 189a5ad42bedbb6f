/*
 * Keeps the row of zone buttons and the buttons on the map in step. Slot i stands for
 * ZoneButtons[i], so the row needs at least as many slots as a land has zones. A tap in the row
 * goes on to the map's button, whose OnZoneSelected comes back through OnButtonPress; Mark then
 * finds the same button current and stops there.
 */
#include "overworld/overworld_difficulty_ui.h"

#include "engine/motion/tween.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "overworld/select_zone_button.h"

REFLECTION_TYPE(OverworldDifficultyUI, Component, allButtons, infoPanel, descriptionLabel)

void OverworldDifficultyUI::Start() {
    for (size_t i = 0; i < allButtons.size(); i++) {
        allButtons[i]->button->OnClick.Add(this, [this, i] { OnDifficultSelect(i); });
        allButtons[i]->difficultyInfo->infoPanel = infoPanel;
        allButtons[i]->difficultyInfo->descriptionLabel = descriptionLabel;
    }
}

void OverworldDifficultyUI::Setup(const std::vector<Ref<SelectZoneButton>>& list) {
    HideInfo();
    // The land shown before lets go first, or its buttons would go on marking slots of this one.
    for (auto& button : ZoneButtons) button->OnZoneSelected.Remove(this, &OverworldDifficultyUI::OnButtonPress);
    ZoneButtons = list;
    for (size_t i = 0; i < allButtons.size(); i++) {
        auto& slot = *allButtons[i];
        slot.GetObject().SetActive(i < list.size());
        if (i >= list.size()) continue;
        auto& zone = *list[i];
        if (zone.isSelected()) currentZoneButtonSelected = &zone;
        slot.SetupZone(zone.zoneDefinition, zone.difficulty);
        slot.SetUnlockedState(zone.Unlocked());
        slot.Active(zone.isSelected());
        zone.OnZoneSelected.Add(this, &OverworldDifficultyUI::OnButtonPress);
    }
}

void OverworldDifficultyUI::OnDifficultSelect(size_t index) {
    if (index < ZoneButtons.size()) OnDifficultSelect(*ZoneButtons[index]);
}

void OverworldDifficultyUI::OnDifficultSelect(SelectZoneButton& button) {
    // Mark runs first in either case. Tapping an unlocked zone that is already current does no
    // more than hide the info.
    if (Mark(button) || !button.Unlocked()) button.ForceMouseDown(); // a locked one says why each time
}

void OverworldDifficultyUI::OnButtonPress(const ZoneDefinition&, SelectZoneButton& button) { Mark(button); }

bool OverworldDifficultyUI::Mark(SelectZoneButton& button) {
    HideInfo();
    if (currentZoneButtonSelected == &button) return false;
    currentZoneButtonSelected = &button;
    // A locked zone becomes the current one, but the highlight stays where it was.
    if (button.Unlocked())
        for (size_t i = 0; i < ZoneButtons.size(); i++) allButtons.at(i)->Active(ZoneButtons[i] == &button);
    return true;
}

// It was about another hour.
void OverworldDifficultyUI::HideInfo() {
    Tween::KillAll(infoPanel);
    infoPanel->SetActive(false);
}
