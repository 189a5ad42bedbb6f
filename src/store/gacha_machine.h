// The gumball machine beside the stall: its lever is pulled by the finger, then a capsule rolls out.
#pragma once

#include "engine/scenes.h"

class AudioSource;
class SkinItem;
class SpriteRenderer;

class GachaMachine : public Component, public Single<GachaMachine> {
public:
    REFLECTED_TYPE(GachaMachine)

    // Where one looks from: at the stall beside it, at the machine, and while one pulls.
    Ref<Transform> shopPosition, gachaPosition, CameraPosition;

    void ShowAllItems(bool show);                // the gumballs in it
    Task<> StartAnimation(const SkinItem& skin); // ends when the capsule is on its way

protected:
    void Awake() override { ClaimInstance(this); }

private:
    Task<> PullLever();

    static constexpr float wholePull = 350, wholeTurn = 60; // screen units and degrees

    Ref<Transform> gachaLever, GachaEndPosition;
    Ref<Object> allGachaEggsViews, gachaPrice;
    Ref<SpriteRenderer> shell, rarityBase;
    Ref<AudioSource> GachaPullLeverClip;
    TemplateRef GachaTutorial; // the hand that shows how
    Ref<Object> hintContainer;
};
