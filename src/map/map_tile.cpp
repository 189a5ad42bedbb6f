/*
 * Holds the rules for what waits on a tile, with the key and the door as special cases. Content
 * and seed come from outside; Init then settles them against the run's record, which knows a tile
 * by its sibling index, so the order of the tiles must not change during a run. ClearTile empties
 * the tile, enters it in that record and tells its listeners. Key and door look at the run's
 * hasKey instead of their own type.
 */
#include "map/map_tile.h"

#include "app/audio_system.h"
#include "core/game_manager.h"
#include "core/player_state.h"
#include "map/map_tile_view.h"
#include "zones/zone_definition.h"

REFLECTION_TYPE(MapTile, Component, startingTile, isOcupated, type, popupName)
REFLECTION_TYPE(KeyMapTile, MapTile)
REFLECTION_TYPE(DoorMapTile, MapTile)

static const HeroRecord& Record() { return Game().CurrentPlayerState(); }

// Whatever was finished here moves its chance on, so that the next event of a chain draws anew. The run's record knows
// it: who leaves and comes back draws the same.
void MapTile::SetSeed(int newSeed) {
    // The plain seed is kept and only the streams start further on. So SetSeed(Seed()) can be
    // called again at will and just restarts them.
    seed = newSeed;
    int begin = seed;
    // A tile recorded twice starts its streams from the second number in the chain: seed, Next of
    // it, Next of that. Without a record the seed is used as it is.
    if (auto& record = Record())
        for (auto finished = std::ranges::count(record->completedTile, Index()); finished > 0; finished--)
            begin = SeededRandom(begin).Next();
    seeds = ::SeedSubSystem(begin);
}

void MapTile::Init() {
    auto& record = Record();
    auto isCleared = [&] {
        auto& cleared = record->completedTile;
        return std::find(cleared.begin(), cleared.end(), Index()) != cleared.end();
    };
    // A tile found in the record comes back empty. This is settled first, because the lines below
    // derive the popup, the blocking and the icon from the type. An encounter gets its popup name
    // in any case, while an event keeps one it was given.
    if (type == MapTileType::NONE || (record && isCleared())) {
        type = MapTileType::NONE;
        popupName.clear();
        currentEnemy.clear();
        currentEvent = nullptr;
    } else if (type == MapTileType::ENCOUNTER) popupName = "EncounterPopup";
    else if (type == MapTileType::EVENT && popupName.empty()) popupName = "EventPopup";
    // Of the custom tiles only the one with RestCursedPopup blocks the way.
    isOcupated = type == MapTileType::ENCOUNTER || type == MapTileType::EVENT ||
                 (type == MapTileType::CUSTOM && popupName == "RestCursedPopup");
    // Comes last, as the view picks its icon by the final type and popup name.
    if (view) view->Setup(*this);
}

void MapTile::ClearTile() {
    // Has to be read before isOcupated is reset below.
    Game().propagateFromLastCompletedMapTile = isOcupated; // what it blocked is in reach now
    popupName.clear();
    currentEnemy.clear();
    currentEvent = nullptr;
    resourceData.reset();
    type = MapTileType::NONE;
    isOcupated = false;
    if (view) view->RemoveIcon();
    if (auto& record = Record()) {
        record->playerTileIndex = Index();
        record->MarkAsCompleted(Index());
    }
    // Raised last, so that listeners find the tile empty and the record, if there is one, up to
    // date.
    OnTileCleared.Raise(this);
}

const MapTileConnection* MapTile::ConnectionTo(const MapTile& tile) const {
    auto found =
        std::find_if(connections.begin(), connections.end(), [&](auto& each) { return each.endTile == &tile; });
    return found == connections.end() ? nullptr : &*found;
}

std::string MapTile::BattleEnviroment() const {
    auto zone = Game().CurrentZoneDefinition();
    auto& path = hardCodedBattleEnviroment || !zone ? hardCodedBattleEnviroment.path : zone->defaultEnviroment.path;
    // The part after the last slash: "A/B/Cave" gives "Cave". Without a slash, npos + 1 wraps to 0
    // and the whole path is the name.
    return path.substr(path.rfind('/') + 1);
}

void KeyMapTile::Init() {
    MapTile::Init();
    auto& run = Game().playerState;
    // The view has been set up by now, so a run that comes back with the key in hand can tell it
    // at once.
    if (run && run->hasKey) ClearKey();
}
bool KeyMapTile::IsWorthAVisit() const {
    auto& run = Game().playerState;
    return run && !run->hasKey;
}
// Picture and sound only; the run's hasKey is not changed here.
void KeyMapTile::GrabKey() {
    if (view) view->Trigger("Grabbed");
    AudioSystem::TriggerEvent("OnKeyGrabbed");
}
void KeyMapTile::ClearKey() {
    if (view) view->Trigger("clear");
}

bool DoorMapTile::CanOpen() const {
    auto& run = Game().playerState;
    return run && run->hasKey;
}

Task<bool> DoorMapTile::OpenDoor() {
    // Asked once, so that the answer still fits what was shown after the waits below. Without a
    // view there is no wait at all.
    bool opens = CanOpen();
    if (opens) AudioSystem::TriggerEvent("OnDoorOpened");
    if (view) {
        view->Trigger(opens ? "open" : "tryOpen");
        if (opens) co_await NextFrame(); // then it begins
        // The length is read only after that frame, when it is the opening that plays and no
        // longer the state before.
        if (opens) co_await Seconds(view->AnimationLength());
    }
    co_return opens;
}
