/*
 * Replaces the arguments of a label's text with a single one and reports the change; a table entry
 * goes in as a localized text.
 */
#include "app/localize_smart_text.h"

REFLECTION_TYPE(LocalizeSmartText, LocalizedLabel)

void LocalizeSmartText::Setup(const std::string& parameter, LocalizationTable tableToLocalize) {
    Setup(TextArgument(LocalizationManager::GetLocalizedString(parameter, tableToLocalize)));
}

void LocalizeSmartText::Setup(TextArgument parameter) {
    text.arguments = {std::move(parameter)};
    Changed();
}
