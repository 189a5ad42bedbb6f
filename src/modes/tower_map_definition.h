// What the stops of one floor of the endless tower are, and whether a curse waits there.
#pragma once

#include "engine/definition.h"

class TowerMapDefinition : public Definition {
public:
    REFLECTED_TYPE(TowerMapDefinition)

    std::string chestPopUp, restPopup, cursedRestPopup, shopPopup; // names of dialogs
    bool modifierFloor = false;
};
