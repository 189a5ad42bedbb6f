// All pets side by side. A tamed one shows what it can do, another one how it is won.
#include "app/base_pop_up.h"
#include "battle/combatants/pet_scriptable.h"
#include "city/pet_grid_item.h"
#include "core/asset_data_manager.h"

namespace {

class TamerPostPopup : public BasePopUp {
    REFLECT_TYPE(TamerPostPopup, BasePopUp, petTile, petContainer)

    void Open() override {
        for (auto& pet : AssetDataManager::Instance()->AllPets)
            petTile.Instantiate<PetGridItem>(petContainer.Get())->Setup(pet);
        BasePopUp::Open();
    }

private:
    TemplateRef petTile;
    Ref<Object> petContainer;
};

} // namespace
