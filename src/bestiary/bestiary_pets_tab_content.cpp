// All pets, the tamed ones first: a tamed one shows what it can do, another one how it is won.
#include "app/popup_manager.h"
#include "battle/combatants/pet_scriptable.h"
#include "bestiary/bestiary_main_tab.h"
#include "bestiary/bestiary_steps_to_unlock_item.h"
#include "bestiary/pet_guide.h"
#include "city/pet_grid_item.h"
#include "city/pets_manager.h"
#include "core/asset_data_manager.h"
#include "cosmetics/portrait.h"
#include "engine/text/localized_label.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "engine/ui/recycling_list.h"
#include "items/inventory.h"
#include "items/item_data.h"

namespace {

// The page of a tamed pet. Setup fills what is the same on all levels once, and ShowLevel replaces
// the rest at each step.
class PetInfoBestiaryPopup : public BasePopUp {
    REFLECT_TYPE(PetInfoBestiaryPopup, BasePopUp, currentPetNameLabel, currentPetDescriptionLabel, currentPetLevelLabel,
                 currentPetMaxHPLabel, currentPetRender, currentPetInventory, nextButton, previousButton)

    void Setup(const Shared<PetScriptable>& petDefinition) {
        PetDefinition = petDefinition;
        currentPetRender->sprite = PortraitOf(PetDefinition->deravName);
        LocalizedLabel::Show(*currentPetNameLabel, PetDefinition->localizedName);
        LocalizedLabel::Show(*currentPetDescriptionLabel, PetDefinition->localizedDescription);
        ShowLevel(0);
        int levels = int(PetDefinition->allyLevelDefinitions.size());
        // Wraps round at the end: with 3 levels, index 2 goes on to 0. The definition needs at
        // least one level, as the remainder by zero is undefined.
        nextButton->OnClick.Add(this, [this, levels] { ShowLevel((CurrentLevelSelected + 1) % levels); });
        // Adding the number of levels first keeps the value from going negative: with 3 levels,
        // index 0 goes to (0 + 3 - 1) % 3 = 2.
        previousButton->OnClick.Add(this, [this, levels] { ShowLevel((CurrentLevelSelected + levels - 1) % levels); });
    }

private:
    void ShowLevel(int index) {
        CurrentLevelSelected = index;
        auto& level = PetDefinition->LevelDefinition(index);
        auto stats = std::make_shared<const CharacterStats>(level.Stats());
        // Levels count from 0 in the data and from 1 on the label.
        LocalizedLabel::Show(*currentPetLevelLabel, {"Pets", "pet_level", {index + 1}});
        auto health = NumberText(stats->MaxHP());
        currentPetMaxHPLabel->text = health + " / " + health;
        // The last argument is the one for which the page of a foe asks its zone about the shrine
        // upgrade; for pets it is always on.
        currentPetInventory->Setup(*level.Inventory(), nullptr, stats, true);
        currentPetInventory->SetItemsGrabbeable(false);
    }

    Shared<PetScriptable> PetDefinition;
    int CurrentLevelSelected = 0;
    Ref<Label> currentPetNameLabel, currentPetDescriptionLabel, currentPetLevelLabel, currentPetMaxHPLabel;
    Ref<Image> currentPetRender;
    Ref<Inventory> currentPetInventory;
    Ref<Button> nextButton, previousButton;
};

// The page of a pet that is not tamed yet. It shows no name or stats, just the portrait and the
// steps, of which ShowAll keeps the later ones secret.
class HowToUnlockPetBestiaryPopup : public BasePopUp {
    REFLECT_TYPE(HowToUnlockPetBestiaryPopup, BasePopUp, stepsToUnlockItemContainer, portrait)

    void Setup(const PetScriptable& pet) {
        portrait->sprite = PortraitOf(pet.deravName);
        BestiaryStepsToUnlockItem::ShowAll(pet.stepsToUnlock, *stepsToUnlockItemContainer);
    }

private:
    Ref<Object> stepsToUnlockItemContainer;
    Ref<Image> portrait;
};

class BestiaryPetsTabContent : public BestiaryMainTab {
    REFLECT_TYPE(BestiaryPetsTabContent, BestiaryMainTab, pets)

    bool HasToShowNotificationIcon() const override { return false; }

    void OpenTab() override {
        BestiaryMainTab::OpenTab();
        // A copy, because the lines below remove and reorder pets, which must not touch the shared
        // list.
        auto all = AssetDataManager::Instance()->AllPets;
        // This comes before any look at taming, so a pet kept out of the bestiary stays out even
        // when it is tamed.
        std::erase_if(all, [](auto& pet) { return !pet->showsInBestiary; });
        // Stable, so that tamed and untamed pets each keep the order of AllPets.
        std::ranges::stable_partition(all, [](auto& pet) { return PetsManager::Instance()->IsPetUnlocked(*pet); });
        pets->Show(std::move(all), [](Object& row, const Shared<PetScriptable>& pet) {
            // The handler holds its own share of the pet and so does not depend on the list entry
            // that it came from.
            row.Need<PetGridItem>().Setup(pet, [pet](auto&) { OnInfoTappedHandler(pet); });
        });
        pets->Refill(); // from the top
    }

private:
    static void OnInfoTappedHandler(const Shared<PetScriptable>& pet) {
        // Asked at the tap and not when the list was built, so a pet tamed in between opens its
        // full page.
        if (!PetsManager::Instance()->IsPetUnlocked(*pet)) return ShowHowToUnlock(*pet);
        PopupManager::Instance()->OpenPopup<PetInfoBestiaryPopup>("PetInfoBestiaryPopup")->Setup(pet);
    }

    Ref<RecyclingList> pets;
};

} // namespace

// Stands outside the unnamed namespace so that other files can open this page too. It does not
// check whether the pet is tamed; that is up to the caller.
void ShowHowToUnlock(const PetScriptable& pet) {
    PopupManager::Instance()->OpenPopup<HowToUnlockPetBestiaryPopup>("HowToUnlockPetBestiaryPopup")->Setup(pet);
}
