/*
 * Builds the tabs and panels of the city from its definition and keeps the counters of gold and
 * resources in step with the account. Each feature that gets a tab or a panel has one entry in
 * entries, and both a chosen tab and OpenCityFeaturePanel lead to OpenPanel, which closes the
 * other panels first. Start has to make the entries before it opens the default panel, because
 * opening looks the feature up among them. The bus refreshes the counters, while the Fly methods
 * show a gain on its way to them.
 */
#include "city/city_ui.h"

#include "app/amount_counter.h"
#include "app/popup_manager.h"
#include "city/city_bus.h"
#include "city/city_feature_panel.h"
#include "city/city_manager.h"
#include "city/resource_widget.h"
#include "city/ui_bottom_menu_bar.h"
#include "core/account.h"
#include "core/resources_manager.h"
#include "engine/motion/tween.h"
#include "engine/ui/button.h"
#include "modes/daily_challenge_manager.h"
#include "modes/daily_run_manager.h"
#include "services/crash_report_context.h"
#include "services/settings_popup.h"
#include "tutorials/tutorial_flows.h"

REFLECTION_TYPE(CityUI, Component, cityDefinition, arenaDefinition, towerDefinition, cityUIBottomMenuBar,
                cityPanelsContainer, allResourceWidgets, goldWidget, settingsButton)

void CityUI::Awake() {
    auto& bus = CityBus();
    bus.AddEventListener<OnStateModificatedEvent>(this, &CityUI::UpdateResourcesView);
    bus.AddEventListener<OnStateModificatedEvent>(this, &CityUI::UpdateGoldView);
    bus.AddEventListener<OnArenaEloReset>(this, &CityUI::UpdateGoldView); // it may have paid for a run
    settingsButton->OnClick.Add(this, &CityUI::OpenSettings);
}

void CityUI::Start() {
    PopulateAllCityButtonsFeatures();
    goldWidget->Show(Account().Gold);
    UpdateResourcesView();
    OpenDefaultCityPanel();
    // The default panel is open by now; a frame later this replaces it if another one is awaited.
    StartTask(OpenAwaitedPanel());
}

// ---- Tabs and panels

void CityUI::PopulateAllCityButtonsFeatures() {
    for (auto& feature : cityDefinition->allCityFeatures) {
        // Subfeatures are made together with their parent in CreateFeatureButton. Taking them here
        // too would give them a second entry.
        if (feature->subFeature) continue;
        // Without a button template the feature has a panel but no tab, and opening it leaves the
        // chosen tab as it was.
        if (feature->cityFeatureButtonTemplate) CreateFeatureButton(feature);
        else entries.push_back({feature, CreateFeaturePanel(*feature), nullptr, nullptr});
    }
    cityUIBottomMenuBar->CheckNotificationIcons();
    OnCityFeaturesPopulated.Raise();
}

void CityUI::CreateFeatureButton(const Shared<CityFeatureDefinition>& feature) {
    auto* made = feature->cityFeatureButtonTemplate.Instantiate(&cityUIBottomMenuBar->GetObject());
    auto& button = made->Need<FeatureButton>();
    button.localizedStringTitle = feature->titleDescription;
    button.lockedReason = feature->WhyLocked();
    button.OnSelected.Add(this, [this, feature] { OnAnyFeatureSelectedHandler(*feature); });
    entries.push_back({feature, nullptr, &button, nullptr});
    if (!feature->allSubFeatures.empty()) {
        // The parent gets a subtab of its own, so that its panel can be chosen beside those of its
        // subfeatures: two subfeatures make three subtabs and three entries. CreateSubtab does not
        // touch entries, so back() is still the parent.
        entries.back().subtab = &CreateSubtab(feature, button);
        for (auto& sub : feature->allSubFeatures)
            entries.push_back({sub, CreateFeaturePanel(*sub), nullptr, &CreateSubtab(sub, button)});
    }
    cityUIBottomMenuBar->AddNewButton(button, !CityDefinitionScriptable::IsOpen(*feature));
    // The parent is looked up afresh, since the entries added for its subfeatures may have moved
    // it in memory and it is no longer the last one.
    Find(*feature)->panel = CreateFeaturePanel(*feature);
}

FeatureSubtabButton& CityUI::CreateSubtab(const Shared<CityFeatureDefinition>& feature, FeatureButton& parent) {
    auto* made = feature->cityFeatureSubtabButtonTemplate.Instantiate(parent.subTabContainer.Get());
    auto& subtab = made->Need<FeatureSubtabButton>();
    subtab.localizedStringTitle = feature->titleDescription;
    subtab.lockedReason = feature->WhyLocked();
    subtab.featureButton = &parent;
    subtab.OnSelected.Add(this, [this, feature] { OnAnyFeatureSelectedHandler(*feature); });
    parent.allSubMenuButtons.push_back(&subtab);
    cityUIBottomMenuBar->AddNewFeatureSubTabButton(subtab, !CityDefinitionScriptable::IsOpen(*feature));
    return subtab;
}

Ref<CityFeaturePanel> CityUI::CreateFeaturePanel(const CityFeatureDefinition& feature) {
    if (!feature.cityFeaturePanelTemplate) return nullptr;
    auto* panel = feature.cityFeaturePanelTemplate.Instantiate<CityFeaturePanel>(cityPanelsContainer.Get());
    // Captures a reference and not a shared pointer, so the definition has to outlive the panel.
    // The Shared in its entry holds on to it.
    panel->OnOpenedFeaturePanel.Add(this, [&feature] { CityManager::Instance()->ShowBuildingOf(feature); });
    return panel;
}

// Compares addresses, so only the very definition object that was put into entries is found, not a
// copy of it. The pointer must not be kept while entries can still grow.
CityUI::Entry* CityUI::Find(const CityFeatureDefinition& feature) {
    auto found =
        std::find_if(entries.begin(), entries.end(), [&](auto& entry) { return entry.feature.get() == &feature; });
    return found == entries.end() ? nullptr : &*found;
}
CityFeaturePanel* CityUI::TryGetFeaturePanel(const CityFeatureDefinition& feature) const {
    auto* entry = Find(feature);
    return entry ? entry->panel.Get() : nullptr;
}
FeatureButton* CityUI::FeatureButtonOf(const CityFeatureDefinition& feature) const {
    auto* entry = Find(feature);
    return entry ? entry->button.Get() : nullptr;
}

// The feature has to have an entry, whose shared pointer is taken over as the open feature. Its
// panel may be missing: then the others are closed and none opens in their place.
void CityUI::OpenPanel(const CityFeatureDefinition& feature) {
    CloseAllCityFeaturePanels();
    currentOpenFeature = Find(feature)->feature;
    if (auto* crashes = CrashReportContext::Instance()) crashes->CachedLastCityFeatureOpened = feature.name;
    CrashReportContext::UpdatePlayerGameStateKeyMetadata(&Account());
    if (auto* panel = TryGetFeaturePanel(feature)) panel->Open();
}

void CityUI::OnAnyFeatureSelectedHandler(const CityFeatureDefinition& feature) {
    // Choosing the open feature again does nothing. OpenCityFeaturePanel profits from this too: it
    // sets currentOpenFeature before it changes the tab, so an OnSelected raised by that change
    // does not open the panel a second time.
    if (currentOpenFeature.get() != &feature) OpenPanel(feature);
}

void CityUI::OpenCityFeaturePanel(const CityFeatureDefinition& feature) {
    OpenPanel(feature);
    auto* entry = Find(feature);
    // A parent with subfeatures has both a subtab and a button; the subtab goes first because it
    // names the panel more exactly.
    if (entry->subtab) cityUIBottomMenuBar->ChangeCurrentSelectedButton(*entry->subtab);
    else if (entry->button) cityUIBottomMenuBar->ChangeCurrentSelectedButton(*entry->button);
}

// Opens nothing by itself; the panel follows when the tab reports that it was selected. The entry
// of a subfeature has no button, so for it nothing happens.
void CityUI::PressTabOf(const CityFeatureDefinition& feature) const {
    if (auto* tab = FeatureButtonOf(feature)) cityUIBottomMenuBar->Press(*tab);
}

void CityUI::OpenDefaultCityPanel() {
    ForceCloseAllCityFeaturePanels();
    OpenCityFeaturePanel(*cityDefinition->HighestPriorityFeature());
}

// What the player went away from is open again, or what the next lesson speaks about.
Task<> CityUI::OpenAwaitedPanel() {
    co_await NextFrame(); // the Basin has called its heroes
    // The exchange puts the mode back to Story, so that a return is acted on once and not again at
    // the next visit.
    auto mode = std::exchange(CityManager::GameModeCameFrom, GameModeFrom::Story);
    // The tower stands in for every mode but Arena here, and returns decides whether that choice
    // counts. From the arena the awaited feature is arenaDefinition; from the story it is the one
    // the tutorial waits for.
    auto& feature = mode == GameModeFrom::Arena ? arenaDefinition : towerDefinition;
    bool returns = mode == GameModeFrom::Arena || mode == GameModeFrom::Tower;
    auto awaited = returns ? feature : TutorialFlows::AwaitedFeature();
    if (awaited && CityDefinitionScriptable::IsOpen(*awaited)) OpenCityFeaturePanel(*awaited);
    if (mode == GameModeFrom::DailyRun) DailyRunManager::Instance()->Open();
    if (mode == GameModeFrom::ClassChallenge) DailyChallengeManager::Instance()->Open();
}

void CityUI::CloseAllCityFeaturePanels() {
    for (auto& entry : entries)
        if (entry.panel) entry.panel->Close();
}
void CityUI::ForceCloseAllCityFeaturePanels() {
    for (auto& entry : entries)
        if (entry.panel) entry.panel->ForceClose();
}

void CityUI::PopulateMissingFeatures() {
    for (auto& entry : entries) {
        // Locks are only lifted here. A feature that is not open is passed over and its buttons
        // stay as they are.
        if (!CityDefinitionScriptable::IsOpen(*entry.feature)) continue;
        if (entry.subtab) entry.subtab->SetLocked(false);
        if (entry.button) entry.button->SetLocked(false);
    }
}

void CityUI::DisableAllButtons() { cityUIBottomMenuBar->GetObject().SetActive(false); }
void CityUI::EnableAllButtons() { cityUIBottomMenuBar->GetObject().SetActive(true); }
void CityUI::ActiveBanner(bool show) { cityUIBottomMenuBar->Active(show); }
bool CityUI::IsBannerShown() const { return cityUIBottomMenuBar->IsShown(); }
void CityUI::ActiveFrame(bool show) {
    ActiveBanner(show);
    settingsButton->GetObject().SetActive(show);
}
void CityUI::BlockBannerInput(bool block) { cityUIBottomMenuBar->BlockInputAllButtons(block); }

// ---- What the account owns

void CityUI::UpdateGoldView() { goldWidget->CountTo(Account().Gold, 0.5f); }

// What is gathered before what is made of it.
std::vector<Shared<ResourceDefinition>> CityUI::ShownResources() {
    std::vector<Shared<ResourceDefinition>> shown;
    for (auto& [name, resource] : ResourcesManager::Instance()->ResourcesMap)
        if (resource->showInTown && resource->Unlocked() && resource->resourceType != ResourceType::GACHA)
            shown.push_back(resource);
    // The sell value decides first and the type only between equals: a resource worth 1 stands
    // before one worth 5, and of two worth 1 the one with the lower type value leads.
    std::stable_sort(shown.begin(), shown.end(), [](auto& a, auto& b) {
        return std::pair(a->sellValue, a->resourceType) < std::pair(b->sellValue, b->resourceType);
    });
    return shown;
}

void CityUI::UpdateResourcesView() {
    auto shown = ShownResources();
    // Widgets are given out by position, so a resource that appears in the middle pushes those
    // after it on to the next widget. With more resources than widgets, at() throws.
    for (size_t i = 0; i < shown.size(); i++)
        allResourceWidgets.at(i)->ForceSlideIn(shown[i], shown[i]->GameStateAmount());
}

void CityUI::Slide(Object& widget, bool show, float delay) {
    // A slide still under way is brought to its end first, so that two of them do not pull at the
    // same widget.
    Tween::CompleteAll(&widget);
    Tween::MoveLocalX(&widget, show ? 0 : ResourceWidget::hiddenX, 0.35f).Delay(delay);
}

void CityUI::ActiveGoldView(bool show) { Slide(*goldWidget->GetObject().Parent(), show); }

void CityUI::ActiveResourcesView(bool show) {
    resourcesAreShown = show;
    // The widgets set off one after another: the first at once, the second after 0.1, the fourth
    // after 0.3.
    for (size_t i = 0, count = ShownResources().size(); i < count; i++)
        Slide(allResourceWidgets.at(i)->GetObject(), show, float(i) * 0.1f);
}

ResourceWidget* CityUI::WidgetOf(const ResourceDefinition& resource) const {
    for (auto& widget : allResourceWidgets)
        if (widget->ResourceDefinition.get() == &resource) return widget.Get();
    return nullptr;
}

void CityUI::FlyToWidget(const ResourceDefinition& resource, const RectTransform& origin, float gain) {
    // The account has to hold the gain already. With 50 owned after a gain of 20, the widget is
    // handed 30 as the amount before and 20 as what arrives.
    if (auto* widget = WidgetOf(resource)) widget->TakeIn(origin, resource.GameStateAmount() - gain, gain);
}

void CityUI::FlyToGold(const RectTransform& origin, float gain) {
    // Puts the counter back to what it was before the gain, which the account already includes:
    // with 120 gold and a gain of 20 it shows 100 as the coins set off.
    goldWidget->Show(Account().Gold - gain);
    goldWidget->Receive({"Particles/Coins"}, origin, gain);
}

void CityUI::ActivateResourceViewWithFX(const ResourceDefinition& resource, const RectTransform& origin, float gain) {
    auto* widget = WidgetOf(resource);
    if (!widget) return;
    FlyToWidget(resource, origin, gain);
    // With all the counters out, this one is in view already and must not slide away afterwards.
    if (resourcesAreShown) return;
    Slide(widget->GetObject(), true);
    Sequence(this).Wait(3).Call(this, [this, widget = Ref<ResourceWidget>(widget)] {
        // Asked again after the wait, because ActiveResourcesView may have brought out all the
        // counters meanwhile, and this one would then leave the row alone.
        if (!resourcesAreShown) Slide(widget->GetObject(), false);
    });
}

// ---- Settings

void CityUI::ActiveSettingsButton(bool enable) { settingsButton->SetInteractable(enable); }

void CityUI::OpenSettings() {
    auto* settings = PopupManager::Instance()->OpenPopup<SettingsPopup>("SettingsPopup");
    settings->OnClose.Add(this, &CityUI::OnSettingsClose);
    settings->OnReturnToMenuConfirmed.Add(this, &CityUI::OnReturnToMenuConfirmed);
    // Stays off until OnSettingsClose, so that the button cannot open a second popup over the
    // first.
    ActiveSettingsButton(false);
}
void CityUI::OnSettingsClose(BasePopUp*) { ActiveSettingsButton(true); }
void CityUI::OnReturnToMenuConfirmed() {
    if (auto* panel = TryGetFeaturePanel(*currentOpenFeature)) panel->Leave();
}
