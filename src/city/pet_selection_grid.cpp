/*
 * Builds one tile for nobody and one for each pet. A tap travels from the button to the tile's
 * OnSelected, from there to the grid, and out through OnPetSelected; the grid stores no choice
 * itself. The tiles read the account again at each UpdateView.
 */
#include "city/pet_selection_grid.h"

#include "app/hint.h"
#include "battle/combatants/pet_scriptable.h"
#include "city/pets_manager.h"
#include "core/account.h"
#include "core/asset_data_manager.h"
#include "engine/palette.h"
#include "engine/text/localized_label.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"

REFLECTION_TYPE(PetSelectionGridItem, Component, petIcon, nameLabel, selectButton, chosen, news)
REFLECTION_TYPE(PetSelectionGrid, TileDialog)

void PetSelectionGridItem::Setup(Shared<PetScriptable> newPet) {
    pet = std::move(newPet);
    // Reads the stored pet at the time of the tap, which is null on the tile for nobody.
    selectButton->OnClick.Add(this, [this] { OnSelected.Raise(pet); });
    UpdateView();
}

void PetSelectionGridItem::UpdateView() {
    auto reason = pet ? PetsManager::Instance()->WhyLocked(*pet) : LocalizedText();
    // No reason means free. Nobody has no reason either, so that tile can be chosen at all times.
    bool isFree = !reason;
    LockWith(*selectButton, reason);
    // Three cases: a locked pet shows the padlock, a free one its own icon, and nobody the cancel
    // sign.
    petIcon->sprite = !isFree ? SpriteRef("icon:padlock") : pet ? pet->icon : SpriteRef("icon:cancel");
    petIcon->color = !isFree || !pet ? Palette::Get("Locked") : Color();
    nameLabel->color = Palette::Get(isFree ? "PaperText" : "SoftText");
    static const LocalizedText nobody{"Pets", "pet_none"}, unknown{"Pets", "pet_unknown"};
    LocalizedLabel::Show(*nameLabel, !pet ? nobody : isFree ? pet->localizedName : unknown);
    chosen->SetActive(Account().currentSummonedPetID == (pet ? pet->id : ""));
    // The pointer is tested first, since nobody has no id to look up.
    news->SetActive(pet && PetsManager::Instance()->IsNew(pet->id));
}

void PetSelectionGrid::Awake() {
    TileDialog::Awake();
    // Comes before the loop, so that nobody is the first tile.
    AddItem(nullptr);
    for (auto& pet : AssetDataManager::Instance()->AllPets) AddItem(pet);
}

void PetSelectionGrid::AddItem(Shared<PetScriptable> pet) {
    auto* item = tileTemplate.Instantiate<PetSelectionGridItem>(tiles.Get());
    item->Setup(std::move(pet));
    item->OnSelected.Add(this, &PetSelectionGrid::OnPetChange);
    selectionItems.push_back(item);
}

void PetSelectionGrid::UpdateView() {
    for (auto& item : selectionItems) item->UpdateView();
}

void PetSelectionGrid::OnPetChange(Shared<PetScriptable> pet) {
    OnPetSelected.Raise(pet);
    Close();
}
