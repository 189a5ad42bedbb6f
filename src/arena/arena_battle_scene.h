// What an arena battle has beside others: who the opponent is, and a crowd.
#pragma once

#include "engine/object.h"
#include "engine/sound/audio_clip.h"

class ArenaPlayerInfo;
class AudioSource;

// Only real players are introduced.
class ArenaBattleManager : public Component {
public:
    REFLECTED_TYPE(ArenaBattleManager)

protected:
    void Start() override;

private:
    Ref<ArenaPlayerInfo> enemyInfo;
};

// Two hundred slimes on the rim: they mutter, and shout when much happens at once.
class ArenaCrowdControl : public Component {
public:
    REFLECTED_TYPE(ArenaCrowdControl)

protected:
    void Start() override;
    void OnDisable() override { OnBattleEnd(); }

private:
    Task<> LoopRoutine();
    void OnCharacterTakeDamage(float change);
    Task<> DamageReset();
    void PlayShout();
    void OnBattleEnd();

    AudioClip crowdLoopClip, crowdShoutClip;
    Ref<AudioSource> crowdLoopSource, crowdShoutSource;
    float damageToShout = 35; // more than that within one burst
    float currentDamage = 0;
    TaskHandle damageRoutine, loopRoutine;
};
