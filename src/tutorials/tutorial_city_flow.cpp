// The lessons of the city: from the first arrival to the first run of one's own, and each building when it is first
// seen.
#include "app/popup_manager.h"
#include "city/armory_ui.h"
#include "city/city_bus.h"
#include "city/city_feature.h"
#include "city/city_feature_panel.h"
#include "city/city_manager.h"
#include "city/city_ui.h"
#include "city/shrine_panel_button.h"
#include "city/town_hall_upgrade_scriptable.h"
#include "core/account.h"
#include "core/save_manager.h"
#include "engine/ui/canvas.h"
#include "engine/ui/pointer_system.h"
#include "tutorials/tutorial_flows.h"
#include "tutorials/tutorial_manager.h"
#include "tutorials/tutorial_popup.h"
#include "tutorials/tutorial_steps.h"

using enum TutorialType;

namespace {

TutorialManager& Lessons() { return *TutorialManager::Instance(); }
constexpr auto knows = TutorialManager::HasCompletedTutorial;

Shared<CityFeatureDefinition> Feature(const std::string& name) {
    return Definitions::Find<CityFeatureDefinition>("CityFeatures/" + name);
}

CityFeaturePanel* PanelOf(const CityManager& city, const std::string& feature) {
    return city.UI().TryGetFeaturePanel(*Feature(feature));
}

// Until it is open and nothing else wants the player, who may have gone elsewhere meanwhile.
Task<> Enter(const CityManager& city, std::string feature) {
    auto& panel = *PanelOf(city, feature);
    co_await Until([] { return PointerSystem::IsEnabled(); }); // a building that rises opens its panel by itself
    do {
        if (!panel.Focused()) city.UI().OpenCityFeaturePanel(*Feature(feature));
        co_await TutorialFlows::Calm();
    } while (!panel.Focused());
}

// The first purchases never fail for want of money.
void TopUp(const Price& price) {
    auto purse = Purse::OfAccount();
    Price missing{std::max(0.f, price.gold - purse.Gold()), {}};
    for (auto& [resource, quantity] : price.resources)
        if (purse.Amount(*resource) < quantity)
            missing.resources.push_back({resource, quantity - purse.Amount(*resource)});
    if (missing.gold == 0 && missing.resources.empty()) return;
    purse.Earn(missing);
    Game().saveManager->SaveGameState();
    CityBus().Dispatch(OnStateModificatedEvent());
}

// Completed with what it asks for, which may also be there already, or by who waves it away: nobody is asked twice, nor
// paid twice for it.
Task<> ShowUntil(TutorialType lesson, std::function<bool()> isDone) {
    Ref<TutorialPopup> popup = isDone() ? nullptr : Lessons().ShowTutorial(lesson);
    co_await Until([&] { return isDone() || !popup || popup->IsClosing(); });
    if (popup) popup->Close();
    Lessons().CompleteTutorial(lesson);
}

Task<> BuildTheArmory(CityManager& city) {
    auto armory = Definitions::Find<TownHallUpgradeScriptable>("TownHallUpgrades/CutleryDrawer");
    if (!armory->IsUnlocked()) {
        co_await Enter(city, "TownHall");
        TopUp(armory->Cost());
    }
    co_await ShowUntil(City_BuildArmory_Step_1, [&] { return armory->IsUnlocked(); });
}

Task<> BuyTheFirstUpgrade(CityManager& city) {
    auto bath = Definitions::Find<ArmoryItemScriptable>("ArmoryUpgrades/WarriorWarmBath");
    if (!bath->IsBought()) {
        co_await Enter(city, "Armory");
        TopUp({float(bath->Cost), {}});
        auto& armory = *PanelOf(city, "Armory")->GetObject().GetInChildren<ArmoryUI>();
        armory.ShowPage(bath->armoryUpgradeType);
        armory.SelectArmoryItem(*armory.TileOf(*bath));
    }
    co_await ShowUntil(City_ArmoryUpgrade, [&] { return bath->IsBought(); });
}

Task<> ShowTheTown(CityManager& city) {
    if (Lessons().IsDue(City_IntroTutorial_Step_1)) {
        for (auto* button : Scenes::FindAll<BaseShrinePanelButtonUI>(true)) button->HideForThisVisit();
        co_await TutorialFlows::Calm();
        co_await Lessons().ShowOnce(City_IntroTutorial_Step_1);
    }
    if (Lessons().IsDue(City_BuildArmory_Step_1)) co_await BuildTheArmory(city);
    if (Lessons().IsDue(City_ArmoryUpgrade) && TownHall().isArmoryUnlocked()) co_await BuyTheFirstUpgrade(city);
    if (!Lessons().IsDue(City_IntroTutorial_Step_2)) co_return;
    if (CityManager::IsRunInProgress()) co_return Lessons().CompleteTutorial(City_IntroTutorial_Step_2);
    co_await TutorialFlows::Calm();
    co_await Lessons().ShowOnce(City_IntroTutorial_Step_2);
}

// What is explained when its panel is open and there is something to explain.
struct FirstSight {
    TutorialType lesson;
    const char* feature;
    bool (*isThere)();
};
const FirstSight firstSights[] = {
    {City_ShrineUpgrade_Step_1, "Shrine",
     [] { return TownHall().isShrineUpgraded() && !CityManager::IsRunInProgress(); }},
    {Stylist_Step_1, "Shrine", [] { return TutorialSteps::Find("NewHero/DressUp") != nullptr; }},
    {City_TavernUpgrade, "Tavern", [] { return true; }},
    {City_RefineryUpgrade, "Refinery", [] { return true; }},
    {City_Tower_Step_1, "EndlessTower", [] { return !Account().AllTowerStates.empty(); }},
};

} // namespace

// Nobody is led through the town from a place without its bar.
static bool IsAwayFromTown() { return CityManager::Instance() && !CityManager::Instance()->UI().IsBannerShown(); }

Task<> TutorialFlows::Calm() {
    for (float calm = 0; calm < 0.4f;) {
        co_await NextFrame();
        bool isBusy = IsAwayFromTown() || TutorialManager::TutorialActive() || !PointerSystem::IsEnabled() ||
                      Canvas::Cover(nullptr);
        calm = isBusy ? 0 : calm + Clock::deltaTime;
    }
}

Task<> TutorialFlows::InCity(CityManager& city) {
    co_await NextFrame(); // its panels are there
    co_await ShowTheTown(city);
    while (true) {
        co_await Calm();
        auto* armory = PanelOf(city, "Armory"); // whoever builds it later than he was told to
        if (armory && armory->Focused() && Lessons().IsDue(City_ArmoryUpgrade)) co_await BuyTheFirstUpgrade(city);
        for (auto& [lesson, feature, isThere] : firstSights) {
            auto* panel = PanelOf(city, feature);
            if (!panel || !panel->Focused() || !Lessons().IsDue(lesson) || !isThere()) continue;
            co_await Lessons().ShowOnce(lesson);
            break;
        }
    }
}

Shared<CityFeatureDefinition> TutorialFlows::AwaitedFeature() {
    if (!knows(City_IntroTutorial_Step_1)) return nullptr;
    if (!knows(City_BuildArmory_Step_1)) return Feature("TownHall");
    bool leadsOn = !knows(City_ArmoryUpgrade) || !knows(City_IntroTutorial_Step_2);
    if (leadsOn && TownHall().isArmoryUnlocked()) return Feature("Armory");
    bool hasChampion = !Account().AllTowerStates.empty();
    return hasChampion && !knows(City_Tower_Step_1) ? Feature("EndlessTower") : nullptr;
}
