/*
 * Presents a skin in a closed capsule, opens it at a press and clears it away when the player goes
 * on. SetupPrice prepares everything and arms the press, Open plays the reveal, and Take shrinks
 * the capsule and raises OnTaken. One object serves several skins in turn, so SetupPrice undoes
 * what the last round left behind. Whether story is active also decides if Update turns the
 * capsule.
 */
#include "gifts/gacha_price.h"

#include "app/audio_system.h"
#include "classes/class_scriptable.h"
#include "core/game_manager.h"
#include "cosmetics/gacha_skin_preview.h"
#include "cosmetics/skin_item.h"
#include "engine/motion/tween.h"
#include "engine/sound/audio_source.h"
#include "engine/text/localized_label.h"
#include "engine/time.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "events/chest_popup.h"

REFLECTION_TYPE(GachaPrice, Component, capsule, hint, story, shell, rarityBase, rays, rarityPips, gachaSkinPreview,
                nameLabel, classLabel, continueButton, priceLoopAudio)

void GachaPrice::Start() {
    continueButton->OnClick.Add(this, [this] { StartTask(Take()); });
}

void GachaPrice::SetupPrice(const SkinItem& skin) {
    auto color = ChestPopup::GetColorByRarity(skin.rarity);
    rarityBase->color = color;
    shell->color = rays->color = Lerp(color, Color(), 0.3f);
    for (size_t i = 0; i < rarityPips.size(); i++) {
        // Rarity 0 shows one pip and rarity 2 shows three.
        rarityPips[i]->GetObject().SetActive(i <= size_t(skin.rarity));
        rarityPips[i]->color = color;
    }
    LocalizedLabel::Show(*nameLabel, skin.Name());
    classLabel->GetObject().SetActive(skin.playerClass != PlayerClass::NONE);
    if (skin.playerClass != PlayerClass::NONE)
        LocalizedLabel::Show(
            *classLabel,
            LocalizedText("Popups", "gacha_class").With({Game().GetDeravClass(skin.playerClass)->localizedClassName}));

    gachaSkinPreview->Setup(skin);
    gachaSkinPreview->GetObject().SetActive(false);
    // Open throws the shell aside, turned and shrunk, so it is put back over the base here. The
    // quaternion 1, 0, 0, 0 means no rotation.
    auto& shellPlace = shell->GetTransform();
    shellPlace.SetLocalPosition(rarityBase->GetTransform().LocalPosition());
    shellPlace.SetLocalRotation(quat(1, 0, 0, 0));
    shellPlace.SetLocalScale(1);
    hint->SetActive(true);
    story->SetActive(false);
    isReady = true;
    Tween::Scale(capsule, 1, 0.2f).From(0);
}

void GachaPrice::OnPointerDown(PointerEvent&) {
    // The flag is read and cleared in one step, so further presses during the opening don't start
    // it again.
    if (std::exchange(isReady, false)) StartTask(Open());
}

Task<> GachaPrice::Open() {
    hint->SetActive(false);
    AudioSystem::TriggerEvent("OnGachaPriceOpening");
    Tween::ShakeRotation(capsule, 6, 0.9f, 12);
    // Slightly longer than the shake of 0.9 seconds, which is over before the shell flies off.
    co_await Seconds(1);
    AudioSystem::TriggerEvent("OnGachaPriceOpen");
    Tween::MoveLocal(shell, {284, 500}, 0.5f);
    Tween::Rotate(shell, -38, 0.5f);
    Tween::Scale(shell, 0.7f, 0.5f);
    gachaSkinPreview->GetObject().SetActive(true);
    // The current scale is read as the target before From(0) takes effect, so the size set for the
    // preview is kept. The story's height below works the same way.
    Tween::Scale(gachaSkinPreview, gachaSkinPreview->GetTransform().LocalScale(), 0.5f).From(0).Ease(Ease::OutBack);
    story->SetActive(true);
    Tween::MoveLocalY(story, story->GetTransform().LocalPosition().y, 0.5f).From(-1000);
    priceLoopAudio->Play();
}

Task<> GachaPrice::Take() {
    continueButton->SetInteractable(false);
    priceLoopAudio->Stop();
    tilt = {};
    story->SetActive(false);
    co_await Tween::Scale(capsule, 0, 0.3f);
    continueButton->SetInteractable(true);
    // Raised last, with the button usable again, because the listener may call SetupPrice on this
    // same object at once.
    OnTaken.Raise();
}

void GachaPrice::OnDrag(PointerEvent& event) {
    // A drag of 100 units gives 20 degrees. One of 300 would give 60 and is scaled by 50/60, which
    // keeps its direction.
    tilt = (event.pressPosition - event.position) * 0.2f;
    if (float length = glm::length(tilt); length > 50) tilt *= 50 / length;
}

void GachaPrice::Update() {
    if (!story->IsActive()) return; // it is still closed
    bool isHeld = tilt != vec2(0);
    // The parts are swapped because a vertical drag turns around the x axis and a horizontal one
    // around the y axis.
    quat target(glm::radians(vec3(tilt.y, tilt.x, 0)));
    auto& place = capsule->GetTransform();
    // At 60 frames a second this covers about 8% of the remaining way while held and 17% after
    // release. The limit of 1 keeps a long frame from overshooting, and normalize restores the
    // unit length that lerp loses.
    float share = std::min((isHeld ? 5 : 10) * Clock::deltaTime, 1.f);
    place.SetLocalRotation(glm::normalize(glm::lerp(place.LocalRotation(), target, share)));
}
