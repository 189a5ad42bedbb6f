/*
 * Plays the prize machine: the player pulls the lever, the eggs jump, and the prize rolls out in
 * the colour of its rarity. StartAnimation waits for PullLever and then sets off tweens that run
 * side by side. The prize object is used again each time, so it is put back and hidden after its
 * roll.
 */
#include "store/gacha_machine.h"

#include "app/audio_system.h"
#include "cosmetics/skin_item.h"
#include "engine/draw/sprite_renderer.h"
#include "engine/input.h"
#include "engine/motion/tween.h"
#include "engine/random.h"
#include "engine/sound/audio_source.h"
#include "events/chest_popup.h"

REFLECTION_TYPE(GachaMachine, Component, shopPosition, gachaPosition, CameraPosition, gachaLever, GachaEndPosition,
                allGachaEggsViews, gachaPrice, shell, rarityBase, GachaPullLeverClip, GachaTutorial, hintContainer)

void GachaMachine::ShowAllItems(bool show) { allGachaEggsViews->SetActive(show); }

Task<> GachaMachine::StartAnimation(const SkinItem& skin) {
    shell->color = rarityBase->color = ChestPopup::GetColorByRarity(skin.rarity);
    AudioSystem::TriggerEvent("OnGachaCoinUse");
    co_await PullLever();

    AudioSystem::TriggerEvent("OnGachaMachineUse");
    // The player has left the lever turned all the way; this brings it back to 0.
    Tween::Rotate(gachaLever, 0, 0.5f);
    for (auto& egg : allGachaEggsViews->Children())
        Tween::PunchPosition(egg, {Chance::Range(-0.03f, 0.03f), Chance::Range(0.04f, 0.16f)}, 1, 4);
    Tween::PunchRotation(this, 2, 1).Ease(Ease::InSine);

    gachaPrice->SetActive(true);
    Ref<Object> rolling = gachaPrice;
    // Kept so that the next prize sets out from the same spot and not from the end of this roll.
    auto start = gachaPrice->GetTransform().LocalPosition();
    Tween::Turn(gachaPrice, 360, 2);
    Tween::MoveLocal(gachaPrice, GachaEndPosition->LocalPosition(), 2).OnComplete(this, [rolling, start] {
        rolling->GetTransform().SetLocalPosition(start);
        rolling->SetActive(false);
    });
    // Shorter than the roll of 2 seconds, so the caller goes on while the prize is still moving.
    co_await Seconds(1);
}

// As far as the finger has moved down altogether, in one pull or in many.
Task<> GachaMachine::PullLever() {
    auto* hint = GachaTutorial.Instantiate(hintContainer.Get());
    GachaPullLeverClip->Play();
    float pull = 0, hintRests = 0;
    while (pull < wholePull) {
        auto touch = Input::FirstTouch();
        // Down is negative here. Moving up or not touching counts as 0, so the lever never goes
        // back.
        float moved = touch ? std::max(0.f, -touch->delta.y) : 0;
        if (moved > 0) {
            GachaPullLeverClip->Resume();
            // Each move down keeps the hint away for another 3 seconds.
            hintRests = 3;
        } else GachaPullLeverClip->Pause();
        pull += moved;
        // Half of wholePull gives half of wholeTurn. The cap at 1 keeps a last quick move from
        // turning the lever too far.
        gachaLever->SetLocalRotation(
            glm::angleAxis(glm::radians(-wholeTurn * std::min(pull / wholePull, 1.f)), vec3(0, 0, 1)));
        // Lets a frame pass in each round; without it the loop would never see a new touch.
        co_await NextFrame();
        hint->SetActive(hintRests <= 0);
        hintRests -= Clock::deltaTime;
    }
    GachaPullLeverClip->Stop();
    hint->Destroy();
}
