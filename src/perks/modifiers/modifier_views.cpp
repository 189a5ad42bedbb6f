#include "perks/modifiers/modifier_views.h"

#include "engine/numbers.h"
#include "engine/palette.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "engine/ui/toggle.h"
#include "perks/explained_icon.h"
#include "perks/marked_numbers.h"
#include "perks/modifiers/modifier.h"

REFLECTION_TYPE(ModifiersUI, Component, modifierParent)
REFLECTION_TYPE(ModifierView, Component, titleLabel, descriptionLabel, icon, upgradeModView, toggle)
REFLECTION_TYPE(TallyScreenModifierView, Component, goldLabel, modifierParent)

static void AddIcon(Object& parent, const Shared<Modifier>& modifier, bool bubbleAtTop) {
    Object::Instantiate(ModifierIcon::Template, &parent)->Get<ModifierIcon>()->Setup(modifier, bubbleAtTop);
}

void ModifiersUI::Setup(const std::vector<Shared<Modifier>>& modifiers) {
    Clear();
    for (auto& modifier : modifiers) AddIcon(*modifierParent, modifier, false);
}

void ModifiersUI::Clear() { modifierParent->DestroyChildren(); }

void ModifierView::Awake() { Texts::OnLocaleChanged.Add(this, &ModifierView::UpdateLocalizations); }

void ModifierView::Setup(Shared<::Modifier> modifier, ToggleGroup* toggleGroup, bool upgraded) {
    Modifier = std::move(modifier);
    icon->sprite = Modifier->icon;
    icon->color = Modifier->RarityColor();
    upgradeModView->SetActive(upgraded);
    UpdateLocalizations();

    toggle->SetEnabled(toggleGroup);
    toggle->SetGroup(toggleGroup);
    toggle->OnChanged.RemoveAllOf(this);
    if (toggleGroup) toggle->OnChanged.Add(this, &ModifierView::OnSelected);
}

void ModifierView::UpdateLocalizations() {
    if (!Modifier) return;
    titleLabel->text = Modifier->Name();
    descriptionLabel->text = MarkNumbers(Modifier->Description());
}

void ModifierView::OnSelected(bool selected) {
    if (!selected) return;
    toggle->Group()->allowAllOff = false; // from now on something is chosen
    OnModifierSelected.Raise(this);
}

void TallyScreenModifierView::Setup(Shared<Modifier> modifier, float goldReward, bool win) {
    AddIcon(*modifierParent, modifier, true);
    goldLabel->text = NumberText(Round(win ? goldReward : goldReward * 0.5f));
    if (!win) goldLabel->color = Palette::Get("TooDear");
}
