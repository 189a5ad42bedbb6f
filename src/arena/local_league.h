// Local stand-in for the arena's league: generated rivals with builds and points that change over the week, and the
// prizes at its end.
#pragma once

#include "core/common_types.h"
#include "core/player_derav_skin_selection.h"
#include "engine/definition.h"

struct ArenaRoundListMemento;

class LocalLeague : public Definition {
public:
    REFLECTED_TYPE(LocalLeague)

    static void Open(); // where the services are the local ones

private:
    struct Rival {
        std::string name;
        PlayerClass playerClass = PlayerClass::NONE;
        int points = 0; // at the end of a week
        PlayerDeravSkinSelection look;

        std::string Id() const { return "rival " + name; }
        REFLECT(Rival, void, name, playerClass, points, look)
    };

    void PlayOn() const;
    static ArenaRoundListMemento BuildsOf(const Rival& rival);
    static void SendPrizes(const std::string& playerId);

    std::vector<Rival> rivals;
};
