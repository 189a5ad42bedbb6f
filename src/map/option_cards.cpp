/*
 * Shows the choices of a step as cards and icons: a card passes a tap on as its option, while an
 * icon shows its state by an animation.
 */
#include "map/option_cards.h"

#include "core/seed_manager.h"
#include "engine/motion/animator.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"

REFLECTION_TYPE(OptionData, Definition, type, position, popups, icon)
REFLECTION(OptionDataList, void, options)
REFLECTION_TYPE(OptionDeck, Definition, options)
REFLECTION_TYPE(Option, Component, type, enterButton)
REFLECTION_TYPE(OptionMapIcon, Component, size, anim, icon)

TemplateRef OptionData::PopUp() const {
    if (popups.empty()) return {};
    return popups[size_t(SeedManager::RunStream().Next(0, int(popups.size())))];
}

void Option::Setup(Shared<OptionData> data) {
    // Must not be null: UpdateView reads the icon from it at once.
    optionData = std::move(data);
    UpdateView();
    // Setup may come again for another option. Without the removal a tap would then raise
    // OnEnterButton twice.
    enterButton->OnClick.Remove(this, &Option::OnTapButton);
    enterButton->OnClick.Add(this, &Option::OnTapButton);
}
void Option::UpdateView() { type->sprite = optionData->icon; }
void Option::ActiveButton(bool active) { enterButton->SetInteractable(active); }

void OptionMapIcon::Setup(const OptionData& data, OptionMapState state) {
    icon->sprite = data.icon;
    anim->SetTrigger(state == OptionMapState::Current ? "current" : state == OptionMapState::On ? "on" : "off");
}
