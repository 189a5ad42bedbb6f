/*
 * Shows a queue of gifts one at a time and closes itself after the last. Setup fills the queue and
 * calls NextGift, which then runs again at each press of the next button or when GachaPrice
 * reports that a skin was taken. ShowReward picks the presentation: the capsule for skins, a hero
 * view for classes, an icon for the rest. Nothing is given here.
 */
#include "gifts/gift_popup.h"

#include "app/audio_system.h"
#include "app/popup_manager.h"
#include "cosmetics/player_skin_item_manager.h"
#include "cosmetics/player_view_loader.h"
#include "engine/motion/tween.h"
#include "engine/text/letter_case.h"
#include "engine/text/localized_label.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "gifts/gacha_price.h"

REFLECTION_TYPE(GiftPopup, BasePopUp, present, gachaPrice, nextButton, giftIcon, petIcon, hero, giftAmountLabel,
                nameLabel, title, parcel)

GiftPopup* GiftPopup::Show(const Gifts& definitions) {
    auto* popups = PopupManager::Instance();
    auto* opened = popups ? popups->OpenPopup<GiftPopup>("GiftPopup") : nullptr;
    if (opened) opened->Setup(definitions);
    return opened;
}

const RectTransform& GiftPopup::SourceOr(const RectTransform& otherwise) {
    auto* shown = Scenes::FindFirst<GiftPopup>();
    // A dialog on its way out doesn't count. The reference points into the popup, so it should be
    // used at once and not be kept.
    return shown && !shown->IsClosing() ? *shown->giftIcon->GetObject().GetRect() : otherwise;
}

void GiftPopup::Setup(const Gifts& definitions) {
    // Added behind what still waits, so a second Setup loses no queued gift.
    rewards.insert(rewards.end(), definitions.begin(), definitions.end());
    // Old handlers go first; with two of them, one press would skip a gift.
    nextButton->OnClick.RemoveAllOf(this);
    nextButton->OnClick.Add(this, &GiftPopup::NextGift);
    gachaPrice->OnTaken.RemoveAllOf(this);
    gachaPrice->OnTaken.Add(this, &GiftPopup::NextGift);
    NextGift();
}

void GiftPopup::NextGift() {
    while (!rewards.empty()) {
        auto gift = std::move(rewards.front());
        rewards.pop_front();
        // A gift that can't be shown is dropped and the loop tries the next, so the player never
        // has to press past an empty page.
        if (ShowReward(gift)) return;
    }
    nextButton->SetInteractable(false);
    Close();
}

bool GiftPopup::ShowReward(const GiftableItemDefinition& gift) {
    auto look = gift.Look();
    // This also covers the lookup below: a skin has a name here only if its id was found, so the
    // pointer can be dereferenced.
    if (!look.name) return false;
    bool isWorn = gift.rewardType == "stylist";
    present->SetActive(!isWorn);
    gachaPrice->GetObject().SetActive(isWorn);
    if (isWorn) {
        gachaPrice->SetupPrice(*PlayerSkinItemManager::Instance()->GetSkinById(gift.itemId));
        return true;
    }

    bool isHero = gift.rewardType == "character", isSomebody = isHero || gift.rewardType == "pets";
    LocalizedLabel::Show(*title, {"Popups", isHero ? "gift_class" : "gift_title"});
    parcel->SetActive(!isHero);
    if (isHero) {
        hero->LoadView(UpperCase(gift.itemId));
        AudioSystem::TriggerEvent("OnGreatMoment");
    }
    // For a class the sprite goes to petIcon, which stays hidden while the hero view is shown.
    auto& icon = isSomebody ? *petIcon : *giftIcon;
    icon.sprite = look.sprite;
    icon.color = look.tint;
    giftAmountLabel->text = "x" + std::to_string(gift.amount);
    auto reveal = [](Component& part, bool isShown) {
        part.GetObject().SetActive(isShown);
        // Tweens of the gift before are finished first. A scale read halfway through one would
        // become the new target and leave the part too small.
        Tween::CompleteAll(part.GetObject());
        if (isShown) Tween::Scale(part.GetObject(), part.GetTransform().LocalScale(), 0.3f).From(0).Ease(Ease::OutBack);
    };
    reveal(*giftIcon, !isSomebody);
    reveal(*giftAmountLabel, !isSomebody && gift.amount > 1);
    reveal(*petIcon, isSomebody && !isHero);
    reveal(*hero, isHero);
    LocalizedLabel::Show(*nameLabel, look.name);
    Tween::CompleteAll(nameLabel);
    Tween::MoveLocalY(nameLabel, nameLabel->GetTransform().LocalPosition().y, 0.3f).From(-1000);
    return true;
}
