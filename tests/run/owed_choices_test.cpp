// Choices that a run owes its hero are asked for on the map, one after the other, however often the game is killed.
#include "app/popup_manager.h"
#include "core/game_test.h"

namespace {

// Gives a hero four debts at once, a modifier to drop, a perk, a modifier to take and a level up,
// and pays them off by tapping through their dialogs. Before each answer Expect kills the game and
// enters the map again with the loaded hero, so the dialog must come back from the saved record
// alone. The order of the Expect calls is the order in which the map has to ask.
class OwedChoicesTest : public GameTest {
protected:
    void EnterMap(const HeroRecord& hero) {
        Game().ContinueGame(hero, true);
        Wait("MapV2", 20);
    }
    // The dialog comes back after a kill, and only then is it answered.
    void Expect(const char* dialog) {
        Wait(dialog, 20);
        Run(1.5f);
        Kill();
        ASSERT_LT(StartGame(), 5);
        EnterMap(Game().CurrentPlayerState());
        Wait(dialog, 20);
        Run(2.5f);
    }
};

constexpr int fuse = 5001, heavyHands = 5012, coffee = 5051;

} // namespace

TEST_F(OwedChoicesTest, OutliveEveryKill) {
    ASSERT_LT(StartGame(), 5);
    auto hero = NewHero(PlayerClass::WARRIOR);
    hero->zoneLevel = "Ruins_Easy";
    hero->GameSeed = "31";
    hero->currentStats.Level = 2;
    hero->pendingLevelUpSelectionCount = 1;
    hero->PendingPickPerkOptions = {1101, 1102};
    hero->CurrentModifiers = {heavyHands};
    hero->pendingModifiersToRemove = 1;
    hero->PendingModifiersToSelect = {fuse, coffee};
    auto energies = hero->currentStats.EnergyDeckStored.size();
    EnterMap(hero);

    Expect("RemoveModifierPopup");
    float gold = Record().Gold;
    Tap("\"Heavy Hands\"");
    Tap("\"Shake it off\"");

    Expect("PickPerkPopup");
    // Read after another kill, so the 12 coins for the dropped modifier must have been saved along
    // with its removal.
    EXPECT_EQ(Record().Gold, gold + 12);
    Tap("\"Thick Skin\"");
    Tap("\"Take it\"");
    Run(1.5f);
    Tap("RewardPopup/Panel/Content/Yes");

    Expect("PickModifierPopup");
    Tap("\"Strong Coffee\"");
    Tap("\"Take it\"");

    Expect("LevelUpPopupV2");
    Tap("Buttons/Continue");
    Run(2);
    Tap("Options/LevelUpEnergy#1");
    Tap("Buttons/Continue");
    Run(2);
    Tap("Cards/PerkView#1");
    Tap("\"Take it\"");
    Gone("LevelUpPopupV2");
    Run(2);

    EXPECT_FALSE(PopupManager::Instance()->ArePopupsOpen());
    // Heavy Hands was dropped and coffee chosen; the fuse that was offered beside it must not
    // stay.
    EXPECT_EQ(Record().CurrentModifiers, std::vector{coffee});
    EXPECT_EQ(std::count(Record().CurrentPerks.begin(), Record().CurrentPerks.end(), 1102), 1);
    EXPECT_GE(Record().currentStats.EnergyDeckStored.size(), energies + 1);
    EXPECT_FALSE(Record().HasPendingLevelUpSelection());
}
