// The armory's panel: a page of upgrades for each class of heroes and one for the pets. What was bought frees the
// ones behind it.
#pragma once

#include "city/activity_trackers.h"
#include "city/armory_item_scriptable.h"
#include "city/city_feature_panel.h"
#include "core/game_events.h"

class Button;
class ChangeClassButton;
class Image;
class Label;
class PlayerViewLoader;

enum class UpgradeItemState { Purchased, Unlocked, Locked };

// A tile of a page.
class ArmoryUpgradeItem : public Component {
public:
    REFLECTED_TYPE(ArmoryUpgradeItem)

    Event<ArmoryUpgradeItem&> OnSelected;
    Shared<ArmoryItemScriptable> upgrade;

    void Setup(Shared<ArmoryItemScriptable> upgrade);
    void UpdateView(); // hops when it has just been freed
    void ShowSelected(bool selected);
    UpgradeItemState State() const { return itemState; }

private:
    Ref<Image> background, icon;
    SpriteRef openSprite, lockedSprite;
    Ref<Object> purchased, locked, outline;
    UpgradeItemState itemState = UpgradeItemState::Purchased;
};

class ArmoryUI : public VisitedFeatureUI<OnArmoryPanelOpenedEvent, OnArmoryPanelClosedEvent, ArmoryActivityTracker> {
public:
    REFLECTED_TYPE(ArmoryUI)

    Event<const ArmoryItemScriptable&> OnUpgradePurchased;

    void ShowPage(ArmoryUpgradeType page);
    void SelectArmoryItem(ArmoryUpgradeItem& tile);
    ArmoryUpgradeItem* TileOf(const ArmoryItemScriptable& upgrade) const; // on the page that is shown, or none
    void OnPurchaseCurrentSelectedUpgrade();

protected:
    void Awake() override;
    void Start() override;

private:
    struct Link {
        Ref<Image> line;
        Ref<ArmoryUpgradeItem> to;
    };

    void ShowHeroes() { ShowPage(heroPage); }
    void ShowPets() { ShowPage(ArmoryUpgradeType::PET); }
    void OnClassSelected(PlayerClass playerClass);
    void AddPet(Shared<PetScriptable> pet, float height);
    void AddLink(const ArmoryUpgradeItem& from, ArmoryUpgradeItem& to);
    void UpdateItemsState();
    void UpdateButtonState();

    Ref<Button> classesArmoryTabButton, petsArmoryTabButton;
    Ref<Object> lockedPetsTab; // in the place of the other as long as there is no stable
    Ref<ChangeClassButton> changeClassButton;
    Ref<PlayerViewLoader> hero; // whom it is for
    Ref<Object> tree;
    TemplateRef tileTemplate, petTileTemplate, petTemplate, linkTemplate;
    std::vector<vec2> heroPlaces, petPlaces; // of the tiles, in the order of the upgrades
    float petColumn = 0;                     // where each pet stands, before its row of tiles

    Ref<Object> selectedUpgradePanel, buttonsContainer;
    Ref<Label> selectedUpgradeTitle, selectedUpgradeDescription, priceLabel;
    Ref<Image> selectedUpgradeIcon;
    Ref<Button> purchaseItemBtn;
    Ref<Object> alreadyOwnedItemBtn, lockedItemBtn;

    ArmoryUpgradeType page = ArmoryUpgradeType::SHRINE, heroPage = ArmoryUpgradeType::WARRIOR;
    std::vector<Ref<ArmoryUpgradeItem>> tiles;
    std::vector<Link> links;
    Ref<ArmoryUpgradeItem> selectedItem;
    std::map<ArmoryUpgradeType, Shared<ArmoryItemScriptable>> selectedByPage;
};
