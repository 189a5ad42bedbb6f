/*
 * Shows the league's tiers as a list and plays the change from one tier to another. The list makes
 * an item for each tier and marks the one that fits the account's rating. For the change,
 * StartAnimation sets the pictures and the text; a promotion then runs through Change, while a
 * demotion goes straight to ShowName. Either way the popup listens for the closing tap only when
 * ShowName has finished its movement.
 */
#include "arena/arena_tier_popups.h"

#include "app/audio_system.h"
#include "arena/arena_tier_info_asset.h"
#include "core/account.h"
#include "engine/motion/tween.h"
#include "engine/numbers.h"
#include "engine/palette.h"
#include "engine/sound/audio_source.h"
#include "engine/text/localized_label.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "modes/daily_run_reward.h"

REFLECTION_TYPE(ArenaTierInfoItem, Component, iconImage, background, titleLabel, rankPoinsLabel, ownFrame,
                rewardsContainer, ArenaTierInfoRewardItemTemplate)
REFLECTION_TYPE(ArenaTierInfoPopup, BasePopUp, tierInfoContainer, arenaTierInfoItemTemplate)
REFLECTION_TYPE(ArenaTierUpgradePopup, BasePopUp, currentTier, toTier, promotedLabel, overlayButton, godRays,
                prevConvertAudioClip, convertAudioClip, loopAudioClip)

// ---- All of them

void ArenaTierInfoPopup::Start() {
    auto& own = ArenaTierInfoAsset::Of(Account().currentElo);
    for (auto& tier : ArenaTierInfoAsset::All()) {
        auto* item = arenaTierInfoItemTemplate.Instantiate(tierInfoContainer.Get());
        item->SetAsFirst(); // the largest stands on top
        // Comparing addresses is enough, since Of returns an element of the same list that All
        // gives.
        item->Need<ArenaTierInfoItem>().Setup(*tier, tier.get() == &own);
    }
}

void ArenaTierInfoItem::Setup(const ArenaTierInfoAsset& tier, bool isOwn) {
    iconImage->sprite = tier.tierIcon;
    LocalizedLabel::Show(*titleLabel, tier.Name());
    rankPoinsLabel->text = "<sprite name=icon:laurels> " + NumberText(tier.baseEloRating);
    DailyRunReward::ShowAll(tier.rewards.resources, int(tier.rewards.gold), false, ArenaTierInfoRewardItemTemplate,
                            rewardsContainer->GetObject());
    // The rewards of other tiers are shown at half strength.
    rewardsContainer->alpha = isOwn ? 1 : 0.5f;
    ownFrame->SetActive(isOwn);
    // The rest is for the player's own tier; others keep the look of the template.
    if (!isOwn) return;
    background->sprite = Sprites::Find("panel-paper");
    titleLabel->color = Palette::Get("PaperText");
    rankPoinsLabel->color = Palette::Get("PaperNumber");
    // Has to follow ShowAll, which fills the container with the labels coloured here.
    for (auto* amount : rewardsContainer->GetObject().GetAllInChildren<Label>())
        amount->color = Palette::Get("PaperText");
    Tween::Scale(iconImage, 1.2f, 0.5f).Ease(Ease::Linear).Loops(Endless, Loop::YoYo);
}

// ---- Another one

void ArenaTierUpgradePopup::StartAnimation(const ArenaTierInfoAsset& prevTier, const ArenaTierInfoAsset& tier,
                                           bool promoted) {
    currentTier->sprite = prevTier.tierIcon;
    toTier->sprite = tier.tierIcon;
    // A promotion starts with the old badge and changes it on the way; a demotion shows the new
    // one at once.
    currentTier->GetObject().SetActive(promoted);
    toTier->GetObject().SetActive(!promoted);
    godRays->SetActive(promoted);
    LocalizedText text{"Arena", promoted ? "arena_promoted" : "arena_demoted", {tier.Name()}};
    // The text has room for one piece of clothing, so only the first of the list is named.
    if (promoted && !tier.skinsIdsToUnlock.empty())
        text = {"Arena", "arena_promoted_clothes", {tier.Name(), LocalizedText{"SkinItems", tier.skinsIdsToUnlock[0]}}};
    LocalizedLabel::Show(*promotedLabel, text);
    if (promoted) StartTask(Change());
    else ShowName();
}

// Above 1 a picture turns white.
Tween ArenaTierUpgradePopup::Light(Image& badge, float from, float to, float duration) {
    // The same value goes to red, green and blue, with alpha left at 1: 1 is the normal picture,
    // 15 is far beyond white.
    auto shine = [&badge](float light) { badge.values.Set("_Color", vec4(light, light, light, 1)); };
    return Tween::Value(badge, from, to, duration, shine).From(from); // at once: it may have just been shown
}

Task<> ArenaTierUpgradePopup::Change() {
    constexpr float white = 15;
    AudioSystem::Play(prevConvertAudioClip, 1, 0.56f, false);
    // Shaking and brightening run beside the growth below; all three take 3 seconds, so waiting
    // for the last one is enough.
    Tween::ShakePosition(currentTier, 40, 3, 50).Ease(Ease::InQuint);
    Light(*currentTier, 1, white, 3).Ease(Ease::InQuint);
    co_await Tween::Scale(currentTier, 1.2f, 3).Ease(Ease::InQuad);

    AudioSystem::Play(convertAudioClip, 1, 0.7f, false);
    // The badges are swapped at the brightest moment. The new one starts at the same light of 15
    // and fades to 1 in a third of a second, which hides the exchange.
    currentTier->GetObject().SetActive(false);
    toTier->GetObject().SetActive(true);
    Light(*toTier, white, 1, 0.33f);
    Tween::ShakePosition(toTier, 15, 0.5f, 30).Delay(0.5f);
    // Not waited for: the text moves in while the new badge settles.
    ShowName();
    co_await Tween::Scale(toTier, 1, 0.5f).From(1.2f).Ease(Ease::InBack);
    // The popup may be closing by now, and a loop started after Close would have nobody to stop
    // it.
    if (!IsClosing()) audioSourceLoop = AudioSystem::Play(loopAudioClip, 0.1f, 1, true);
}

void ArenaTierUpgradePopup::ShowName() {
    // The listener is added only at the end of the movement, so taps during the animation do
    // nothing.
    Tween::MoveLocalY(promotedLabel, 0, 1).Ease(Ease::OutQuint).OnComplete(this, [this] {
        overlayButton->OnClick.Add(this, &ArenaTierUpgradePopup::Close);
    });
}

void ArenaTierUpgradePopup::Close() {
    // There is no loop after a demotion, or if the popup closes before Change has come to it.
    if (audioSourceLoop) audioSourceLoop->Stop();
    BasePopUp::Close();
}
