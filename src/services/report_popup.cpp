/*
 * Shows the message with the removed name and holds back the continue button while a bar fills.
 */
#include "services/report_popup.h"

#include "engine/motion/tween.h"
#include "engine/text/localized_label.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"

REFLECTION_TYPE(ReportPopup, BasePopUp, timeFillbar, timeIcon, tickSprite, continueButton, reportMessageText,
                reportMessageKey)

void ReportPopup::Setup(const std::string& name) {
    LocalizedLabel::Show(*reportMessageText, reportMessageKey.With({name}));
}

void ReportPopup::Open() {
    continueButton->SetInteractable(false);
    // The bar runs evenly from empty to full in 15 seconds, so after 5 it is a third full. Its end
    // swaps the icon and frees the button.
    Tween::Fill(timeFillbar, 1, 15).From(0).Ease(Ease::Linear).OnComplete(this, [this] {
        timeIcon->sprite = tickSprite;
        continueButton->SetInteractable(true);
    });
    BasePopUp::Open();
}
