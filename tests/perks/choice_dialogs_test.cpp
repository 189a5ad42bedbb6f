// The dialogs in which the hero gains perks and curses, or loses curses, as a finger uses them.
#include "app/popup_manager.h"
#include "core/current_run.h"
#include "core/seed_manager.h"
#include "perks/dialogs/curse_popups.h"
#include "perks/dialogs/pick_modifier_popup.h"
#include "perks/dialogs/pick_perk_popup.h"
#include "perks/modifiers/modifier.h"
#include "perks/powerups/perk.h"
#include "run/owed_choices.h"
#include "support/player.h"

namespace {

class ChoiceDialogsTest : public PlayerTest {
protected:
    ChoiceDialogsTest() { Open(); }
    // Also runs after every kill, with the same seed text, so each start of the game begins its
    // draws alike.
    void Open() {
        Start("Items");
        Wait("MapInventory");
        SeedManager::Instance()->StartNewRun("27");
        Run(1);
    }
    // Kills the game without closing anything, so only what was already saved comes back. Values
    // to be compared across it, such as an offer or the list of perks, are copied beforehand.
    void Restart() {
        Kill();
        Open();
    }
    template <class T> T& OpenPopup(const char* name) {
        auto* popup = PopupManager::Instance()->OpenPopup<T>(name);
        Run(1);
        return *popup;
    }

    // Returns a copy of the offer as the record holds it, not as the cards show it, so it can be
    // compared after a restart.
    std::vector<int> OpenPerks() {
        OpenPopup<PickPerkPopup>("PickPerkPopup");
        return Record().PendingPickPerkOptions;
    }
    // Takes the offer by value, so a test can hand in the record's own pending list without the
    // dialog working on that same list.
    void OpenCurses(std::vector<int> offer) {
        OpenPopup<PickModifierPopup>("PickModifierPopup").Setup(std::move(offer));
        Run(1);
    }
    void TakeCurse(int id) {
        OpenCurses({id});
        Tap("Cards/ModifierView");
        Tap("\"Take it\"");
        Gone("PickModifierPopup");
    }
};

// The two fuses are grades of one type; coffee is of another type and can stand beside either.
constexpr int weakFuse = 5001, strongFuse = 5003, coffee = 5051;

} // namespace

TEST_F(ChoiceDialogsTest, OfferTheSamePerksUntilOneIsTaken) {
    auto offer = OpenPerks();
    ASSERT_EQ(offer.size(), 2u);
    EXPECT_NE(offer[0], offer[1]);
    Tap("\"Take it\""); // nothing is chosen yet
    Restart();
    EXPECT_EQ(OpenPerks(), offer);

    Tap("Cards/PerkView#1");
    Tap("Offer/Buttons/Reroll");
    auto others = Record().PendingPickPerkOptions;
    // The new offer must not repeat a single perk of the first.
    for (int id : others) EXPECT_EQ(std::count(offer.begin(), offer.end(), id), 0);
    Tap("\"Take it\""); // the choice went with its card
    Restart();
    EXPECT_EQ(OpenPerks(), others);
    Wait("\"That was the last offer.\"");
    // Tap throws when it can't press the button. The reroll was used before the restart, so this
    // also shows that its use was saved.
    EXPECT_THROW(Tap("Offer/Buttons/Reroll"), std::runtime_error);

    auto perksBefore = Record().CurrentPerks;
    Tap("Cards/PerkView#1");
    // The second tap moves the choice instead of adding to it: only others[1] is gained.
    Tap("Cards/PerkView#2");
    Tap("\"Take it\"");
    perksBefore.push_back(others[1]);
    Restart();
    EXPECT_EQ(Record().CurrentPerks, perksBefore);
    EXPECT_TRUE(Record().PendingPickPerkOptions.empty());
    // Taking a perk also gives the reroll back for the next offer.
    EXPECT_FALSE(Record().HasRerolledPickPerks);
}

TEST_F(ChoiceDialogsTest, GiveALevelsPerkAndEnergyOnOnePage) {
    auto energies = Hero().baseStats.EnergyDeckStored.size();
    auto perks = Record().CurrentPerks.size();
    OwedChoices::AskForNewLevel("LevelUpPopup");
    Run(1);
    Tap("Perks/PerkView#1");
    Tap("Content/Confirm"); // there is an energy to be chosen as well
    Run(0.3f);
    Wait("\"Choose a perk and an energy first.\"");
    Tap("Content/Reroll");
    Run(0.3f); // the rest moves up
    Tap("Energies/LevelUpEnergy#2");
    Tap("Perks/PerkView#1");
    Tap("Content/Confirm");
    Gone("LevelUpPopup");
    EXPECT_EQ(Hero().baseStats.EnergyDeckStored.size(), energies + 1);
    EXPECT_GT(Record().CurrentPerks.size(), perks); // those of the level as well
}

TEST_F(ChoiceDialogsTest, OweAnUpgradeUntilItIsMadeOrSkipped) {
    auto favour = Definitions::Find<Perk>("Perks/SmithFavour");
    // A reference, so both checks below read the live counter: 1 while the upgrade is owed, 0 once
    // it is skipped.
    auto& owed = Record().pendingPerkSmithsHammerUpgradePopupCount;
    Hero().AddPerk(favour, true);
    Run(1);
    Tap("\"Continue\""); // of what shows the perk
    Wait("UpgradePopup No Ignore");
    Run(1);
    EXPECT_EQ(owed, 1);
    Tap("UpgradePopup No Ignore/Panel/Content/Skip");
    Gone("UpgradePopup No Ignore");
    EXPECT_EQ(owed, 0);
}

TEST_F(ChoiceDialogsTest, GiveOneCurseOfEachType) {
    OpenCurses({weakFuse, coffee});
    // Nothing is chosen, so this must change nothing: both curses are still pending after the
    // restart.
    Tap("\"Take it\"");
    Restart();
    EXPECT_EQ(Record().PendingModifiersToSelect, (std::vector{weakFuse, coffee}));
    OpenCurses(Record().PendingModifiersToSelect);
    Tap("Cards/ModifierView#1");
    Tap("\"Take it\"");
    Restart();
    EXPECT_EQ(Record().CurrentModifiers, std::vector{weakFuse});
    EXPECT_TRUE(Record().PendingModifiersToSelect.empty());

    TakeCurse(coffee);
    TakeCurse(strongFuse);
    // The list goes from weak to weak, coffee and then to coffee, strong: the stronger fuse drops
    // the weaker one and joins at the end, while coffee stays.
    EXPECT_EQ(Record().CurrentModifiers, (std::vector{coffee, strongFuse}));
}

TEST_F(ChoiceDialogsTest, OfferOtherCursesOnce) {
    OpenCurses({weakFuse, coffee});
    Tap("Offer/Buttons/Reroll");
    Run(0.5f);
    auto others = Record().PendingModifiersToSelect;
    ASSERT_EQ(others.size(), 2u);
    EXPECT_EQ(std::count(others.begin(), others.end(), weakFuse) + std::count(others.begin(), others.end(), coffee), 0);
    EXPECT_THROW(Tap("Offer/Buttons/Reroll"), std::runtime_error);
    Restart();
    OpenCurses(Record().PendingModifiersToSelect);
    // The used reroll is remembered with the pending offer; a restart doesn't earn another.
    EXPECT_THROW(Tap("Offer/Buttons/Reroll"), std::runtime_error);
}

TEST_F(ChoiceDialogsTest, CostLifeWhereNoCurseIsLeft) {
    float health = Hero().baseStats.CurrentHP;
    OpenCurses({});
    Restart();
    // An empty list of pending curses can't tell "nothing owed" from "owed, but none left", so a
    // flag of its own carries the debt over the restart.
    EXPECT_TRUE(Record().PendingNoCursesToSelect);
    OpenCurses({});
    Tap("\"Lose 10 HP\"");
    // The loss is in the record's current stats right after the tap; after the restart the hero's
    // base stats must show it too.
    EXPECT_EQ(Record().currentStats.CurrentHP, health - 10);
    Restart();
    EXPECT_FALSE(Record().PendingNoCursesToSelect);
    EXPECT_EQ(Hero().baseStats.CurrentHP, health - 10);
}

TEST_F(ChoiceDialogsTest, PayHalfForACurseThatGoes) {
    for (int id : {weakFuse, coffee}) Hero().AddModifier(id);
    // The return type is spelled out because a plain lambda would return the popup by value
    // instead of the open one.
    auto open = [this]() -> RemoveModifierPopup& {
        auto& dialog = OpenPopup<RemoveModifierPopup>("RemoveModifierPopup");
        dialog.Setup();
        Run(0.5f);
        return dialog;
    };
    auto& dialog = open();
    Tap("\"Strong Coffee\"");
    Wait("\"+12\"");
    Tap("\"Shake it off\"");
    ASSERT_TRUE(dialog.currentModifierSelected);
    EXPECT_EQ(dialog.currentModifierSelected->ID, coffee);
    Gone("RemoveModifierPopup");

    auto& again = open();
    Tap("\"Short Fuse\"");
    Tap("\"Keep them all\"");
    // Keeping them all must drop the choice made just before, so whoever reads the dialog finds no
    // curse to remove.
    EXPECT_FALSE(again.currentModifierSelected);
}

TEST_F(ChoiceDialogsTest, ShowWhatBecameOfACurse) {
    auto strong = Definitions::Find<Modifier>("Modifiers/ENEMY_EXPLOTION_ON_KILL_UNCOMMON");
    OpenPopup<ModifierUpgradePopup>("ModifierUpgradePopup").Setup(strong);
    Run(0.5f);
    // The popup shows both grades, 4 before and 7 after. Further down the weaker grade is shown by
    // itself: it has none below it, so "Before" must be missing.
    Wait("\"Beaten foes burst: 4 fire damage. \"");
    Wait("\"Beaten foes burst: 7 fire damage. \"");
    Tap("\"Continue\"");
    Gone("ModifierUpgradePopup");

    OpenPopup<ModifierUpgradePopup>("ModifierUpgradePopup").Setup(strong->Weaker());
    Run(0.5f);
    Gone("\"Before\"", 0.1f);
    Tap("\"Continue\"");
    Gone("ModifierUpgradePopup");

    OpenPopup<ModifierRemovedPopup>("ModifierRemovedPopup").Setup(strong);
    Run(0.5f);
    Tap("\"Continue\"");
    Gone("ModifierRemovedPopup");
}
