/*
 * Wires a button, a label and an icon to a class grid: a click opens the grid, and what is picked
 * there is only passed on through OnClassSelected. The display stays as it is until UpdateState is
 * called.
 */
#include "city/change_class_button.h"

#include "app/hint.h"
#include "city/class_grid.h"
#include "classes/class_scriptable.h"
#include "engine/text/localized_label.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"

REFLECTION_TYPE(ChangeClassButton, Component, classChangeButton, classLabel, classIcon, classGrid)

void ChangeClassButton::Awake() {
    classChangeButton->OnClick.Add(this, &ChangeClassButton::OpenSelectionClassGrid);
    classGrid->OnClassSelected.Add(this, &ChangeClassButton::ClassGridOnClassSelected);
}

void ChangeClassButton::OpenSelectionClassGrid() { classGrid->Open(); }
void ChangeClassButton::EnableButton(bool active) { classChangeButton->SetInteractable(active); }
// The leading colons reach the free function; without them the name would find this method itself.
void ChangeClassButton::LockWith(const LocalizedText& reason) { ::LockWith(*classChangeButton, reason); }

void ChangeClassButton::UpdateState(const ClassScriptable& playerClass) {
    LocalizedLabel::Show(*classLabel, playerClass.localizedClassName);
    classIcon->sprite = playerClass.classSelectionIcon;
}
