/*
 * Fills a card from the texts its subclass supplies, writes them again when the language changes
 * and passes a selection on to Chosen.
 */
#include "perks/choice_card.h"

#include "app/hint.h"
#include "engine/text/texts.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "engine/ui/toggle.h"
#include "perks/marked_numbers.h"
#include "perks/statuses/status_glossary.h"

REFLECTION(ChoiceCard, Component, titleLabel, descriptionLabel, icon, toggle, numberColor)

void ChoiceCard::Awake() { Texts::OnLocaleChanged.Add(this, &ChoiceCard::UpdateLocalizations); }

void ChoiceCard::Show(const SpriteRef& picture, Color color, ToggleGroup* toggleGroup) {
    // Set before the texts are written, since UpdateLocalizations does nothing until then.
    shown = true;
    icon->sprite = picture;
    icon->color = color;
    UpdateLocalizations();

    toggle->SetEnabled(toggleGroup);
    toggle->SetGroup(toggleGroup);
    // Show may be called again: dropping the old subscription first keeps one tap from counting
    // twice, and without a group none remains.
    toggle->OnChanged.RemoveAllOf(this);
    if (toggleGroup) toggle->OnChanged.Add(this, &ChoiceCard::OnSelected);
}

void ChoiceCard::UpdateLocalizations() {
    if (!shown) return;
    titleLabel->text = Title();
    descriptionLabel->text = MarkNumbers(Description(), numberColor);
}

void ChoiceCard::OnPointerClick(PointerEvent&) {
    auto meaning = ExplainStatuses(Description());
    // A sentence that names no status gives no hint.
    if (!meaning.empty()) Hint::SayText(GetObject(), meaning);
}

void ChoiceCard::OnSelected(bool selected) {
    if (!selected) return;
    toggle->Group()->allowAllOff = false; // from now on something is chosen
    Chosen();
}
