#include <gtest/gtest.h>

#include "engine/assets.h"
#include "engine/json.h"
#include "engine/scenes.h"
#include "engine/templates.h"
#include "perks/modifiers/modifier.h"
#include "perks/powerups/perk.h"
#include "perks/powerups/power_up.h"
#include "perks/statuses/status_effect.h"
#include "perks/statuses/status_glossary.h"

namespace {

class PerkTexts : public testing::Test {
protected:
    PerkTexts() {
        Scenes::SetAssets(AssetFolder());
        Definitions::SetRoot(AssetFolder() / "data");
    }
    ~PerkTexts() override { Texts::SetLocale(0); }

    // The effects that a tap on it explains.
    static std::set<StatusType> Explained(const LocalizedText& text) {
        auto meanings = ExplainStatuses(text.Text());
        std::set<StatusType> explained;
        for (auto& status : Definitions::Folder<StatusEffect>("Statuses"))
            if (meanings.find('>' + status->Name() + '<') != meanings.npos) explained.insert(status->StatusType());
        return explained;
    }

    static void ExpectComplete(const Definition& definition, const std::string& text) {
        EXPECT_FALSE(text.empty()) << definition.path;
        if (text.find_first_of("{_") != text.npos)
            ADD_FAILURE() << definition.path << ": a text or number is missing in \"" << text << '"';
    }
};

} // namespace

TEST_F(PerkTexts, OfCursesNeverReadLikeAGiftToTheHero) {
    for (auto& curse : Definitions::Folder<BattleModifier>("Modifiers"))
        for (auto& perk : curse->perksToApplyToEnemies)
            for (auto& powerUp : perk->allPowerUps)
                EXPECT_TRUE(powerUp->description) << curse->path << " has no words of its own";
}

TEST_F(PerkTexts, NameEveryNumber) {
    for (auto& status : Definitions::Folder<StatusEffect>("Statuses"))
        for (auto& text : {status->Name(), status->Description(), status->Tooltip(), status->Summary()})
            ExpectComplete(*status, text);
    if (HasFailure()) return; // curses and perks name them
    for (auto& curse : Definitions::Folder<Modifier>("Modifiers"))
        for (auto& text : {curse->Name(), curse->Description()}) ExpectComplete(*curse, text);
    for (auto& perk : Definitions::Folder<Perk>("Perks")) {
        if (perk->Description) ExpectComplete(*perk, perk->Description.Text());
        for (auto& powerUp : perk->allPowerUps)
            if (powerUp->description) ExpectComplete(*perk, powerUp->Description());
    }
}

TEST_F(PerkTexts, NameTheSameEffectsInEveryLanguage) {
    int named = 0;
    for (std::string table : {"Perks", "Curses"}) {
        auto texts = ReadJsonFile(AssetFolder() / "texts" / (table + ".json"));
        for (auto& [key, languages] : texts.items()) {
            if (!key.ends_with("_desc") && !key.ends_with("_Desc")) continue;
            Texts::SetLocale(0);
            auto inEnglish = Explained({table, key});
            named += !inEnglish.empty();
            for (size_t locale = 1; locale < Texts::Locales().size(); locale++) {
                Texts::SetLocale(int(locale));
                EXPECT_EQ(Explained({table, key}), inEnglish) << languages;
            }
        }
    }
    EXPECT_GT(named, 20);
}
