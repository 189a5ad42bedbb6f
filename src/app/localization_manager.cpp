/*
 * Turns names in code into entries of the text tables and keeps the player's language. The names
 * of the enum's values are used as the names of the tables, so renaming a value changes where its
 * texts are looked up. ChangeLocale both stores and applies a language, and Awake runs the stored
 * one through it again.
 */
#include "app/localization_manager.h"

#include "core/common_types.h"
#include "engine/storage/preferences.h"

REFLECTION_TYPE(LocalizationManager, Component)

namespace {
constexpr const char* localeKey = "LocaleKey";
}

std::string LocalizationManager::LocalizeKey(const std::string& key, LocalizationTable table) {
    return GetLocalizedString(key, table).Text();
}

LocalizedText LocalizationManager::GetLocalizedString(const std::string& key, LocalizationTable table) {
    return {std::string(NameOf(table)), key, {}};
}

std::string LocalizationManager::GetDamageDescriptionFormat(int damage, Element element) {
    // The element goes in as a localized text, not as a finished string, with its name as the key.
    return Texts::Get("ItemEffects", "item_damage",
                      {damage, GetLocalizedString(std::string(NameOf(element)), LocalizationTable::ItemEffects)});
}

int LocalizationManager::CurrentLocaleID() { return Preferences::GetInt(localeKey, -1); }

void LocalizationManager::ChangeLocale(int id) {
    int count = int(Texts::Locales().size());
    // Of 5 locales, 5 leads to 0 and -1 to 4. Numbers further out end there too, as nothing is
    // carried over.
    id = id >= count ? 0 : id < 0 ? count - 1 : id;
    Preferences::SetInt(localeKey, id);
    Texts::SetLocale(id);
}

void LocalizationManager::Awake() {
    if (!ClaimInstance(this)) return GetObject().Destroy();
    if (keepsTold) return;
    // The first time the game speaks the device's language, if it can.
    ChangeLocale(CurrentLocaleID() < 0 ? Texts::Locale() : CurrentLocaleID());
}
