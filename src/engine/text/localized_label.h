// The label beside this component shows a text of the tables, in the language of the moment.
//
//     {"name": "Title", "Label": {"size": 54}, "LocalizedLabel": {"text": "Popups/settings_title"}}
//     LocalizedLabel::Show(*levelLabel, levelText.With({level}));
#pragma once

#include "engine/object.h"
#include "engine/text/texts.h"

class Label;

class LocalizedLabel : public Component {
public:
    REFLECTED_TYPE(LocalizedLabel)

    LocalizedText text; // none leaves the label as it is

    static void Show(Label& label, LocalizedText text); // replaces what it showed before
    void Changed() override;

protected:
    void Awake() override;
};
