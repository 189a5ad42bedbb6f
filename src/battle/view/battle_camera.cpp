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

// A taller screen has more room above the tray: the fighters stay close to it, the sky grows.
void BattleCamera::Start() {
    constexpr float ordinaryHeight = 1920, stageHeight = 1320, pictureHeight = 1350; // with what a wince shows
    float more = std::max(Screen::Size().y - ordinaryHeight, 0.f);
    float distance = ordinaryHeight / 2 / std::tan(glm::radians(Get<Camera>()->fieldOfView) / 2);
    auto lookUp = glm::angleAxis(-std::atan(more / 2 / distance), vec3(1, 0, 0));
    for (auto* view : {&GetTransform(), PlayerPositions.Get(), PlayerInventoryOpenPositions.Get(),
                       PlayerPetPosition.Get(), EnemyPetPositions.Get(), EnemyPositions.Get()})
        if (view) view->SetLocalRotation(view->LocalRotation() * lookUp);
    if (backdrop) FillScreen(std::max(1.f, (stageHeight + more) / pictureHeight));
}

// A wider screen sees the painting go on to both sides as in a mirror, and a wince a little of it below.
void BattleCamera::FillScreen(float scale) {
    constexpr float pictureWidth = 1400; // what the camera's glides leave of it
    bool isWide = Screen::Size().x > pictureWidth * scale;
    for (auto* picture : backdrop->Children()) {
        auto& place = picture->GetTransform();
        place.SetLocalScale(scale);
        auto* painting = picture->Get<SpriteRenderer>();
        if (!painting) continue;
        for (int side = isWide ? -1 : 0; side <= int(isWide); side++) {
            if (side) Mirror(*painting, side, false);
            underfoot.emplace_back(&Mirror(*painting, side, true));
            underfoot.back()->SetActive(false);
        }
    }
}

Object& BattleCamera::Mirror(const SpriteRenderer& painting, int side, bool below) {
    auto& twin = *Object::Create("Mirrored", &painting.GetObject());
    auto& shown = twin.Add<SpriteRenderer>();
    shown.sprite = painting.sprite;
    shown.size = painting.size;
    shown.pivot = painting.pivot;
    shown.facing = painting.facing;
    shown.sortingOrder = painting.sortingOrder;
    shown.flipped = (side != 0) != below; // half a turn mirrors both ways
    twin.GetTransform().SetLocalPosition(vec3(float(side) * painting.size.x, 0, 0));
    if (below) twin.GetTransform().SetLocalRotation(quat(0, 0, 0, 1));
    return twin;
}

void BattleCamera::Setup(Player& newPlayer) {
    player = &newPlayer;
    newPlayer.OnStartTurn.Add(this, &BattleCamera::OnPlayerStartTurn);
    BattleManager::Instance()->enemyBattleManager->OnEnemiesTurnStart.Add(this, &BattleCamera::OnEnemiesStartTurn);
}

bool BattleCamera::HasCompany() const {
    auto& side = BattleManager::Instance()->Allies;
    return std::count_if(side.begin(), side.end(), [](auto* ally) { return ally->IsAlive(); }) >= 2;
}

void BattleCamera::OnPlayerStartTurn() {
    player->OnChangeTarget.Remove(this, &BattleCamera::OnPlayerChangeTarget);
    player->OnChangeTarget.Add(this, &BattleCamera::OnPlayerChangeTarget);
    OnPlayerChangeTarget(player->Target);
}

void BattleCamera::OnPlayerChangeTarget(Character*) {
    bool looksAtItems = BattleManager::Instance()->enemyBattleManager->playerOpensEnemyInventory;
    auto& framing = HasCompany() ? PlayerPetPosition : looksAtItems ? PlayerInventoryOpenPositions : PlayerPositions;
    if (framing) MoveToPosition(*framing, glideSeconds);
}

void BattleCamera::OnEnemiesStartTurn() {
    player->OnChangeTarget.Remove(this, &BattleCamera::OnPlayerChangeTarget);
    if (auto& framing = HasCompany() ? EnemyPetPositions : EnemyPositions) MoveToPosition(*framing, glideSeconds);
}

void BattleCamera::MoveToPosition(Transform& to, float time) {
    Tween::KillAll(this);
    moving = Tween::Move(this, to.Position(), time).Ease(curve);
    Tween::RotateWorld(this, to.Rotation(), time).Ease(curve);
}

void BattleCamera::PunchPosition(vec3 force, float time) {
    if (moving.IsPlaying() || punchTween.IsPlaying()) return;
    auto showUnderfoot = [this](bool show) {
        for (auto& picture : underfoot)
            if (picture) picture->SetActive(show);
    };
    showUnderfoot(true);
    punchTween = Tween::PunchRotation(this, force, time).OnComplete(this, [showUnderfoot] { showUnderfoot(false); });
}
