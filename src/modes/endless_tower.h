// The Long Clock in the city: the champion whom its panel shows stands before its door, and goes in to climb.
#pragma once

#include "core/game_events.h"
#include "core/player_state_data.h"
#include "engine/ui/pointer.h"

class EndlessTowerUI;

class EndlessTower : public Component, public Clickable {
public:
    REFLECTED_TYPE(EndlessTower)

    void OnPointerClick(PointerEvent& event) override; // opens the champion's page

protected:
    void Awake() override;

private:
    void OnEndlessTowerInitialized(const OnEndlessTowerInitializedEvent& event);
    void OnSelectedTowerStateChanged(const OnSelectedTowerStateChangedEvent& event);
    void OnBeginTower();
    Task<> Enter();
    void StartTowerWithPlayer();

    Ref<EndlessTowerUI> endlessTowerUI;
    Ref<Object> playerBattleCharacterView;
    HeroRecord champion; // before the door, or none
};
