// The battle's camera: glides between fixed framings, one for each side's turns, and shakes when a Character is hit.
#pragma once

#include "engine/motion/tween.h"
#include "engine/scenes.h"

class Player;

class BattleCamera : public Component, public Single<BattleCamera> {
public:
    REFLECTED_TYPE(BattleCamera)

    void Setup(Player& newPlayer);
    void PunchPosition(vec3 force, float time); // degrees; nothing while it glides or still winces
    void MoveToPosition(Transform& to, float time);

protected:
    void Awake() override { ClaimInstance(this); }
    void Start() override;
    void Update() override;

private:
    void FitToScreen();
    void PaintUnderfoot(Object& part);
    void OnPlayerStartTurn();
    void OnPlayerChangeTarget(class Character* target);
    void OnEnemiesStartTurn();
    bool HasCompany() const; // somebody living stands beside the hero

    Ref<Object> backdrop;
    Ref<Transform> PlayerPositions, PlayerInventoryOpenPositions, PlayerPetPosition;
    Ref<Transform> EnemyPetPositions, EnemyPositions;
    std::vector<Ref<Object>> underfoot; // what is painted below the battlefield
    vec2 fittedScreen{0};
    float lookUp = 0;      // for that screen, in radians
    vec3 backdropScale{1}; // on an ordinary screen
    quat backdropRotation{1, 0, 0, 0};
    AnimationCurve curve{Ease::InOutSine};
    Ref<Player> player;
    Tween moving, punchTween;
};
