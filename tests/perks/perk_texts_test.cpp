#include <gtest/gtest.h>

#include "engine/assets.h"
#include "engine/scenes.h"
#include "perks/modifiers/modifier.h"
#include "perks/powerups/perk.h"
#include "perks/powerups/power_up.h"
#include "perks/statuses/status_effect.h"

namespace {

class PerkTexts : public testing::Test {
protected:
    PerkTexts() {
        Scenes::SetAssets(AssetFolder());
        Definitions::SetRoot(AssetFolder() / "data");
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
    for (auto& perk : Definitions::Folder<Perk>("Perks"))
        for (auto& powerUp : perk->allPowerUps)
            if (powerUp->description) ExpectComplete(*perk, powerUp->Description());
}
