/*
 * Shows one zone in the row and fills the panel that tells about it. The info tab raises OnInfo,
 * whose handler builds the text from the zone's numbers and hands it back to ActiveInfo to open or
 * close the panel. SetupZone has to come before the first hover, because that handler reads
 * zoneDef.
 */
#include "overworld/overworld_difficulty_button_ui.h"

#include "app/hint.h"
#include "engine/motion/tween.h"
#include "engine/text/localized_label.h"
#include "engine/time.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "zones/zone_definition.h"

REFLECTION_TYPE(DifficultyInfo, Component)
REFLECTION(OverworldDifficultyButtonUI::ButtonLook, void, picture, pressed, content, outline)
REFLECTION_TYPE(OverworldDifficultyButtonUI, Component, button, lockImage, IconImage, text, selectedLook, unlockedLook,
                lockedLook, difficultyInfo)

void DifficultyInfo::ActiveInfo(bool active, const std::string& description) {
    isOn = active;
    // Closing after a short tap waits 3 seconds, so that the text can still be read; after a
    // longer press it starts at once.
    float delay = active || Clock::unscaledTime - opened > Hint::shortTap ? 0.f : 3.f;
    if (active) {
        opened = Clock::unscaledTime;
        descriptionLabel->text = description;
        infoPanel->SetActive(true);
    }
    // A close that still waits would otherwise shrink the panel just opened.
    Tween::KillAll(infoPanel);
    infoPanel->GetTransform().SetLocalScale(active ? 0 : 1);
    Tween::Scale(infoPanel, active ? 1 : 0, 0.2f).Ease(Ease::OutSine).Delay(delay);
}

void OverworldDifficultyButtonUI::Awake() { difficultyInfo->OnInfo.Add(this, &OverworldDifficultyButtonUI::OnInfo); }

void OverworldDifficultyButtonUI::SetupZone(const Shared<ZoneDefinition>& zone, const LocalizedText& title) {
    zoneDef = zone;
    IconImage->sprite = zone->zoneDifficultyIcon;
    LocalizedLabel::Show(*text, title);
    difficultyInfo->GetObject().SetActive(bool(zone->zoneDescription));
}

void OverworldDifficultyButtonUI::SetUnlockedState(bool isUnlocked) {
    unlocked = isUnlocked;
    lockImage->GetObject().SetActive(!unlocked);
    IconImage->GetObject().SetActive(unlocked);
    Refresh();
}

void OverworldDifficultyButtonUI::Active(bool isSelected) {
    selected = isSelected;
    Refresh();
}

void OverworldDifficultyButtonUI::Refresh() {
    // Selected is asked first and wins over the lock.
    auto& look = selected ? selectedLook : unlocked ? unlockedLook : lockedLook;
    button->picture->sprite = look.picture;
    button->pressedSprite = look.pressed;
    text->color = IconImage->color = look.content;
    text->outline = look.outline;
}

void OverworldDifficultyButtonUI::OnInfo(bool active) {
    float gold = zoneDef->extraGoldRewardPercent * 100, health = zoneDef->extraHPPercentPerLevel * 100;
    int energies = zoneDef->enemyExtraEnergies;
    TextArguments numbers; // gold and health go together
    // Gold decides for the pair: 0.25 gold, 0.5 health and 2 energies give 25, 50, 2, while
    // without gold the energies come first.
    if (gold != 0) numbers = {gold, health};
    if (energies != 0) numbers.emplace_back(energies);
    difficultyInfo->ActiveInfo(active, zoneDef->zoneDescription.With(numbers).Text());
}
