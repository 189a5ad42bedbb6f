// The interface of the city: a tab and a panel for each feature, what the account owns, and the way to the settings.
#pragma once

#include "city/city_feature.h"
#include "core/game_events.h"

class AmountCounter;
class BasePopUp;
class Button;
class CityFeaturePanel;
class FeatureButton;
class FeatureSubtabButton;
class ResourceWidget;
class UIBottomMenuBar;

class CityUI : public Component {
public:
    REFLECTED_TYPE(CityUI)

    Event<> OnCityFeaturesPopulated; // nobody listens yet

    const Shared<CityFeatureDefinition>& CurrentOpenFeature() const { return currentOpenFeature; }
    CityFeaturePanel* TryGetFeaturePanel(const CityFeatureDefinition& feature) const;
    FeatureButton* FeatureButtonOf(const CityFeatureDefinition& feature) const;

    void OpenCityFeaturePanel(const CityFeatureDefinition& feature); // and chooses its tab
    void PressTabOf(const CityFeatureDefinition& feature) const;     // if it has one
    void OpenDefaultCityPanel();                                     // or that of the lesson that waits
    void CloseAllCityFeaturePanels();                                // that are open
    void ForceCloseAllCityFeaturePanels();
    void PopulateMissingFeatures(); // after something was built

    void DisableAllButtons(); // the bottom bar
    void EnableAllButtons();
    void ActiveBanner(bool show);
    bool IsBannerShown() const;
    void BlockBannerInput(bool block);
    void ActiveSettingsButton(bool enable);
    void ActiveFrame(bool show); // the bar and the settings

    // What the account owns, from the left edge.
    void ActiveGoldView(bool show);
    void ActiveResourcesView(bool show);
    AmountCounter& GoldWidget() const { return *goldWidget; }
    static std::vector<Shared<ResourceDefinition>> ShownResources(); // in their order
    // What the account has just gained flies to its counter.
    void FlyToWidget(const ResourceDefinition& resource, const RectTransform& origin, float gain);
    void FlyToGold(const RectTransform& origin, float gain);
    // The same with a counter that comes for it and goes again.
    void ActivateResourceViewWithFX(const ResourceDefinition& resource, const RectTransform& origin, float gain);

protected:
    void Awake() override;
    void Start() override;

private:
    struct Entry {
        Shared<CityFeatureDefinition> feature;
        Ref<CityFeaturePanel> panel; // none while nobody has moved in
        Ref<FeatureButton> button;   // none: another panel leads to it
        Ref<FeatureSubtabButton> subtab;
    };

    void PopulateAllCityButtonsFeatures();
    void CreateFeatureButton(const Shared<CityFeatureDefinition>& feature);
    FeatureSubtabButton& CreateSubtab(const Shared<CityFeatureDefinition>& feature, FeatureButton& parent);
    Ref<CityFeaturePanel> CreateFeaturePanel(const CityFeatureDefinition& feature);
    Entry* Find(const CityFeatureDefinition& feature);
    const Entry* Find(const CityFeatureDefinition& feature) const { return const_cast<CityUI*>(this)->Find(feature); }
    void OpenPanel(const CityFeatureDefinition& feature);
    Task<> OpenAwaitedPanel();
    void OnAnyFeatureSelectedHandler(const CityFeatureDefinition& feature);

    void UpdateResourcesView();
    void UpdateGoldView();
    ResourceWidget* WidgetOf(const ResourceDefinition& resource) const;
    static void Slide(Object& widget, bool show, float delay = 0);

    void OpenSettings();
    void OnSettingsClose(BasePopUp* popup);
    void OnReturnToMenuConfirmed();

    Shared<CityDefinitionScriptable> cityDefinition;
    Shared<CityFeatureDefinition> arenaDefinition, towerDefinition;
    Ref<UIBottomMenuBar> cityUIBottomMenuBar;
    Ref<Object> cityPanelsContainer;
    std::vector<Ref<ResourceWidget>> allResourceWidgets; // at least as many as there are resources to show
    Ref<AmountCounter> goldWidget;
    Ref<Button> settingsButton;
    bool resourcesAreShown = false;

    std::vector<Entry> entries; // parents before what stands on their tabs
    Shared<CityFeatureDefinition> currentOpenFeature;
};
