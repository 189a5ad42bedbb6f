/*
 * Makes a tile for each class of the game except the tutorial warrior and passes on which one was
 * chosen. The tiles are made once, in Awake; a press travels from the button through the event of
 * the tile to the grid, which raises its own event and closes. UpdateView asks each class again,
 * so one that was unlocked in the meantime gets its icon and figure.
 */
#include "city/class_grid.h"

#include "app/hint.h"
#include "classes/class_scriptable.h"
#include "core/condition.h"
#include "core/game_manager.h"
#include "cosmetics/player_view_loader.h"
#include "engine/palette.h"
#include "engine/text/localized_label.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"

REFLECTION_TYPE(ClassGridItem, Component, classIcon, figure, nameLabel, selectButton)
REFLECTION_TYPE(ClassGrid, TileDialog)

void ClassGridItem::Setup(Shared<ClassScriptable> newClass) {
    playerClass = std::move(newClass);
    selectButton->OnClick.Add(this, &ClassGridItem::SelectClass);
    UpdateView();
}

void ClassGridItem::UpdateView() {
    bool unlocked = playerClass->IsUnlocked();
    LockWith(*selectButton, unlocked ? LocalizedText() : WhyLocked());
    // A locked class keeps the icon and figure of the template and shows only its name. Nothing
    // here takes them back, so a class shown as unlocked is expected to remain so.
    if (unlocked) {
        classIcon->sprite = playerClass->classSelectionIcon;
        classIcon->color = Palette::Get("SoftText");
        figure->LoadView(std::string(NameOf(playerClass->Class)));
    }
    nameLabel->color = Palette::Get(unlocked ? "PaperText" : "SoftText");
    LocalizedLabel::Show(*nameLabel, playerClass->localizedClassName);
}

// The next step of those that Who's Who tells.
LocalizedText ClassGridItem::WhyLocked() const {
    auto* next = Condition::FirstMissing(playerClass->StepsToUnlockClass);
    // The class may be locked although no step is missing; a general text then serves as the
    // reason.
    if (!next) return {"Popups", "locked"};
    return {"City", "class_locked", {playerClass->localizedClassName, next->Description()}};
}

void ClassGridItem::SelectClass() { OnClassSelected.Raise(playerClass->Class); }

void ClassGrid::Awake() {
    TileDialog::Awake();
    for (auto& [id, playerClass] : Game().DeravClasses()) {
        if (id == PlayerClass::WARRIOR_TUTORIAL) continue;
        auto* item = tileTemplate.Instantiate<ClassGridItem>(tiles.Get());
        item->Setup(playerClass);
        item->OnClassSelected.Add(this, &ClassGrid::OnClassChange);
        ClassGridItems.push_back(item);
    }
}

void ClassGrid::UpdateView() {
    for (auto& item : ClassGridItems) item->UpdateView();
}

void ClassGrid::OnClassChange(PlayerClass playerClass) {
    // Listeners hear of the choice before the dialog begins to close.
    OnClassSelected.Raise(playerClass);
    Close();
}
