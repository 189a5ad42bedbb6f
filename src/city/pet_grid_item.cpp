/*
 * Shows one pet in a list and answers a tap on it. Setup stores the definition that the tap and
 * RefreshView read later, so it has to come first. Unless the caller brings its own handler, the
 * tap opens the stats of an unlocked pet, or tells how a locked one is won.
 */
#include "city/pet_grid_item.h"

#include "app/popup_manager.h"
#include "battle/combatants/pet_scriptable.h"
#include "bestiary/pet_guide.h"
#include "city/pets_manager.h"
#include "core/character_stats.h"
#include "cosmetics/portrait.h"
#include "engine/palette.h"
#include "engine/text/localized_label.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "items/ally_info_popup.h"
#include "items/item_data.h"

REFLECTION_TYPE(PetGridItem, Component, petRender, petNameLabel, lockedView, infoButton)

void PetGridItem::Setup(Shared<PetScriptable> petDefinition, std::function<void(const PetScriptable&)> onTap) {
    PetDefinition = std::move(petDefinition);
    petRender->sprite = PortraitOf(PetDefinition->deravName);
    // Lets Setup be called again for another pet; with the old handler left in place, one tap
    // would be answered twice.
    infoButton->OnClick.RemoveAllOf(this);
    infoButton->OnClick.Add(this, [this, onTap = std::move(onTap)] { onTap(*PetDefinition); });
    RefreshView();
}

// What a tamed one can do by now, or how another one is won.
void PetGridItem::TellAbout(const PetScriptable& pet) {
    if (!PetsManager::Instance()->IsPetUnlocked(pet)) return ShowHowToUnlock(pet);
    auto& level = pet.LevelDefinition(0);
    auto stats = std::make_shared<CharacterStats>(level.Stats());
    // The upgrades go into the copy made above, so the stats in the shared definition stay as they
    // are.
    pet.ApplyUpgrades(*stats);
    auto* info = PopupManager::Instance()->OpenPopup<AllyInfoPopup>("AllyInfoPopup");
    info->Setup(stats, *level.Inventory(), pet.localizedName, pet.deravName, 0);
}

void PetGridItem::RefreshView() {
    bool isUnlocked = PetsManager::Instance()->IsPetUnlocked(*PetDefinition);
    petRender->color = isUnlocked ? Color() : Palette::Get("Jelly"); // a shadow
    lockedView->SetActive(!isUnlocked);
    // The name of a locked pet is withheld as well, so that the list doesn't give it away.
    LocalizedLabel::Show(*petNameLabel,
                         isUnlocked ? PetDefinition->localizedName : LocalizedText{"Pets", "pet_unknown"});
}
