// A run goes on where it was left: with the dialog that was open on the hero's tile.
#include "battle/combatants/ally_scriptable.h"
#include "battle/combatants/enemy_ai_base.h"
#include "battle/flow/encounter_data.h"
#include "core/asset_data_manager.h"
#include "core/current_run.h"
#include "core/save_manager.h"
#include "engine/log.h"
#include "events/map_event_actions.h"
#include "map/map.h"
#include "map/map_ui.h"
#include "map/map_utils.h"
#include "map/option_popup.h"
#include "services/crash_report_context.h"

// Picks one thing to go on with: a dialog that can be opened again comes first, and an event due
// after a battle opens only if there is none.
void Map::CheckForLastOpenedPopup() {
    auto& record = Record();
    if (std::exchange(record.CameFromBattle, false)) {
        // The battle has settled that dialog. This is saved at once, so loading again does not
        // bring it back.
        record.lastPopupOpened.reset();
        Game().saveManager->SaveGameState();
    }
    auto resume = record.lastPopupOpened;
    if (resume && !resume->popupName.empty()) {
        // An event still waiting in afterBattleEventID stays in the record for a later time.
        if (ReopenTile(*resume)) return;
        Log::Error(resume->popupName + " cannot open again with what was saved");
        record.lastPopupOpened.reset();
    }
    if (record.afterBattleEventID > 0) OpenEventAfterBattle();
}

// A fight that an event began is remembered by its first enemy.
static bool IsByEvent(const EnemyAIBase& first) {
    // Without the check for empty, an enemy with an empty id would count as begun by an event.
    auto& startedBy = Record().SavedEventData;
    return !startedBy.empty() && startedBy == first.enemyID;
}

// Builds the fight again from the saved names. It answers null if no enemies can be read, and
// ReopenTile then gives up.
static std::shared_ptr<EncounterData> SavedEncounter(const LastPopupOpened& resume, MapTile& tile, bool isBossMap) {
    auto enemies = MapUtils::ReadEnemies(resume.enemyName);
    if (enemies.empty()) return nullptr;
    // A fight against a clone makes its own encounter, so the saved ally and the seeds below play
    // no part in it.
    if (auto* reflection = MapEventActionFightClone::Find(enemies[0]->enemyID)) return reflection->MakeEncounter(tile);
    bool isByEvent = IsByEvent(*enemies[0]);
    auto& allies = AssetDataManager::Instance()->AllAllyByID();
    auto ally = allies.find(resume.allyID);
    // A fight begun by an event takes its seed from EnemySeededSystem instead of the tile, and is
    // no boss fight even on a boss map. An ally whose id is not found is left out.
    return std::make_shared<EncounterData>(
        Encounter{.enemies = enemies,
                  .environment = tile.BattleEnviroment(),
                  .seed = isByEvent ? tile.SeedSubSystem().EnemySeededSystem.seedTest : tile.Seed(),
                  .isBoss = isBossMap && !isByEvent,
                  .ally = ally == allies.end() ? nullptr : ally->second});
}

// Answers whether all that it needs is still known.
bool Map::ReopenTile(const LastPopupOpened& resume) {
    // Everything is checked before the popup opens, so a failure leaves no empty dialog on the
    // screen.
    if (!Object::HasTemplate("Popups/" + resume.popupName)) return false;
    auto event = resume.type == PopupType::EVENT ? AssetDataManager::Instance()->GetMapEvent(resume.eventID) : nullptr;
    auto encounter =
        resume.type == PopupType::ENCOUNTER ? SavedEncounter(resume, *currentPlayerTile, currentMap->BossMap) : nullptr;
    // A CUSTOM popup needs neither event nor encounter; the other types cannot do without theirs.
    if (resume.type != PopupType::CUSTOM && !event && !encounter) return false;

    auto* popup = mapUI->OpenPopup(resume.popupName);
    if (event) {
        CrashReportContext::TrackActionOpenEvent(event->name, "Last Opened Popup");
        popup->SetupMapEvent(event);
    } else if (encounter) {
        std::vector<std::string> names;
        for (auto& enemy : encounter->EnemyBrainInstance) names.push_back(enemy->enemyName);
        CrashReportContext::TrackActionOpenEncounter(names, "Last Opened Popup");
        popup->SetupEnemy(encounter, IsByEvent(*encounter->EnemyBrainInstance[0]));
    }
    AfterOpening(*popup);
    return true;
}

// An earlier decision has its consequences now.
void Map::OpenEventAfterBattle() {
    auto& record = Record();
    // The id is taken out of the record as it is read, so an unknown event is reported once and
    // not tried again.
    float id = std::exchange(record.afterBattleEventID, 0.f);
    auto event = AssetDataManager::Instance()->GetMapEvent(id);
    if (!event) return Log::Error("there is no event " + std::to_string(int(id)));
    auto* popup = mapUI->OpenPopup(event->EventPopupTemplate);
    // Noted with template and id, which is what ReopenTile needs to bring the event back if the
    // run is left now.
    record.lastPopupOpened = {.type = PopupType::EVENT, .popupName = event->EventPopupTemplate, .eventID = id};
    popup->SetupMapEvent(event);
    CrashReportContext::TrackActionOpenEvent(event->name, "afterBattleEventID");
}
