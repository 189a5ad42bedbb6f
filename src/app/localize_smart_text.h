// A label's sentence with one thing to fill in: "Level {0}".
#pragma once

#include "app/localization_manager.h"
#include "engine/text/localized_label.h"

class LocalizeSmartText : public LocalizedLabel {
public:
    REFLECTED_TYPE(LocalizeSmartText)

    void Setup(const std::string& parameter, LocalizationTable tableToLocalize); // the entry of that table
    void Setup(TextArgument parameter);                                          // a number, or a text as it is
    void UpdateText(TextArgument parameter) { Setup(std::move(parameter)); }
};
