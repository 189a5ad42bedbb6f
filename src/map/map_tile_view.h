// What players see of a map's tile: the disc, what stands on it, whether it can be reached.
#pragma once

#include "engine/motion/tween.h"

class Animator;
class MapTile;
class StripRenderer;

class MapTileView : public Component {
public:
    REFLECTED_TYPE(MapTileView)

    Ref<Object> IconParent;                                 // where the content stands, or the hero alone
    Ref<Object> IconPositionVSPlayer, PlayerPositionVSIcon; // where the two stand together

    void Setup(const MapTile& tile);
    void RemoveIcon();
    void SetTilePlayerTile(Object* figure, bool hasContent); // the hero's, or none: he leaves

    void ShowCannotReachFeedback();
    void PlayPressedAnimation();
    void UpdateNodeState(bool reachable, bool animate);
    static void UpdatePathState(bool endReachable, StripRenderer& renderer);
    static Task<> AnimatePath(Ref<StripRenderer> renderer, int animationDir); // fills it, once

    void Trigger(std::string_view name); // of the key's and the door's own animations
    float AnimationLength() const;
    Object* Icon() const { return iconObject.Get(); }

    void ShowGlow(); // where the hero can go and something waits

private:
    Ref<Animator> anim, nodeAnim;
    Ref<Component> tileOff; // the disc's picture, which blinks
    Ref<Object> glow;
    Color feedbackOffColor;
    Ref<Object> iconObject;
    Tween cannotReachTween;
    const MapTile* tile = nullptr; // whose object is this one's as well
    bool reached = false;
};
