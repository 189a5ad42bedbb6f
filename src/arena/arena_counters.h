// How far the arena run is: the round to come, and the lives that are left.
#pragma once

#include "engine/object.h"

class Image;
class LocalizeSmartText;

class ArenaRoundCounter : public Component {
public:
    REFLECTED_TYPE(ArenaRoundCounter)

protected:
    void Awake() override;

private:
    Ref<LocalizeSmartText> roundLabel;
};

// A life that was lost since the last visit goes before the player's eyes.
class ArenaDefeatsCounter : public Component {
public:
    REFLECTED_TYPE(ArenaDefeatsCounter)

    static constexpr const char* ANIMATION_KEY = "animate_arena_counter"; // and the number of the life: it was seen

protected:
    void Awake() override;

private:
    std::vector<Ref<Image>> lives;
    Color lostColor;
};
