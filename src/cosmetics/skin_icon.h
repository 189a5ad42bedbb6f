// The picture of a skin: what is worn alone, as large as the rectangle allows; a body or a colour on a plain slime.
#pragma once

#include "engine/object.h"

class Image;
class SkinItem;

class SkinIcon : public Component {
public:
    REFLECTED_TYPE(SkinIcon)

    void Show(const SkinItem& skin, int style = 0);
    void SetDark(bool isDark); // not owned yet

private:
    void Fit(const Image& picture, float share); // of the rectangle

    Ref<RectTransform> layers; // that lie over each other
    Ref<Image> shape, pattern, eyes;
    bool isWorn = false;       // neither a body nor its colour
    Color color, patternColor; // the pattern of a body, or the dye of what is worn
};
