// Full-screen announcements, one after the other: a boss is beaten, a zone is completed. Each goes on by itself, or at
// a touch.
#pragma once

#include "app/base_pop_up.h"
#include "engine/draw/texture.h"
#include "engine/text/texts.h"

class Image;
class Label;
class PlayerViewLoader;

class GreatMomentPopup : public BasePopUp {
public:
    REFLECTED_TYPE(GreatMomentPopup)
    REFLECT_METHODS(Skip)

    struct Moment {
        SpriteRef picture;
        LocalizedText what, who;
        std::string heroClass; // shown instead of a picture
    };
    static GreatMomentPopup* Show(std::vector<Moment> moments); // none when there is nothing to show

    void Skip();

private:
    void ShowNext();
    Task<> Last();

    Ref<Image> picture;
    Ref<PlayerViewLoader> hero;
    Ref<Label> what, who;
    Ref<Object> panel;
    std::vector<Moment> moments;
    size_t shown = 0;
    double since = 0;
    TaskHandle lasting;
};
