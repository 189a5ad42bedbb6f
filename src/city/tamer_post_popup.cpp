// All pets side by side. A tamed one shows what it can do, another one how it is won.
#include "app/popup_manager.h"
#include "battle/combatants/pet_scriptable.h"
#include "bestiary/pet_guide.h"
#include "city/pet_grid_item.h"
#include "city/pets_manager.h"
#include "core/asset_data_manager.h"
#include "core/character_stats.h"
#include "items/ally_info_popup.h"
#include "items/item_data.h"

namespace {

class TamerPostPopup : public BasePopUp {
    REFLECT_TYPE(TamerPostPopup, BasePopUp, petTile, petContainer)

    void Open() override {
        for (auto& pet : AssetDataManager::Instance()->AllPets)
            petTile.Instantiate(petContainer.Get())->Get<PetGridItem>()->Setup(pet, OpenExtraPetInfoPopup);
        BasePopUp::Open();
    }

private:
    static void OpenExtraPetInfoPopup(const PetScriptable& pet) {
        if (!PetsManager::Instance()->IsPetUnlocked(pet)) return ShowHowToUnlock(pet);
        auto& level = pet.LevelDefinition(0);
        auto stats = std::make_shared<CharacterStats>(level.Stats());
        pet.ApplyUpgrades(*stats);
        auto* info = PopupManager::Instance()->OpenPopup<AllyInfoPopup>("AllyInfoPopup");
        info->Setup(stats, *level.Inventory(), pet.localizedName, pet.deravName, 0);
    }

    TemplateRef petTile;
    Ref<Object> petContainer;
};

} // namespace
