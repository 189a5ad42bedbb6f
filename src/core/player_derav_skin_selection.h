// The look of one slime: ids of skins and the styles of its accessories.
#pragma once

#include "engine/reflect.h"

struct PlayerDeravSkinSelection {
    bool isNPC = false;
    std::string bodyID, bodyColorID, faceAccessoryID, headgearID;
    int headgearStyle = 0, faceAccesoryStyle = 0;

    PlayerDeravSkinSelection() = default;
    PlayerDeravSkinSelection(std::string bodyID, std::string bodyColorID, std::string faceAccessoryID,
                             std::string headgearID, int headgearStyle, int faceAccesoryStyle)
        : bodyID(std::move(bodyID)), bodyColorID(std::move(bodyColorID)), faceAccessoryID(std::move(faceAccessoryID)),
          headgearID(std::move(headgearID)), headgearStyle(headgearStyle), faceAccesoryStyle(faceAccesoryStyle) {}

    // Ids and styles; a copy is nobody's servant.
    PlayerDeravSkinSelection Clone() const {
        return {bodyID, bodyColorID, faceAccessoryID, headgearID, headgearStyle, faceAccesoryStyle};
    }

    REFLECTED(PlayerDeravSkinSelection)
};
