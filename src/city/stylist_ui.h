// The wardrobe, where a hero is dressed: one look for the road, another one for the arena.
#pragma once

#include "city/city_feature_panel.h"
#include "core/player_derav_skin_selection.h"
#include "engine/definition.h"

class Button;
class CityFeatureDefinition;
class ClassScriptable;
class ParticleSystem;
class PlayerViewLoader;
class RecyclingList;
class SkinItem;
class StylistRotationInput;
class UIBottomMenuBar;
enum class SkinItemCategory;

class StylistUI : public CityFeatureUI {
public:
    REFLECTED_TYPE(StylistUI)

    // In place of the panel at hand, which comes back afterwards.
    static void Open(const std::string& className, bool isArena);

    // Owned, won some day, and never looked at.
    static bool IsNew(const SkinItem& skin);
    static bool ShouldStylistShowNewItemsNotificationForClass(const ClassScriptable& playerClass);

    // Called by the tiles.
    void Choose(const SkinItem& skin);                 // that the player owns
    void ChooseStyle(const SkinItem& skin, int style); // worn at once, or to be looked at and bought

protected:
    void Awake() override;
    void OnPanelOpenedHandler() override;

private:
    void ClosePanel();
    void ShowTab(int index);
    void UpdateView();
    void ShowNews(); // on the tabs
    void ScrollToNewOrWorn();
    std::vector<const SkinItem*> SkinsOnShow() const; // of this tab, as they are ordered
    void PickRandomStyle();
    void MarkAsSeen(const SkinItem& skin);
    void Wear(const SkinItem& skin, int style);
    void UpdateSkin(); // after every change of the look
    Task<> Rejoice();
    SkinItemCategory Category() const; // of this tab
    const SkinItem* Worn() const;
    PlayerDeravSkinSelection& CurrentHeroSkins() const; // the saved one

    Ref<Button> closeButton, randomButton;
    Ref<UIBottomMenuBar> tabs;
    Ref<RecyclingList> items;
    Ref<PlayerViewLoader> hero;
    Ref<ParticleSystem> sparks;
    Ref<StylistRotationInput> stylistRotationInput;

    Shared<ClassScriptable> classType;
    bool isArena = false;
    int selectedTabIndex = 0;
    Shared<CityFeatureDefinition> cameFrom;
    TaskHandle rejoicing;
};
