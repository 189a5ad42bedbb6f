/*
 * Writes the text in the current language into the Label of the same object: on awaking, after
 * each locale event, and when Show hands over another text.
 */
#include "engine/text/localized_label.h"

#include "engine/ui/label.h"

REFLECTION_TYPE(LocalizedLabel, Component, text)

void LocalizedLabel::Show(Label& label, LocalizedText text) {
    auto* localized = label.Get<LocalizedLabel>();
    if (!localized) localized = &label.GetObject().Add<LocalizedLabel>();
    localized->text = std::move(text);
    localized->Changed();
}

void LocalizedLabel::Changed() {
    if (text) Ref<Label>(Get<Label>())->text = text.Text();
}

void LocalizedLabel::Awake() {
    Texts::OnLocaleChanged.Add(this, &LocalizedLabel::Changed);
    Changed();
}
