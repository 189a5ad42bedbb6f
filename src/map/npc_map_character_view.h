// An enemy on its tile of the map.
#pragma once

#include "engine/object.h"

class EnemyAIBase;

class NPCMapCharacterView : public Component {
public:
    REFLECTED_TYPE(NPCMapCharacterView)

    // Who needs no more than a picture has no template of its own.
    static NPCMapCharacterView* Create(const EnemyAIBase& enemy, Object& place);
    void LoadBaseView(const std::string& enemyName);
};
