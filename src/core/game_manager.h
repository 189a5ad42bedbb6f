// The root of the game: made before the first scene, it outlives all others, starts every service in its
// order, and leads a run from its first map to its end. Everything else is reached through it.
#pragma once

#include "core/common_types.h"
#include "core/game_event_system.h"
#include "core/player_state_data.h"
#include "core/stopwatch.h"
#include "engine/definition.h"
#include "engine/scenes.h"

class BattlePurpose;
class ClassScriptable;
class EncounterData;
class GameState;
class GenericPoolManager;
class ItemData;
class ParticleUIManager;
class PlayerState;
class ResourcesManager;
class Run;
class SaveManager;
class SceneTransitionManager;
class StartingInventories;
class TimeUtils;
class ZoneDefinition;
enum class Scene;

class GameManager : public Component, public Single<GameManager> {
public:
    REFLECTED_TYPE(GameManager)
    GameManager();
    ~GameManager() override;

    // ---- What the game is made of

    std::unique_ptr<SaveManager> saveManager;  // none until the start has got that far
    const std::unique_ptr<Run> run;            // the one that is played
    std::shared_ptr<PlayerState>& playerState; // its hero, who plays on CurrentPlayerState(); or none
    ::GameEventSystem persistentEventSystem;

    std::unique_ptr<ResourcesManager> resourcesManager;
    std::unique_ptr<GenericPoolManager> poolManager;
    std::shared_ptr<TimeUtils> timeUtils;

    Ref<SceneTransitionManager> sceneTrantitionManager;
    Ref<ParticleUIManager> particleUIManager;

    // ---- Start

    Event<> OnGameInitializationBegun, OnGameInitializationCompleted;
    bool Initialized() const { return initialized; } // the menu waits for it

    void ValidateState(); // repairs and migrates the records; again after another copy was chosen
    void MigrateQuests(const std::vector<std::string>& questNames); // from the keys of older versions, once
    void UpdateTargetFrameRate();                                   // after the battery saver was switched

    float CurrentFPS() const { return currentFPS; }
    float AverageFPS() const { return averageFPS; }

    // ---- Where the game stands

    GameState* CurrentGameState() const; // the account; none before it is loaded
    // The record of the current hero, also of one who is still choosing his land and has no playerState yet; or none.
    const HeroRecord& CurrentPlayerState() const;
    // Whom a change must be made to, if it is to last: a battle's copy of the hero until that is given back, else
    // playerState. None outside battle, map and arena.
    ::PlayerState* RealCurrentPlayerState() const;
    ::GameEventSystem* GameEventSystem() const;           // of the scene at hand; never the persistent one
    Shared<ZoneDefinition> CurrentZoneDefinition() const; // none without a run
    bool IsPlayingTutorial() const;
    static bool InCity();
    static bool InBattle();
    static bool InMap();
    static constexpr const char* CurrentTowerMapGenerationVersion = "1";

    // ---- Classes and what they start with

    using ClassDefinitions = std::map<PlayerClass, Shared<ClassScriptable>>;
    const ClassDefinitions& DeravClasses() const { return deravClassesMap; }
    const ClassDefinitions& ArenaDeravClasses() const { return arenaDeravClassesMap; }
    const Shared<ClassScriptable>& GetDeravClass(PlayerClass playerClass) const; // throws when there is none
    const Shared<ClassScriptable>& GetArenaDeravClass(PlayerClass playerClass) const;
    Shared<ClassScriptable> GetDeravClass(std::string_view className) const; // none for a text that names no class
    Shared<ClassScriptable> GetArenaDeravClass(std::string_view className) const;
    std::vector<Shared<ClassScriptable>> GetDeravClassesUnlocked() const;
    std::vector<Shared<ClassScriptable>> DeravSelecteableClasses() const; // without the tutorial's
    bool IsClassUnlocked(PlayerClass playerClass) const;

    const std::vector<Shared<ItemData>>& GetInventories(const std::string& key) const; // "THIEF_1": class and tier
    std::vector<Shared<ItemData>> GetAllInventories() const;

    // ---- What the game calls its run by

    HeroRecord CurrentSummon;                        // chosen at the shrine, before the zone is
    std::shared_ptr<::EncounterData>& EncounterData; // of the battle to come or in progress
    float ResurrectHPPercentage = 0.3f;
    bool propagateFromLastCompletedMapTile = false; // set by a won battle, cleared by the map
    Stopwatch TimeSpentPlayingFromLastPlayerSave;
    Event<> OnBattleWon;

    void ContinueGame(HeroRecord state, bool goToMap); // else to the city
    // Makes him the current hero, whose live state plays on this record; none: nobody is.
    void SetupState(HeroRecord state);
    void GoToCity();
    void GoToMenu();

    std::shared_ptr<BattlePurpose> PurposeOfBattle() const; // EncounterData's; by default a stop on the run's way
    void StartBattle();                                     // of EncounterData
    void SaveBattleState(int earnedExp, float earnedGold);  // after a victory, while the battle still stands
    void FinishBattle(bool win, Scene onWinGoToScene);

    void SavePlayerState(); // after every change of the run; sees to a hero who has fallen
    void FinishRun(bool win);
    void OnSceneChange(Scene next);

    void ClearLastPopupData();
    bool LastPopupMustBeClear() const;        // before the hero moves
    bool ShouldPlayNormalBattleSound() const; // not on the boss level

protected:
    void Awake() override;
    void Start() override;
    void Update() override;

private:
    Task<> StartGame();
    Task<> FakeTimerRoutine();
    void SaveAll();
    void OnFocusChanged(bool gained);

    void ChangeScene(Scene scene);

    bool initialized = false;
    float currentFPS = 0, averageFPS = 0;
    int fpsQuantity = 0;

    Ref<Object> PoolCanvas; // parked objects lie there
    std::vector<TemplateRef> allPooleableObjects;

    ClassDefinitions deravClassesMap, arenaDeravClassesMap;
    std::map<std::string, Shared<StartingInventories>> startingInventoriesMap; // by name in upper case
};

// Once it has been made, until the program ends.
inline GameManager& Game() { return *GameManager::Instance(); }
