#include "city/pet_grid_item.h"

#include "battle/combatants/pet_scriptable.h"
#include "city/pets_manager.h"
#include "cosmetics/portrait.h"
#include "engine/palette.h"
#include "engine/text/localized_label.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"

REFLECTION_TYPE(PetGridItem, Component, petRender, petNameLabel, lockedView, infoButton)

void PetGridItem::Setup(Shared<PetScriptable> petDefinition, std::function<void(const PetScriptable&)> onTap) {
    PetDefinition = std::move(petDefinition);
    petRender->sprite = PortraitOf(PetDefinition->deravName);
    infoButton->OnClick.RemoveAllOf(this);
    infoButton->OnClick.Add(this, [this, onTap = std::move(onTap)] { onTap(*PetDefinition); });
    RefreshView();
}

void PetGridItem::RefreshView() {
    bool isUnlocked = PetsManager::Instance()->IsPetUnlocked(*PetDefinition);
    petRender->color = isUnlocked ? Color() : Palette::Get("Jelly"); // a shadow
    lockedView->SetActive(!isUnlocked);
    LocalizedLabel::Show(*petNameLabel,
                         isUnlocked ? PetDefinition->localizedName : LocalizedText{"Pets", "pet_unknown"});
}
