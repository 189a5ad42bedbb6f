/*
 * Glides the battle's camera between fixed framings and fits view and backdrop to the screen.
 * Setup subscribes to the turn events of both sides; each turn start chooses a framing by
 * HasCompany and hands it to MoveToPosition, and a change of target chooses again while the
 * player's turn lasts. FitToScreen tilts the camera and its framings together, so that later
 * glides end at the right angle. The tweens moving and punchTween tell PunchPosition when to leave
 * a wince out.
 */
#include "battle/view/battle_camera.h"

#include "battle/combatants/player.h"
#include "battle/flow/battle_manager.h"
#include "battle/flow/enemy_battle_manager.h"
#include "engine/draw/camera.h"
#include "engine/draw/screen.h"
#include "engine/draw/sprite_renderer.h"

REFLECTION_TYPE(BattleCamera, Component, backdrop, PlayerPositions, PlayerInventoryOpenPositions, PlayerPetPosition,
                EnemyPetPositions, EnemyPositions, curve)

static constexpr float glideSeconds = 0.8f;

void BattleCamera::Start() {
    // Remembered before the first FitToScreen, which overwrites both and works from these
    // originals each time. The backdrop is tilted from the camera's rotation, not from its own.
    if (backdrop) {
        backdropScale = backdrop->GetTransform().LocalScale();
        backdropRotation = GetTransform().LocalRotation();
        for (auto* part : backdrop->Children()) PaintUnderfoot(*part);
    }
    FitToScreen();
}

void BattleCamera::Update() {
    if (fittedScreen != Screen::Size()) FitToScreen();
}

// A taller screen has more room above the tray: the fighters stay close to it, the sky grows. What the screen's lower
// edge takes from fingers lifts them with the tray.
// A wider one sees the painting go on to both sides as in a mirror.
void BattleCamera::FitToScreen() {
    constexpr float ordinaryHeight = 1920, stageHeight = 1320, pictureHeight = 1350; // with what a wince shows
    constexpr float pictureWidth = 1400; // what the camera's glides leave of it
    fittedScreen = Screen::Size();
    float more = std::max(fittedScreen.y - ordinaryHeight, 0.f);
    // How many pixels away the ordinary height fills the field of view: at 60 degrees 960 / 0.577,
    // about 1663. A screen 2400 high has 480 more, so with no safe area lookUp becomes atan(240 /
    // 1663), about 8 degrees.
    float distance = ordinaryHeight / 2 / std::tan(glm::radians(Need<Camera>().fieldOfView) / 2);
    auto tilt = [](float angle) { return glm::angleAxis(-angle, vec3(1, 0, 0)); };
    float before = std::exchange(lookUp, std::atan((more / 2 - Screen::SafeArea().bottom) / distance));
    if (lookUp != before) {
        Tween::CompleteAll(this); // a glide would end at the old angle
        // Only the difference to the former tilt is added, else a second fit would tilt them
        // twice.
        for (auto* view : {&GetTransform(), PlayerPositions.Get(), PlayerInventoryOpenPositions.Get(),
                           PlayerPetPosition.Get(), EnemyPetPositions.Get(), EnemyPositions.Get()})
            if (view) view->SetLocalRotation(view->LocalRotation() * tilt(lookUp - before));
    }
    if (!backdrop) return;
    // With 480 more this is 1800 / 1350, about 1.33; the side parts then show on screens wider
    // than 1867.
    float scale = std::max(1.f, (stageHeight + more) / pictureHeight);
    backdrop->GetTransform().SetLocalRotation(backdropRotation * tilt(lookUp));
    backdrop->GetTransform().SetLocalScale(backdropScale * scale);
    for (auto* part : backdrop->Children())
        if (part->name != "Middle") part->SetActive(fittedScreen.x > pictureWidth * scale);
}

// A wince shows a little of what lies below the painting: its mirror image.
void BattleCamera::PaintUnderfoot(Object& part) {
    auto* painting = part.FindBelow("Painting");
    if (!painting) return;
    auto& shown = painting->Need<SpriteRenderer>();
    auto& twin = *Object::Create("Underfoot", &part);
    auto& below = twin.Add<SpriteRenderer>();
    below.sprite = shown.sprite;
    below.size = shown.size;
    below.pivot = shown.pivot;
    below.sortingOrder = shown.sortingOrder;
    // The negative height turns the copy upside down; it stays hidden until PunchPosition shows
    // it.
    twin.GetTransform().SetLocalScale({1, -1, 1});
    twin.SetActive(false);
    underfoot.emplace_back(&twin);
}

void BattleCamera::Setup(Player& newPlayer) {
    player = &newPlayer;
    newPlayer.OnStartTurn.Add(this, &BattleCamera::OnPlayerStartTurn);
    BattleManager::Instance()->enemyBattleManager->OnEnemiesTurnStart.Add(this, &BattleCamera::OnEnemiesStartTurn);
}

bool BattleCamera::HasCompany() const {
    auto& side = BattleManager::Instance()->Allies;
    // The hero counts among Allies, hence two.
    return std::count_if(side.begin(), side.end(), [](auto* ally) { return ally->IsAlive(); }) >= 2;
}

void BattleCamera::OnPlayerStartTurn() {
    // Removed first, so that two player turns in a row don't subscribe twice.
    player->OnChangeTarget.Remove(this, &BattleCamera::OnPlayerChangeTarget);
    player->OnChangeTarget.Add(this, &BattleCamera::OnPlayerChangeTarget);
    OnPlayerChangeTarget(player->Target);
}

void BattleCamera::OnPlayerChangeTarget(Character*) {
    bool looksAtItems = BattleManager::Instance()->enemyBattleManager->playerOpensEnemyInventory;
    // Company goes before an open inventory. A framing that isn't set leaves the camera where it
    // is.
    auto& framing = HasCompany() ? PlayerPetPosition : looksAtItems ? PlayerInventoryOpenPositions : PlayerPositions;
    if (framing) MoveToPosition(*framing, glideSeconds);
}

void BattleCamera::OnEnemiesStartTurn() {
    player->OnChangeTarget.Remove(this, &BattleCamera::OnPlayerChangeTarget);
    if (auto& framing = HasCompany() ? EnemyPetPositions : EnemyPositions) MoveToPosition(*framing, glideSeconds);
}

void BattleCamera::MoveToPosition(Transform& to, float time) {
    // The new glide starts wherever the old one was cut off.
    Tween::KillAll(this);
    moving = Tween::Move(this, to.Position(), time).Ease(curve);
    Tween::RotateWorld(this, to.Rotation(), time).Ease(curve);
}

void BattleCamera::PunchPosition(vec3 force, float time) {
    // moving speaks for the turning as well, which takes the same time; a punch would wrestle with
    // it for the rotation.
    if (moving.IsPlaying() || punchTween.IsPlaying()) return;
    auto showUnderfoot = [this](bool show) {
        for (auto& picture : underfoot)
            if (picture) picture->SetActive(show);
    };
    showUnderfoot(true);
    punchTween = Tween::PunchRotation(this, force, time).OnComplete(this, [showUnderfoot] { showUnderfoot(false); });
}
