// The arena between two rounds: the hero shops, arranges the cards and decides when to fight.
#pragma once

#include "core/live_scene.h"
#include "engine/scenes.h"

class ArenaShopUI;
class BasePopUp;
class Button;
class CanvasGroup;
class EnergyCountView;
class InventoryBackpackUI;
class MapPlayerStatsUI;
class PlayerMapCharacterView;

class ArenaShopMainUI : public Component, public Single<ArenaShopMainUI>, public LiveScene {
public:
    REFLECTED_TYPE(ArenaShopMainUI)
    ArenaShopMainUI() : LiveScene(Kind::Arena) {}

    using Single::Instance;

    Ref<ArenaShopUI> arenaShopUI;
    Ref<InventoryBackpackUI> inventoryBackpackUI;

protected:
    void Awake() override;
    void Start() override;

private:
    void ShowHero();
    void ShowTally();
    void LockControls(bool locked); // while a card is held
    void OnItemGrabbed() { LockControls(true); }
    void OnItemReleased() { LockControls(isLeaving); }
    void OnCardsMoved();
    void OpenCharacterInfo();
    void StartBattle();
    Task<> AskAndFight();
    void PointAtOrder();
    void Fight();
    void OnLeagueReset();

    std::vector<Ref<CanvasGroup>> controls; // all but the cards
    Ref<Button> playerInfoButton, battleButton, tutorialButton;
    Ref<EnergyCountView> energyCountView;
    Ref<MapPlayerStatsUI> mapPlayerStatsUI;
    Ref<PlayerMapCharacterView> playerView;
    bool isLeaving = false;
};
