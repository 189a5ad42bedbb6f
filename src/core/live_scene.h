// Base of the managers of battle, map, city and arena shop: gives the GameManager the scene's event bus and, where it
// has one, the scene's PlayerState. A manager derives from it beside Component:
//
//     class BattleManager : public Component, public Single<BattleManager>, public LiveScene
//     BattleManager() : LiveScene(Kind::Battle) {}
#pragma once

#include "core/game_event_system.h"

class PlayerState;
class SeededRandom;
class SeedSubSystem;

class LiveScene {
public:
    enum class Kind { Battle, Map, City, Arena }; // of several that live at once the first one counts

    explicit LiveScene(Kind kind);
    LiveScene(const LiveScene&) = delete;
    virtual ~LiveScene();

    static LiveScene* Current();       // none in the menu
    static LiveScene* Find(Kind kind); // none while there is no such scene

    // Tells the scene at hand, or the one of that kind. Nobody hears it where there is none.
    template <class T> static void Tell(const T& event) { TellIn(Current(), event); }
    template <class T> static void Tell(Kind kind, const T& event) { TellIn(Find(kind), event); }

    ::GameEventSystem GameEventSystem;

    // Battle: its copy of the hero, until that is given back. All others play on the game manager's.
    virtual ::PlayerState* LiveState() const { return nullptr; }
    // Battle: the chance of its run, when that isn't the game's.
    virtual SeededRandom* RunChance() const { return nullptr; }
    // Map: the streams of the tile that the hero stands on.
    virtual SeedSubSystem* TileSeeds() const { return nullptr; }

private:
    template <class T> static void TellIn(LiveScene* scene, const T& event) {
        if (scene) scene->GameEventSystem.Dispatch(event);
    }

    Kind kind;
};
