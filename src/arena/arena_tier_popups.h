// The popups of the arena's tiers (bowls): the list with their rewards, and the change to another tier.
#pragma once

#include "app/base_pop_up.h"
#include "engine/motion/tween.h"
#include "engine/sound/audio_clip.h"

class ArenaTierInfoAsset;
class AudioSource;
class Button;
class CanvasGroup;
class Image;
class Label;

// One row of the list. Setup is called once, right after the row is made from its template.
class ArenaTierInfoItem : public Component {
public:
    REFLECTED_TYPE(ArenaTierInfoItem)

    void Setup(const ArenaTierInfoAsset& tier, bool isOwn);

private:
    Ref<Image> iconImage, background;
    Ref<Label> titleLabel, rankPoinsLabel;
    Ref<Object> ownFrame;
    // A group, so that one alpha value can dim all rewards together.
    Ref<CanvasGroup> rewardsContainer;
    TemplateRef ArenaTierInfoRewardItemTemplate;
};

// Fills itself in Start from the account's rating and needs no setup by whoever opens it.
class ArenaTierInfoPopup : public BasePopUp {
public:
    REFLECTED_TYPE(ArenaTierInfoPopup)

protected:
    void Start() override;

private:
    Ref<Object> tierInfoContainer;
    TemplateRef arenaTierInfoItemTemplate;
};

// Can't be closed before it has all been seen.
class ArenaTierUpgradePopup : public BasePopUp {
public:
    REFLECTED_TYPE(ArenaTierUpgradePopup)

    void StartAnimation(const ArenaTierInfoAsset& prevTier, const ArenaTierInfoAsset& tier, bool promoted);
    // Also stops the looping sound, which would otherwise go on without the popup.
    void Close() override;

private:
    // Runs for promotions only and calls ShowName itself.
    Task<> Change();
    void ShowName();
    static Tween Light(Image& badge, float from, float to, float duration);

    // Lie in one place; StartAnimation and Change show one at a time.
    Ref<Image> currentTier, toTier;
    Ref<Label> promotedLabel;
    Ref<Button> overlayButton;
    Ref<Object> godRays;
    AudioClip prevConvertAudioClip, convertAudioClip, loopAudioClip;
    // Empty until Change has reached its end.
    Ref<AudioSource> audioSourceLoop;
};
