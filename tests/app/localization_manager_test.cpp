// The language: chosen once by the device, then by the player, and followed by every label.
#include "app/localization_manager.h"

#include "app/localize_smart_text.h"
#include "core/common_types.h"
#include "engine/storage/preferences.h"
#include "engine/ui/label.h"
#include "support/player.h"

namespace {

class LocalizationManagerTest : public PlayerTest {};

TEST_F(LocalizationManagerTest, TheFirstStartSpeaksTheDevicesLanguage) {
    for (auto [locale, id] : {std::pair("es", 1), {"en", 0}}) {
        options.locale = locale;
        Start("Ui/PopupCanvas");
        EXPECT_EQ(LocalizationManager::CurrentLocaleID(), id);
        // Without this the next pass would find a stored language and wouldn't be a first start.
        Preferences::Delete("LocaleKey");
    }
}

TEST_F(LocalizationManagerTest, ThePlayersChoiceWrapsAroundAndStays) {
    Start("Ui/PopupCanvas");
    // There are two languages, 0 and 1, so 2 wraps round to 0 and -1 to 1.
    for (auto [asked, chosen] : {std::pair(2, 0), {-1, 1}}) {
        LocalizationManager::ChangeLocale(asked);
        EXPECT_EQ(LocalizationManager::CurrentLocaleID(), chosen);
        EXPECT_EQ(Texts::Locale(), chosen);
    }
    Start("Ui/PopupCanvas"); // on an English device
    EXPECT_EQ(Texts::Locale(), 1);

    // With this set, a start follows the device and gives 0. The stored 1 is left alone, as the
    // start after it shows.
    LocalizationManager::keepsTold = true; // for one start
    Start("Ui/PopupCanvas");
    EXPECT_EQ(Texts::Locale(), 0);
    LocalizationManager::keepsTold = false;
    Start("Ui/PopupCanvas");
    EXPECT_EQ(Texts::Locale(), 1);
}

TEST_F(LocalizationManagerTest, LabelsChangeAtOnce) {
    Start("Ui/PopupCanvas");
    Run(0.1f);
    auto* object = Object::CreateRect("Level");
    auto& label = object->Add<Label>();
    auto& text = object->Add<LocalizeSmartText>();
    text.text = {"Popups", "level", {}};
    text.Setup("7");
    EXPECT_EQ(label.text, "Level 7");
    // With a table given, the argument is itself a key to translate, unlike the plain "7" above.
    text.Setup("fire", LocalizationTable::ItemEffects);
    auto english = label.text;
    LocalizationManager::ChangeLocale(1);
    EXPECT_NE(label.text, english);
    // The change of language reaches both the sentence and the word put into it, with no new
    // Setup.
    EXPECT_EQ(label.text, "Nivel " + LocalizationManager::LocalizeKey("fire", LocalizationTable::ItemEffects));
    text.UpdateText("");
    EXPECT_EQ(label.text, "Nivel ");

    // A key that isn't in the table comes back as it is.
    EXPECT_EQ(LocalizationManager::LocalizeKey("no_such", LocalizationTable::Items), "no_such");
    EXPECT_EQ(LocalizationManager::GetDamageDescriptionFormat(12, Element::ice), "12 de daño (hielo)");
}

} // namespace
