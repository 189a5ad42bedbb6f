// A prize to wear, in a capsule of the colour of its rarity: a touch opens it, then it turns with the finger until the
// player takes it.
#pragma once

#include "engine/object.h"
#include "engine/ui/pointer.h"

class AudioSource;
class Button;
class GachaSkinPreview;
class Image;
class Label;
class SkinItem;

class GachaPrice : public Component, public Pressable, public Draggable {
public:
    REFLECTED_TYPE(GachaPrice)

    Event<> OnTaken;

    void SetupPrice(const SkinItem& skin);

    void OnPointerDown(PointerEvent& event) override;
    void OnPointerUp(PointerEvent&) override { tilt = {}; }
    void OnDrag(PointerEvent& event) override;
    void OnEndDrag(PointerEvent&) override { tilt = {}; }

protected:
    void Start() override;
    void Update() override;

private:
    Task<> Open();
    Task<> Take();

    Ref<Object> capsule, hint, story;
    Ref<Image> shell, rarityBase, rays;
    std::vector<Ref<Image>> rarityPips; // as many as the rarity has
    Ref<GachaSkinPreview> gachaSkinPreview;
    Ref<Label> nameLabel, classLabel;
    Ref<Button> continueButton;
    Ref<AudioSource> priceLoopAudio;

    bool isReady = false; // to be opened
    vec2 tilt{0};         // in degrees, around the axes of the screen
};
