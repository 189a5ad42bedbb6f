/*
 * Shows one page of armory upgrades as tiles joined by lines, and sells the chosen one. ShowPage
 * builds everything anew and ends by choosing a tile, and SelectArmoryItem fills the panel and
 * refreshes the states. A purchase changes the account's record and saves it, then sends
 * OnStateModificatedEvent, which brings UpdateItemsState back to recolour tiles, lines and
 * buttons. Tiles keep their last computed state, so UpdateView has to run before State() tells of
 * a change.
 */
#include "city/armory_ui.h"

#include "app/audio_system.h"
#include "app/hint.h"
#include "city/change_class_button.h"
#include "city/city_manager.h"
#include "city/pet_grid_item.h"
#include "classes/class_scriptable.h"
#include "core/account.h"
#include "core/purse.h"
#include "core/save_manager.h"
#include "cosmetics/player_view_loader.h"
#include "engine/motion/tween.h"
#include "engine/palette.h"
#include "engine/text/localized_label.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"

REFLECTION_TYPE(ArmoryUpgradeItem, Component, background, icon, openSprite, lockedSprite, purchased, locked, outline)
REFLECTION_TYPE(ArmoryUI, CityFeatureUI, classesArmoryTabButton, petsArmoryTabButton, lockedPetsTab, changeClassButton,
                hero, tree, tileTemplate, petTileTemplate, petTemplate, linkTemplate, heroPlaces, petPlaces, petColumn,
                selectedUpgradePanel, buttonsContainer, selectedUpgradeTitle, selectedUpgradeDescription, priceLabel,
                selectedUpgradeIcon, purchaseItemBtn, alreadyOwnedItemBtn, lockedItemBtn)

// ---- A tile

void ArmoryUpgradeItem::Setup(Shared<ArmoryItemScriptable> newUpgrade) {
    upgrade = std::move(newUpgrade);
    icon->sprite = upgrade->Icon;
    Need<Button>().OnClick.Add(this, [this] { OnSelected.Raise(*this); });
    UpdateView();
}

void ArmoryUpgradeItem::UpdateView() {
    // Stores the new state and keeps the old one for the comparison below. Being bought is asked
    // first, so an owned upgrade never shows as locked, whatever WhyLocked says.
    auto before = std::exchange(itemState, upgrade->IsBought()    ? UpgradeItemState::Purchased
                                           : upgrade->WhyLocked() ? UpgradeItemState::Locked
                                                                  : UpgradeItemState::Unlocked);
    bool isLocked = itemState == UpgradeItemState::Locked;
    background->sprite = isLocked ? lockedSprite : openSprite;
    icon->color = isLocked ? Palette::Get("Locked") : upgrade->IconColor;
    purchased->SetActive(itemState == UpgradeItemState::Purchased);
    locked->SetActive(isLocked);
    // Only a change to Unlocked hops, so repeated updates stay still. A new tile begins as
    // Purchased, so one that is already free hops when its page is built.
    if (itemState == UpgradeItemState::Unlocked && before != itemState)
        Tween::Scale(this, 1.25f, 0.25f).Ease(Ease::OutCubic).Loops(2, Loop::YoYo);
}

void ArmoryUpgradeItem::ShowSelected(bool selected) { outline->SetActive(selected); }

// ---- The pages

void ArmoryUI::Awake() {
    CityFeatureUI::Awake();
    classesArmoryTabButton->OnClick.Add(this, &ArmoryUI::ShowHeroes);
    petsArmoryTabButton->OnClick.Add(this, &ArmoryUI::ShowPets);
    changeClassButton->OnClassSelected.Add(this, &ArmoryUI::OnClassSelected);
    purchaseItemBtn->OnClick.Add(this, &ArmoryUI::OnPurchaseCurrentSelectedUpgrade);
    // Listens from Awake on, so an update may come before Start has built the first page.
    CityBus().AddEventListener<OnStateModificatedEvent>(this, &ArmoryUI::UpdateItemsState);
}

void ArmoryUI::Start() { ShowPage(heroPage); }

void ArmoryUI::OnClassSelected(PlayerClass playerClass) {
    // Throws for a class without an ArmoryUpgradeType of the same name, so a new class has to be
    // added to both enums.
    ShowPage(FromName<ArmoryUpgradeType>(NameOf(playerClass)).value());
}

void ArmoryUI::ShowPage(ArmoryUpgradeType newPage) {
    page = newPage;
    bool isHeroes = page != ArmoryUpgradeType::PET;
    if (isHeroes) {
        // Remembered apart from page, so that the way back from the pets leads to the class shown
        // last.
        heroPage = page;
        auto& playerClass = *Game().GetDeravClass(NameOf(page));
        changeClassButton->UpdateState(playerClass);
        hero->LoadView(std::string(NameOf(playerClass.Class)));
    }
    hero->GetObject().SetActive(isHeroes);
    changeClassButton->GetObject().SetActive(isHeroes);
    classesArmoryTabButton->SetInteractable(!isHeroes);
    petsArmoryTabButton->SetInteractable(isHeroes);

    tree->DestroyChildren();
    // The tiles and lines noted here were children of the tree and go with it, so both lists start
    // empty again.
    links.clear();
    tiles.clear();
    auto upgrades = Definitions::Folder<ArmoryItemScriptable>("ArmoryUpgrades");
    std::erase_if(upgrades, [&](auto& upgrade) { return upgrade->armoryUpgradeType != page; });
    // The order of the ids decides the places: the third lowest id sits at places[2]. A new id in
    // the middle moves all tiles after it, and at() throws when there are more upgrades than
    // places.
    std::sort(upgrades.begin(), upgrades.end(), [](auto& a, auto& b) { return a->upgradeID < b->upgradeID; });
    auto& places = isHeroes ? heroPlaces : petPlaces;
    for (size_t i = 0; i < upgrades.size(); i++) {
        // A pet's upgrade without requirements begins its row, so the pet is put once, at the
        // height of that tile, and not again for the upgrades that follow.
        bool startsRow = upgrades[i]->Pet() && upgrades[i]->requirementUpgrades.empty();
        if (startsRow) AddPet(upgrades[i]->Pet(), places.at(i).y);
        auto* tile = (isHeroes ? tileTemplate : petTileTemplate).Instantiate<ArmoryUpgradeItem>(tree.Get());
        tile->GetObject().GetRect()->SetAnchoredPosition(places.at(i));
        tile->Setup(upgrades[i]);
        tile->OnSelected.Add(this, &ArmoryUI::SelectArmoryItem);
        tiles.push_back(tile);
    }
    // Needs a pass of its own, as a requirement may have a higher id than the upgrade that asks
    // for it. One that isn't on this page gets no line.
    for (auto& tile : tiles)
        for (auto& requirement : tile->upgrade->requirementUpgrades)
            if (auto* from = TileOf(*requirement)) AddLink(*from, *tile);
    // On the first visit the map makes an empty entry, and the first tile that isn't locked is
    // chosen; a purchased one counts too. If all are locked it is the first tile, so a page needs
    // at least one upgrade.
    auto* before = selectedByPage[page] ? TileOf(*selectedByPage[page]) : nullptr;
    auto open = std::ranges::find_if(tiles, [](auto& tile) { return tile->State() != UpgradeItemState::Locked; });
    SelectArmoryItem(before ? *before : open != tiles.end() ? **open : *tiles.front());
}

void ArmoryUI::AddPet(Shared<PetScriptable> pet, float height) {
    auto* shown = petTemplate.Instantiate(tree.Get());
    shown->GetRect()->SetAnchoredPosition({petColumn, height});
    shown->Need<PetGridItem>().Setup(std::move(pet));
}

void ArmoryUI::AddLink(const ArmoryUpgradeItem& from, ArmoryUpgradeItem& to) {
    vec2 start = from.GetObject().GetRect()->AnchoredPosition(),
         way = to.GetObject().GetRect()->AnchoredPosition() - start;
    auto* link = linkTemplate.Instantiate(tree.Get());
    link->SetAsFirst();
    // The line sits halfway, as long as the distance and turned along it. From (0, 0) to (30, 40)
    // that is a centre of (15, 20), a width of 50 and about 53 degrees.
    link->GetRect()->SetAnchoredPosition(start + way * 0.5f);
    link->GetRect()->SetWidth(glm::length(way));
    link->GetTransform().SetLocalRotation(glm::angleAxis(std::atan2(way.y, way.x), vec3(0, 0, 1)));
    // The target is kept because the colour of the line follows the state of the tile it leads to.
    links.push_back({link->Find("Line")->Get<Image>(), &to});
}

ArmoryUpgradeItem* ArmoryUI::TileOf(const ArmoryItemScriptable& upgrade) const {
    // Compares addresses, so it finds the very same definition object, not one with an equal id.
    auto found = std::find_if(tiles.begin(), tiles.end(), [&](auto& tile) { return tile->upgrade.get() == &upgrade; });
    return found == tiles.end() ? nullptr : found->Get();
}

// ---- The chosen one

void ArmoryUI::SelectArmoryItem(ArmoryUpgradeItem& tile) {
    selectedItem = &tile;
    // Keeps the upgrade and not the tile, as the tiles are destroyed with each change of page.
    selectedByPage[page] = tile.upgrade;
    for (auto& each : tiles) each->ShowSelected(each == selectedItem);
    UpdateItemsState();
    LocalizedLabel::Show(*selectedUpgradeTitle, tile.upgrade->Title);
    LocalizedLabel::Show(*selectedUpgradeDescription, tile.upgrade->Description);
    priceLabel->text = "<sprite name=coin> " + std::to_string(tile.upgrade->Cost);
    selectedUpgradeIcon->sprite = tile.upgrade->Icon;
    selectedUpgradeIcon->color = tile.upgrade->IconColor;
    // Ends running motions first. Otherwise quick clicks would start new ones from a panel that is
    // still tilted or enlarged.
    Tween::CompleteAll(selectedUpgradePanel);
    Tween::PunchRotation(selectedUpgradePanel, 0.3f, 0.6f);
    Tween::Scale(selectedUpgradePanel, 1.05f, 0.3f).Loops(2, Loop::YoYo);
    Tween::CompleteAll(buttonsContainer);
    Tween::PunchRotation(buttonsContainer, 0.75f, 0.6f).Delay(0.05f);
    Tween::Scale(buttonsContainer, 1.02f, 0.3f).Loops(2, Loop::YoYo).Delay(0.05f);
}

void ArmoryUI::UpdateItemsState() {
    bool hasStable = TownHall().isPetHouseUnlocked();
    petsArmoryTabButton->GetObject().SetActive(hasStable);
    lockedPetsTab->SetActive(!hasStable);
    // Tiles go first: the lines and the buttons read the states that are computed here.
    for (auto& tile : tiles) tile->UpdateView();
    for (auto& link : links)
        link.line->color = Palette::Get(link.to->State() == UpgradeItemState::Locked ? "LockedLink" : "Honey");
    UpdateButtonState();
}

void ArmoryUI::UpdateButtonState() {
    // Nothing is chosen until the first page has been shown.
    if (!selectedItem) return;
    auto state = selectedItem->State();
    purchaseItemBtn->GetObject().SetActive(state == UpgradeItemState::Unlocked);
    alreadyOwnedItemBtn->SetActive(state == UpgradeItemState::Purchased);
    lockedItemBtn->SetActive(state == UpgradeItemState::Locked);
    // Also takes back the hint about the next run that a purchase may have left in this label.
    LocalizedLabel::Show(alreadyOwnedItemBtn->Need<Label>(), {"City", "armory_owned"});
    LocalizedLabel::Show(lockedItemBtn->Need<Label>(), selectedItem->upgrade->WhyLocked());
    LockWith(*purchaseItemBtn, GoldMissing(float(selectedItem->upgrade->Cost), Purse::OfAccount().Gold()));
}

void ArmoryUI::OnPurchaseCurrentSelectedUpgrade() {
    // A copy of its own keeps the upgrade at hand while the events below run, even if the
    // selection changes.
    auto upgrade = selectedItem->upgrade;
    // The state is checked before Pay, so an owned or locked upgrade costs nothing. If Pay
    // refuses, nothing has been changed yet.
    if (selectedItem->State() != UpgradeItemState::Unlocked || !Purse::OfAccount().Pay({float(upgrade->Cost), {}}))
        return;
    CurrentActivityTracker.AllUpgradesMade.push_back(upgrade->name);
    // Comes before the save, so that payment and upgrade are stored together, and before the
    // events, so that listeners find it bought.
    upgrade->ApplyUpgrade(Account().ArmoryUpgrades);
    CityBus().Dispatch(OnArmoryUpgradePurchaseEvent{{}, upgrade.get()}); // the waiting heroes profit at once
    Game().saveManager->SaveGameState();
    AudioSystem::TriggerEvent("OnArmoryUpgrade");
    CityBus().Dispatch(OnStateModificatedEvent());
    OnUpgradePurchased.Raise(*upgrade);
    // Has to follow the event above, whose refresh writes "armory_owned" into the same label and
    // would replace this text. Upgrades for pets don't get the hint.
    if (!upgrade->Pet() && CityManager::IsRunInProgress())
        LocalizedLabel::Show(alreadyOwnedItemBtn->Need<Label>(), {"City", "armory_next_run"});
}
