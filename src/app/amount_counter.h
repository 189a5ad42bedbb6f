// A number beside a picture, which can count to another one and be fed by coins and things that fly to it:
//
//     counter.Receive("Particles/Coins", chest, 12);      // where they start, and what they bring altogether
#pragma once

#include "engine/motion/curve.h"
#include "engine/motion/tween.h"

class Label;
class ParticleUICancellationToken;

class AmountCounter : public Component {
public:
    REFLECTED_TYPE(AmountCounter)

    float Shown() const { return shown; }
    void Show(float amount);                    // at once; whatever was on its way counts no more
    Tween CountTo(float amount, float seconds); // on from what is shown now, in whole numbers
    // As many icons as the gain, at most 30, each bringing its share. Ends with exactly the whole gain.
    void Receive(const TemplateRef& icons, const RectTransform& start, float gain,
                 std::function<void()> onEnd = nullptr);

private:
    void Write(float amount);
    void OnParticleReached(RectTransform* where);
    void StopReceiving();

    Ref<Label> text;
    Ref<RectTransform> landing; // of the icons: the picture
    AnimationCurve arc;

    float shown = 0;
    Tween counting;

    struct Delivery {
        float from = 0, gain = 0;
        int icons = 0, landed = 0;
        std::function<void()> onEnd;
        std::shared_ptr<ParticleUICancellationToken> flight;
    };
    std::optional<Delivery> delivery;
};
