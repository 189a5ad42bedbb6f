// The city between two runs: knows its buildings, turns the camera to the one whose panel opens, shows how a new
// one rises, and leads out into a run.
#pragma once

#include "core/game_events.h"
#include "core/live_scene.h"
#include "core/run_kind.h"
#include "engine/definition.h"
#include "engine/motion/curve.h"
#include "engine/scenes.h"

class CityFeatureDefinition;
class CityStage;
class CityUI;
class Shrine;

class CityManager : public Component, public LiveScene {
public:
    REFLECTED_TYPE(CityManager)
    CityManager() : LiveScene(Kind::City) {}

    static inline GameModeFrom GameModeCameFrom = GameModeFrom::Story;
    static CityManager* Instance() { return instance.Get(); } // none outside the city

    // A run that has entered a land and waits to be continued.
    static bool IsRunInProgress();

    Event<const TownHallUpgradeScriptable&> OnUnlockSequenceCompleted; // nobody listens yet

    CityUI& UI() const { return *ui; }
    ::Shrine& Shrine() const { return *shrine; }
    const std::shared_ptr<PlayerStateData>& CurrentSummon() const; // the hero on show
    Transform& ShrinePosition() const;                             // where the camera looks at the hero from

    // Whether what it builds has something inside; what is no building has.
    bool IsInhabited(const TownHallUpgradeScriptable& upgrade) const;

    // parent: where the camera rides along afterwards.
    void MoveCameraTo(Transform& to, float time, Object* parent = nullptr);
    void SetCurrentStage(CityStage& stage);
    void ShowBuildingOf(const CityFeatureDefinition& feature);      // its panel has opened
    void StartGame(const std::shared_ptr<PlayerStateData>& record); // leaves the city

protected:
    void Awake() override;
    void Start() override;

private:
    void OnGameStartClickedHandler(const OnGameStartClickedEvent& event) { StartGame(event.playerStateData); }
    void PopulateMissingFeatures(const OnTownHallUpgradedFeature& event);
    Task<> RunUnlockFeatureSequence(Shared<TownHallUpgradeScriptable> upgrade, Ref<CityStage> stage);
    Task<> CameraRoutine(Ref<Transform> to, float time, Ref<Object> parent);
    CityStage* StageOf(const TownHallUpgradeScriptable& upgrade) const;

    static inline Ref<CityManager> instance;

    Ref<CityStage> currentStage;
    std::vector<Ref<CityStage>> stages;
    Ref<CityStage> shrineStage;
    Ref<::Shrine> shrine;
    Ref<CityUI> ui;
    Ref<Transform> cameraTransform, continueRunCameraPosition;
    TemplateRef unlockMoment; // before a building that rises
    Ref<Object> unlockMomentContainer;
    AnimationCurve animCurve = AnimationCurve::EaseInOut();
    TaskHandle movingRoutine;
};
