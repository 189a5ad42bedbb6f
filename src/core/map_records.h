// The run map as saves hold it.
#pragma once

#include "engine/reflect.h"

enum class MapTileType { ENCOUNTER, EVENT, CUSTOM, NONE, RESOURCE };
REFLECT_ENUM(MapTileType, ENCOUNTER, EVENT, CUSTOM, NONE, RESOURCE)

struct MapTileMemento {
    std::string id;   // name of the tile's object in the map's template
    std::string data; // its content: enemies, an event, a dialog, a resource
    int seed = 0;
    MapTileType type = MapTileType::ENCOUNTER;

    REFLECTED(MapTileMemento)
};
struct MapMemento {
    std::vector<MapTileMemento> tilesData;

    REFLECTED(MapMemento)
};

// An earlier decision of this run that a map event asks for.
struct MapEventRequirement {
    std::string eventName;
    std::string decision;

    REFLECTED(MapEventRequirement)
};

// The dialog of a map tile that opens again when the run is resumed.
enum class PopupType { ENCOUNTER, EVENT, CUSTOM };
REFLECT_ENUM(PopupType, ENCOUNTER, EVENT, CUSTOM)

struct LastPopupOpened {
    PopupType type = PopupType::ENCOUNTER;
    std::string popupName; // of a custom dialog
    float eventID = 0;
    std::string enemyName;
    std::string allyID;

    bool IsBattlePopup() const { return !enemyName.empty(); }
    bool IsRestPopup() const { return popupName == "RestPopup"; }

    REFLECTED(LastPopupOpened)
};

// The stock of a map's shop.
struct ShopData {
    std::vector<int> allItemIDs;

    REFLECTED(ShopData)
};
