// Tells the player that their arena name was removed after a report. It can be closed only after a delay.
#pragma once

#include "app/base_pop_up.h"
#include "engine/draw/texture.h"
#include "engine/text/texts.h"

class Button;
class Image;
class Label;

class ReportPopup : public BasePopUp {
public:
    REFLECTED_TYPE(ReportPopup)

    void Setup(const std::string& name);
    void Open() override;

private:
    Ref<Image> timeFillbar, timeIcon;
    SpriteRef tickSprite; // once the time is over
    Ref<Button> continueButton;
    Ref<Label> reportMessageText;
    LocalizedText reportMessageKey;
};
