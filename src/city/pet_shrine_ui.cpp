/*
 * Keeps three things in step: the pet chosen in the account, the pet item the hero carries, and
 * the figure beside the Basin. A choice is written to the account and announced; the announcement
 * leads to RefreshFeatureView, which has SetupPet exchange the item. OnPetChange then tells
 * PetShrine which figure to show. During a run the item is left alone.
 */
#include "city/pet_shrine_ui.h"

#include "battle/combatants/pet_scriptable.h"
#include "city/city_bus.h"
#include "city/city_manager.h"
#include "city/pet_selection_grid.h"
#include "city/pets_manager.h"
#include "city/shrine.h"
#include "city/shrine_ui.h"
#include "core/account.h"
#include "core/asset_data_manager.h"
#include "core/save_manager.h"
#include "cosmetics/portrait.h"
#include "engine/draw/sprite_renderer.h"
#include "engine/text/localized_label.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "items/item_passive.h"
#include "items/item_scriptable.h"

REFLECTION_TYPE(PetShrineUI, Component, petChangeButton, petIcon, petLabel, petSelectionGrid)
REFLECTION_TYPE(PetShrine, Component, figure)

namespace {

Shrine& Basin() { return CityManager::Instance()->Shrine(); }

// Null for an item that isn't a pet, which also lets this serve as the test in the search below.
const PetScriptable* PetOf(const ItemSerializableData& item) {
    auto& pets = AssetDataManager::Instance()->AllPetsByItemID();
    auto pet = pets.find(item.id);
    return pet == pets.end() ? nullptr : pet->second.get();
}

// What an item remembers stands at the same place as the item, those of the backpack behind the others.
void RemovePetItem(PlayerStateData& hero) {
    // Counts the items of the lists already searched. With 3 items in the inventory and the pet
    // second in the backpack, its place is 3 + 1 = 4.
    size_t before = 0;
    for (auto* items : {&hero.Inventory, &hero.backPack}) {
        auto item = std::find_if(items->begin(), items->end(), PetOf);
        // Taken before the erase, which makes the iterator invalid.
        size_t place = before + size_t(item - items->begin());
        before += items->size();
        if (item == items->end()) continue;
        items->erase(item);
        // The list of memories may be shorter than the items. If the memory stayed behind, those
        // of all later items would belong to the wrong one.
        if (place < hero.itemPersistantData.size())
            hero.itemPersistantData.erase(hero.itemPersistantData.begin() + long(place));
        // One pet item is removed at most, the first that is found.
        return;
    }
}

} // namespace

void PetShrineUI::Start() {
    CityBus().AddEventListener<OnStateModificatedEvent>(this, &PetShrineUI::RefreshFeatureView);
    Basin().OnSummonUpdated.Add(this, &PetShrineUI::RefreshFeatureView);
    petChangeButton->OnClick.Add(petSelectionGrid.Get(), &TileDialog::Open);
    petSelectionGrid->OnPetSelected.Add(this, &PetShrineUI::Choose);
    RefreshFeatureView();
}

std::string PetShrineUI::CurrentPet() const {
    auto& hero = *Basin().CurrentHero();
    for (size_t i = 0; i < hero.Inventory.size(); i++) {
        auto* pet = PetOf(hero.Inventory[i]);
        PetItemData memory;
        // Without a stored entry the memory keeps its defaults.
        if (pet && i < hero.itemPersistantData.size()) FromSaveText(hero.itemPersistantData[i].metadata, memory);
        // A dead pet is passed over and the search goes on, so the result is the first living one.
        if (pet && !memory.IsDead) return pet->id;
    }
    return "";
}

void PetShrineUI::RefreshFeatureView() {
    auto& pets = AssetDataManager::Instance()->AllPetsByID();
    auto isOwned = [](auto& entry) { return PetsManager::Instance()->IsPetUnlocked(*entry.second); };
    bool goesOn = CityManager::IsRunInProgress();
    // The button needs at least one unlocked pet and no run in progress.
    petChangeButton->GetObject().SetActive(!goesOn && std::ranges::any_of(pets, isOwned));
    // From here on the hero's items may be changed, which must not happen on a run.
    if (goesOn) return;
    // An id that is unknown, or whose pet isn't unlocked, counts as nobody; SetupPet then takes
    // the item from the hero too.
    auto found = pets.find(Account().currentSummonedPetID);
    auto* pet =
        found != pets.end() && PetsManager::Instance()->IsPetUnlocked(*found->second) ? found->second.get() : nullptr;
    petIcon->sprite = pet ? pet->icon : SpriteRef("icon:paw-print");
    LocalizedLabel::Show(*petLabel, pet ? pet->localizedName : LocalizedText{"Pets", "pet_none"});
    SetupPet(pet);
}

void PetShrineUI::Choose(Shared<PetScriptable> pet) {
    auto id = pet ? pet->id : "";
    Account().currentSummonedPetID = id;
    auto& seen = Account().PetsState.PetsSeenIDs;
    // Each id is kept once. Being in this list is what ends the mark for a new pet.
    if (std::find(seen.begin(), seen.end(), id) == seen.end()) seen.push_back(id);
    Game().saveManager->SaveGameState();
    // This object listens to the event as well, so the hero's item is exchanged in answer to it
    // and not here.
    CityBus().Dispatch(OnStateModificatedEvent());
}

void PetShrineUI::SetupPet(const PetScriptable* pet) {
    auto& hero = *Basin().CurrentHero();
    auto before = CurrentPet();
    // Compares with what the hero really carries. A dead pet reads as nobody there, so if it is
    // still the chosen one, its item is replaced by one with a fresh memory.
    if (before != (pet ? pet->id : "")) {
        RemovePetItem(hero);
        if (pet) hero.AddItem(*pet->petItem, {.metadata = ToSaveText(PetItemData())});
        Game().saveManager->SaveGameState();
        GetObject().GetInParents<ShrineUI>()->RefreshCurrentSummonUI(hero);
    }
    // Raised even when nothing changed, and with the pet read anew from the items, not the one
    // that was asked for.
    OnPetChange.Raise(CurrentPet());
}

// ---- In the city

void PetShrine::Awake() { CityBus().AddEventListener(this, &PetShrine::OnShrineFeatureInitialized); }

void PetShrine::OnShrineFeatureInitialized(const OnShrineFeatureInitializedEvent& event) {
    event.petShrineUI->OnPetChange.Add(this, &PetShrine::ChangePet);
    // The panel may have raised its event before this listener was added, so the present pet is
    // asked for once.
    ChangePet(event.petShrineUI->CurrentPet());
}

void PetShrine::ChangePet(const std::string& petId) {
    // The figure carries the pet's id as its name, so a repeated message leaves it standing.
    if (shown && shown->name == petId) return;
    if (shown) shown->Destroy();
    shown = nullptr;
    auto& pets = AssetDataManager::Instance()->AllPetsByID();
    auto pet = pets.find(petId);
    // For nobody, or an unknown id, the place stays empty; the old figure is gone by now.
    if (pet == pets.end()) return;
    shown = figure.Instantiate(&GetObject());
    shown->name = petId;
    // Fills just the parts that have no sprite; the others keep what the template gave them.
    for (auto* part : shown->GetAllInChildren<SpriteRenderer>(true))
        if (!part->sprite) part->sprite = PortraitOf(pet->second->deravName);
}
