/*
 * Holds the city scene together: it keeps one stage current, moves the camera with a single task,
 * plays the sequence for a new upgrade and hands over to a run. Awake chooses the hero and the
 * shrine's camera place; Start then sets up the stages and focuses the shrine if none is current.
 * An upgrade event on the city's bus starts the unlock sequence, which drives the same camera and
 * the UI's panels while the pointer is paused.
 */
#include "city/city_manager.h"

#include "app/audio_system.h"
#include "city/city_bus.h"
#include "city/city_feature.h"
#include "city/city_stage.h"
#include "city/city_ui.h"
#include "city/shrine.h"
#include "city/town_hall_upgrade_scriptable.h"
#include "core/account.h"
#include "core/game_manager.h"
#include "core/game_state.h"
#include "core/quest_events.h"
#include "engine/draw/particle_system.h"
#include "engine/motion/tween.h"
#include "engine/text/localized_label.h"
#include "engine/ui/label.h"
#include "engine/ui/pointer_system.h"
#include "run/run.h"
#include "services/report_manager.h"

REFLECTION_TYPE(CityManager, Component, stages, shrineStage, shrine, ui, cameraTransform, continueRunCameraPosition,
                unlockMoment, unlockMomentContainer)

GameEventSystem& CityBus() {
    auto* city = CityManager::Instance();
    return city ? city->GameEventSystem : Game().persistentEventSystem;
}

bool CityManager::IsRunInProgress() {
    auto& hero = Game().CurrentPlayerState();
    return hero && !hero->zoneLevel.empty();
}

void CityManager::Awake() {
    instance = this;
    // Whoever climbed the tower or played the day's run: here the story's hero counts.
    Game().SetupState(Account().currentDeravState);
    GameEventSystem.AddEventListener(this, &CityManager::OnGameStartClickedHandler);
    GameEventSystem.AddEventListener(this, &CityManager::PopulateMissingFeatures);
    // Comes after SetupState, because the check reads the game's current hero, and before Start,
    // because the first focus jumps straight to this position.
    if (IsRunInProgress()) shrineStage->cameraPosition = continueRunCameraPosition;
}

void CityManager::Start() {
    for (auto& stage : stages) stage->Setup();
    if (!currentStage) shrineStage->Focus();
    QuestEvents::Instance()->OnReachedCity.Raise();
    ReportManager::CheckStatusAndAct();
}

const HeroRecord& CityManager::CurrentSummon() const { return shrine->CurrentHero(); }
Transform& CityManager::ShrinePosition() const { return *shrineStage->cameraPosition; }

// ---- The camera

void CityManager::ShowBuildingOf(const CityFeatureDefinition& feature) {
    for (auto& stage : stages)
        if (stage->cityFeatureDefinition.get() == &feature) return stage->Focus();
}

void CityManager::SetCurrentStage(CityStage& stage) {
    if (currentStage == &stage) return;
    bool isFirst = !currentStage;
    if (currentStage) currentStage->UnFocus();
    currentStage = &stage;
    // The first stage gets a time of 0: the camera is put there without a glide, and without the
    // sound below.
    MoveCameraTo(*stage.cameraPosition, isFirst ? 0 : 0.3f);
    if (!isFirst) AudioSystem::TriggerEvent("OnCityCameraMove");
}

void CityManager::MoveCameraTo(Transform& to, float time, Object* parent) {
    // Two routines would both write the camera each frame, so the running one is stopped first.
    StopTask(movingRoutine);
    movingRoutine = StartTask(CameraRoutine(&to, time, parent));
}

Task<> CityManager::CameraRoutine(Ref<Transform> to, float time, Ref<Object> parent) {
    vec3 position = cameraTransform->Position();
    quat rotation = cameraTransform->Rotation();
    // The start pose is fixed, but the target is read each frame, so a moving one is followed. A
    // time of 0 skips the loop and with it the division.
    for (float passed = 0; passed < time; passed += Clock::deltaTime) {
        // glm::lerp accepts only shares from 0 to 1 for rotations, and a curve can overshoot.
        float share = std::clamp(animCurve.Evaluate(passed / time), 0.f, 1.f);
        cameraTransform->SetPosition(glm::mix(position, to->Position(), share));
        cameraTransform->SetRotation(glm::normalize(glm::lerp(rotation, to->Rotation(), share)));
        co_await NextFrame();
    }
    cameraTransform->SetPosition(to->Position());
    cameraTransform->SetRotation(to->Rotation());
    // Without a parent the camera goes back under the root, which also ends an earlier ride.
    cameraTransform->GetObject().SetParent(parent ? parent.Get() : &GetObject().Root());
}

// ---- A new building

CityStage* CityManager::StageOf(const TownHallUpgradeScriptable& upgrade) const {
    for (auto& stage : stages)
        if (stage->upgradeScriptable.get() == &upgrade) return stage.Get();
    return nullptr;
}

bool CityManager::IsInhabited(const TownHallUpgradeScriptable& upgrade) const {
    auto* stage = StageOf(upgrade);
    return !stage || !stage->cityFeatureDefinition || stage->cityFeatureDefinition->cityFeaturePanelTemplate;
}

void CityManager::PopulateMissingFeatures(const OnTownHallUpgradedFeature& event) {
    // Passes on the stage's shared upgrade, as the event's reference need not outlive the waits of
    // the task. An upgrade without a stage gets no sequence.
    if (auto* stage = StageOf(*event.upgrade)) StartTask(RunUnlockFeatureSequence(stage->upgradeScriptable, stage));
}

Task<> CityManager::RunUnlockFeatureSequence(Shared<TownHallUpgradeScriptable> upgrade, Ref<CityStage> stage) {
    auto& opened = stage->cityFeatureDefinition ? stage : shrineStage; // one without a panel is of use at the Basin
    {
        // Lives until the end of this block, through 0.25 + 2 + 1.5 = 3.75 seconds of waiting, and
        // is released before the camera's last move.
        PointerSystem::Pause pause;
        ui->CloseAllCityFeaturePanels();
        for (auto& figure : stage->beforeIt) figure->SetActive(false); // the camera stands among them
        if (currentStage) currentStage->ShowAround(true);              // it may be among them
        // Has to follow the line above, so that hiding wins when the new building is also the
        // current stage.
        stage->ShowAround(false);
        MoveCameraTo(*stage->cameraUnlockPosition, 0.3f);
        auto* moment = unlockMoment.Instantiate(unlockMomentContainer.Get());
        LocalizedLabel::Show(moment->FindBelow("Title")->Need<Label>(), upgrade->Title);
        if (stage->smokeParticle) stage->smokeParticle->Play();
        co_await Seconds(0.25f);
        stage->RunUnlockSequence();
        co_await Seconds(2);
        moment->Destroy();
        if (opened != stage) stage->ShowAround(true);
        for (auto& figure : stage->beforeIt) {
            figure->SetActive(true);
            // Read before the tween displaces the figure: one that stands at 0.5 starts at -1.5
            // and comes back to 0.5.
            float ground = figure->GetTransform().LocalPosition().y;
            Tween::MoveLocalY(figure, ground, 0.3f).From(ground - 2); // with the panel, from below
        }
        ui->PopulateMissingFeatures();
        ui->OpenCityFeaturePanel(*opened->cityFeatureDefinition);
        co_await Seconds(1.5f);
    }
    MoveCameraTo(*opened->cameraPosition, 0.3f);
    OnUnlockSequenceCompleted.Raise(*upgrade);
}

// ---- Into a run

void CityManager::StartGame(const HeroRecord& record) {
    ui->DisableAllButtons();
    Run::Continue(record);
}
