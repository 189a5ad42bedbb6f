// What the buttons of the developer's panel do to the game that is being played.
#include "app/scene_transition_manager.h"
#include "battle/combatants/enemy_ai_base.h"
#include "city/city_bus.h"
#include "core/account.h"
#include "core/current_run.h"
#include "core/game_events.h"
#include "core/quest_events.h"
#include "core/resource_definition.h"
#include "core/run_mode_records.h"
#include "core/save_manager.h"
#include "devtools/run_gatherer_manager.h"
#include "engine/numbers.h"
#include "engine/storage/preferences.h"
#include "engine/ui/drop_down.h"
#include "engine/ui/text_input.h"
#include "events/encounter_popup.h"
#include "map/map.h"
#include "modes/tower_map_plan.h"
#include "services/crash_report_context.h"
#include "tutorials/tutorial_data.h"
#include "tutorials/tutorial_manager.h"
#include "zones/tower_manager.h"
#include "zones/zone_definition.h"

namespace {

// To the next map of the run or back to the one before, as if the hero had gone there.
class DebugChangeZone : public Component {
    REFLECT_TYPE(DebugChangeZone, Component, nextBtn, prevBtn, optionLbl)

    Ref<Button> nextBtn, prevBtn;
    Ref<Label> optionLbl;

    void Awake() override {
        nextBtn->OnClick.Add(this, [this] { Go(1); });
        prevBtn->OnClick.Add(this, [this] { Go(-1); });
    }
    // The run may have moved on while the panel was closed, so the buttons are worked out anew
    // each time it opens.
    void OnEnable() override { Refresh(); }

    // Null without a run. Refresh and Go also take null to mean that the run is not in the tower,
    // and then go by the record's mapLevel.
    static TowerState* Tower() { return Game().playerState ? TowerManager::SelectedTowerState() : nullptr; }

    void Refresh() {
        auto zone = Game().playerState ? Game().CurrentZoneDefinition() : nullptr;
        auto* tower = Tower();
        int level = !zone ? 0 : tower ? tower->CurrentFloor : Record().mapLevel;
        size_t count = !zone   ? 0
                       : tower ? TowerManager::Instance()->allFloorTowerMapDefinitions.size()
                               : zone->mapDefinitions.size();
        // Without a run both numbers are 0, and 0 < 0 turns the button off as well. A tower must
        // be initialized before it can be climbed.
        nextBtn->SetInteractable(level < int(count) && (!tower || tower->Initialized));
        // There is no way back down a tower, so this works only on the maps of a zone.
        prevBtn->SetInteractable(zone && !tower && level > 0);
        optionLbl->text = zone ? Record().zoneLevel + "-" + std::to_string(level) : "No run";
    }

    void Go(int step) {
        Record().enemiesSeen.clear();
        Record().completedMaps.clear();
        Record().LeaveMap();
        // ClimbTo takes no step: the button back is off in a tower, so only a step of 1 is
        // expected here.
        if (auto* tower = Tower()) ClimbTo(*tower);
        else Map::GoToMap(Record().mapLevel + step);
        Refresh();
    }

    // On any node there that a way leads over: the map of the tower asks for the next one.
    static void ClimbTo(TowerState& tower) {
        // The plan is built again from the tower's seed instead of being read from the open map.
        // The floor is looked up before CurrentFloor is raised, as the visited node belongs to the
        // floor being left.
        auto floor = TowerMapPlan(tower.MapSeed).floors.at(size_t(tower.CurrentFloor));
        // Takes the first node that is not hidden and stores its position: if the first two are
        // hidden, 2 goes into VisitedNodes.
        auto node = std::ranges::find(floor, false, &TowerMapPlan::Node::hidden);
        tower.CurrentFloor++;
        tower.VisitedNodes.push_back(int(node - floor.begin()));
        // Both saves come before the change of scene, so the new floor is already recorded when
        // the map opens.
        Game().SavePlayerState();
        Game().saveManager->SaveGameState();
        Game().sceneTrantitionManager->ChangeScene(Scene::MapV2);
    }
};

// Any amount of any resource: for the account in the city, else for the run.
class DebugResourcesTab : public Component {
    REFLECT_TYPE(DebugResourcesTab, Component, dropdown, addButton, amountField)

    Ref<DropDown> dropdown;
    Ref<Button> addButton;
    Ref<TextInput> amountField;
    std::vector<Shared<ResourceDefinition>> allResources;

    void Start() override {
        allResources = Definitions::Folder<ResourceDefinition>("ResourcesTypes");
        // Options are added in the order of allResources, so the drop-down's value serves as an
        // index into it in AddResource. Sorting one of them alone would hand out the wrong
        // resource.
        for (auto& resource : allResources) dropdown->AddOption(resource->name);
        addButton->OnClick.Add(this, &DebugResourcesTab::AddResource);
    }

    void AddResource() {
        auto amount = ParseNumber(amountField->Text());
        // Text that is no number adds nothing.
        if (!amount) return;
        auto& resource = *allResources.at(size_t(dropdown->Value()));
        // In the city the account is saved at once and the bus is told, so that listeners can show
        // the new amount. In a battle or on the map only the run's record changes, with no save
        // here; anywhere else the click does nothing.
        if (GameManager::InCity()) {
            Account().resources.Add(resource, *amount);
            Game().saveManager->SaveGameState(false);
            CityBus().Dispatch(OnStateModificatedEvent());
        } else if (GameManager::InBattle() || GameManager::InMap()) Record().resources.Add(resource, *amount);
    }
};

// Fifty victories over everybody in the encounter that is open, and over the land: what lore asks for.
class DebugQuestLoreButton : public Component {
    REFLECT_TYPE(DebugQuestLoreButton, Component, questLoreButton)

    Ref<Button> questLoreButton;

    void Start() override { questLoreButton->OnClick.Add(this, &DebugQuestLoreButton::Push); }

    void Push() {
        auto& quests = *QuestEvents::Instance();
        // Either half may be missing: without an open encounter only the zone counts, without a
        // run only the enemies, and with neither nothing is raised.
        auto* encounter = Scenes::FindFirst<EncounterPopup>();
        auto zone = Game().CurrentPlayerState() ? Game().CurrentZoneDefinition() : nullptr;
        for (int i = 0; i < 50; i++) {
            if (encounter)
                for (auto& enemy : encounter->AllEnemies) quests.OnMosterKilled.Raise(enemy->enemyID);
            if (zone) quests.OnZoneCompleted.Raise(*zone, Record().Class);
        }
    }
};

// Holds no button and attaches no handler; DeleteData is offered through reflection instead.
class DebugRunsDataButton : public Component {
    REFLECT_TYPE(DebugRunsDataButton, Component)
    REFLECT_METHODS(DeleteData)

    void DeleteData() { RunGathererManager::Instance()->DeleteData(); }
};

// No lesson any more. Once is enough for a device.
class DebugTutorialButton : public Component {
    REFLECT_TYPE(DebugTutorialButton, Component, skipButton)

    Ref<Button> skipButton;

    void Start() override {
        // Any value but 0 means that the lessons were already skipped on this device, so the
        // button hides and gets no handler.
        if (Preferences::GetInt("tutorial") != 0) GetObject().SetActive(false);
        else skipButton->OnClick.Add(this, &DebugTutorialButton::Skip);
    }

    void Skip() {
        GetObject().SetActive(false);
        // In this class the flag only keeps the button away next time. The lessons themselves are
        // completed one by one below, for every definition in the folder.
        Preferences::SetInt("tutorial", 1);
        for (auto& lesson : Definitions::Folder<TutorialData>("TutorialData"))
            TutorialManager::Instance()->CompleteTutorial(lesson->tutorial);
    }
};

// Whether errors arrive where crashes are reported.
class MiscDebugPanel : public Component {
    REFLECT_TYPE(MiscDebugPanel, Component, crashReportExceptionBtn)

    Ref<Button> crashReportExceptionBtn;

    void Start() override {
        crashReportExceptionBtn->OnClick.Add(this, [] {
            // Logged before the throw, since nothing after it would run. The exception is not
            // caught here, so it leaves the click handler as a real error would.
            CrashReportContext::Log("Adding Logs To Exception");
            throw std::runtime_error("Test exception please ignore");
        });
    }
};

} // namespace
