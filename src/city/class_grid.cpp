#include "city/class_grid.h"

#include "classes/class_scriptable.h"
#include "core/game_events.h"
#include "core/game_manager.h"
#include "engine/motion/tween.h"
#include "engine/palette.h"
#include "engine/text/localized_label.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"

REFLECTION_TYPE(ClassGridItem, Component, classIcon, nameLabel, selectButton)
REFLECTION_TYPE(ClassGrid, Component, shrineClassItemTemplate, overlay, grid, gridItemContainer)

void ClassGridItem::Setup(Shared<ClassScriptable> newClass) {
    playerClass = std::move(newClass);
    selectButton->OnClick.Add(this, &ClassGridItem::SelectClass);
    UpdateView();
}

void ClassGridItem::UpdateView() {
    bool unlocked = playerClass->IsUnlocked();
    selectButton->SetInteractable(unlocked);
    if (unlocked) {
        classIcon->sprite = playerClass->classSelectionIcon;
        classIcon->color = Palette::Get("Violet");
    }
    nameLabel->color = Palette::Get(unlocked ? "PaperText" : "SoftText");
    LocalizedLabel::Show(*nameLabel, playerClass->localizedClassName);
}

void ClassGridItem::SelectClass() { OnClassSelected.Raise(playerClass->Class); }

void ClassGrid::Start() {
    overlay->Get<Button>()->OnClick.Add(this, &ClassGrid::Close);
    auto& game = *GameManager::Instance();
    game.GameEventSystem()->AddEventListener<OnStateModificatedEvent>(this, &ClassGrid::UpdateView);
    for (auto& [id, playerClass] : game.DeravClasses()) {
        if (id == PlayerClass::WARRIOR_TUTORIAL) continue;
        auto* item = shrineClassItemTemplate.Instantiate(gridItemContainer.Get())->Get<ClassGridItem>();
        item->Setup(playerClass);
        item->OnClassSelected.Add(this, &ClassGrid::OnClassChange);
        ClassGridItems.push_back(item);
    }
}

void ClassGrid::UpdateView() {
    for (auto& item : ClassGridItems) item->UpdateView();
}

void ClassGrid::OnClassChange(PlayerClass playerClass) {
    OnClassSelected.Raise(playerClass);
    Close();
}

void ClassGrid::Open() {
    GetObject().SetActive(true);
    Tween::KillAll(grid);
    Tween::Fade(overlay, 0.3f, 0.3f).From(0);
    Tween::Scale(grid, 1, 0.1f).From(0);
    UpdateView();
}

void ClassGrid::Close() {
    Tween::Fade(overlay, 0, 0.1f);
    Tween::Scale(grid, 0, 0.1f).OnComplete(this, [this] { GetObject().SetActive(false); });
}
