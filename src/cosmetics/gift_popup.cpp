/*
 * Plays a queue of gifts, one for each press of the button. Setup fills the queue and shows the
 * first gift; NextGift takes gifts from the front until ShowReward accepts one, and closes the
 * dialog when none is left. ShowReward sorts a gift by its rewardType into a hero, a pet or a
 * plain amount, and switches on only the parts that belong to it.
 */
#include "cosmetics/gift_popup.h"

#include "app/popup_manager.h"
#include "city/pet_scriptable.h"
#include "core/asset_data_manager.h"
#include "core/resource_definition.h"
#include "cosmetics/player_view_loader.h"
#include "engine/motion/tween.h"
#include "engine/text/letter_case.h"
#include "engine/text/localized_label.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"

REFLECTION_TYPE(GiftableItemDefinition, Definition, sprite, itemId, resourceDefinition, rewardType, amount)
REFLECTION_TYPE(GiftPopup, BasePopUp, nextButton, giftIcon, petIcon, hero, giftAmountLabel, nameLabel)

void GiftPopup::Show(const Gifts& definitions) {
    if (auto* popups = PopupManager::Instance()) popups->OpenPopup<GiftPopup>("GiftPopup")->Setup(definitions);
}

void GiftPopup::Setup(const Gifts& definitions) {
    // New gifts go behind those that still wait.
    rewards.insert(rewards.end(), definitions.begin(), definitions.end());
    // Without this a second Setup would add the handler twice, and one press would skip a gift.
    nextButton->OnClick.RemoveAllOf(this);
    nextButton->OnClick.Add(this, &GiftPopup::NextGift);
    NextGift();
}

void GiftPopup::NextGift() {
    while (!rewards.empty()) {
        // The gift leaves the queue before it is shown, so one that can't be shown is passed over
        // and never tried again.
        auto gift = std::move(rewards.front());
        rewards.pop_front();
        if (gift && ShowReward(*gift)) return;
    }
    nameLabel->GetObject().SetActive(false);
    // No further press should reach NextGift while the dialog closes.
    nextButton->SetInteractable(false);
    Close();
}

bool GiftPopup::ShowReward(const GiftableItemDefinition& gift) {
    auto sprite = gift.sprite;
    LocalizedText name;
    bool isHero = gift.rewardType == "character";
    if (isHero) {
        auto heroClass = UpperCase(gift.itemId);
        name = {"Classes", heroClass + "_name"};
        hero->LoadView(heroClass);
    } else if (gift.rewardType == "pets") {
        auto& pets = AssetDataManager::Instance()->AllPetsByID();
        auto pet = pets.find(gift.itemId);
        // An unknown pet is refused before any part of the dialog has changed, so the loop can go
        // on to the next gift.
        if (pet == pets.end()) return false;
        name = pet->second->localizedName;
        sprite = SpriteRef("pet-" + pet->second->deravName);
    } else if (gift.rewardType != "coin" && gift.rewardType != "resource") {
        return false;
    }

    // Only heroes and pets get a name above, so the name tells them from coins and resources.
    bool isSomebody = bool(name);
    auto& icon = isSomebody ? *petIcon : *giftIcon;
    icon.sprite = sprite;
    icon.color = gift.resourceDefinition ? gift.resourceDefinition->imageTint : Color(1);
    giftAmountLabel->text = "x" + std::to_string(gift.amount);
    auto reveal = [](Component& part, bool isShown) {
        part.GetObject().SetActive(isShown);
        // A running animation must end before the scale is read as the new goal: a part caught at
        // half its size would otherwise stay at half.
        Tween::CompleteAll(part.GetObject());
        if (isShown) Tween::Scale(part.GetObject(), part.GetTransform().LocalScale(), 0.3f).From(0).Ease(Ease::OutBack);
    };
    reveal(*giftIcon, !isSomebody);
    // An amount of 1 isn't written; 25 shows as "x25".
    reveal(*giftAmountLabel, !isSomebody && gift.amount > 1);
    reveal(*petIcon, isSomebody && !isHero);
    reveal(*hero, isHero);
    nameLabel->GetObject().SetActive(isSomebody);
    if (!isSomebody) return true;
    LocalizedLabel::Show(*nameLabel, name);
    Tween::CompleteAll(nameLabel);
    // Rises from y = -1000 to its own place, which is why the last move has to be completed first.
    Tween::MoveLocalY(nameLabel, nameLabel->GetTransform().LocalPosition().y, 0.3f).From(-1000);
    return true;
}
