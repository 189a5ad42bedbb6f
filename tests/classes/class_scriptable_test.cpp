/*
 * Checks the class definitions that Game() hands out, then the meter that charges a class's skill.
 * The definition tests read shared content and change only the account, so each expected value
 * follows from account flags or upgrades laid over unchanged base data. The meter test builds its
 * own meter and records its events as text, which makes order and repetition part of what is
 * compared.
 */
#include "classes/class_scriptable.h"

#include "classes/skill_activation_progress.h"
#include "classes/skill_definition.h"
#include "core/content_fixture.h"
#include "items/item_data.h"

class ClassTest : public ContentTest, public Referable {
protected:
    static const ClassScriptable& Class(PlayerClass playerClass) { return *Game().GetDeravClass(playerClass); }
};

TEST_F(ClassTest, EveryClassIsReadyToPlay) {
    EXPECT_EQ(9u, Game().DeravClasses().size());
    EXPECT_EQ(8u, Game().ArenaDeravClasses().size());
    for (auto& [playerClass, definition] : Game().DeravClasses()) {
        SCOPED_TRACE(definition->name);
        EXPECT_EQ(definition->name, NameOf(playerClass));
        EXPECT_EQ(1, definition->baseStats.Level);
        EXPECT_FALSE(definition->LevelThresholds.empty() || definition->allPosiblePerks.empty());
        EXPECT_FALSE(definition->startingInventory->itemData.empty());
        EXPECT_GT(definition->GetCurrentSkill(0)->targetDamageToActivate, 0);
        // The tutorial warrior leaves the loop here, as the named inventories and the arena twin
        // are required of the other eight only.
        if (playerClass == PlayerClass::WARRIOR_TUTORIAL) continue;
        EXPECT_FALSE(Game().GetInventories(definition->name + "_0").empty());
        EXPECT_FALSE(Game().GetInventories(definition->name + "_1").empty());
        EXPECT_TRUE(Game().GetArenaDeravClass(playerClass)->startingInventory->itemData.empty());
    }
}

TEST_F(ClassTest, ANewAccountHasTheWarriorOnly) {
    EXPECT_EQ(1u, Game().GetDeravClassesUnlocked().size());
    EXPECT_TRUE(Class(PlayerClass::WARRIOR).IsUnlocked());
    Account().bardUnlocked = true;
    EXPECT_TRUE(Class(PlayerClass::BARD).IsUnlocked());
    EXPECT_FALSE(Class(PlayerClass::WARRIOR_TUTORIAL).IsUnlocked());
}

TEST_F(ClassTest, ShowsWhatTheArmoryAdded) {
    Account().ArmoryUpgrades.BardExtraHP = 15;
    Account().ArmoryUpgrades.WeaponTierBardLevel = 1;
    auto& bard = Class(PlayerClass::BARD);
    EXPECT_EQ(bard.baseStats.BaseMaxHp + 15, bard.TotalMaxHPWithUpgrades());
    EXPECT_EQ(1, bard.WeaponTierLevel());
}

TEST_F(ClassTest, HasASkillForEveryLevel) {
    auto& bard = Class(PlayerClass::BARD);
    // A level outside the list still yields a skill: -1 gives the first and 5 gives index 1.
    EXPECT_EQ(bard._skill[0], bard.GetCurrentSkill(-1));
    EXPECT_EQ(bard._skill[1], bard.GetCurrentSkill(5));
}

TEST_F(ClassTest, TheMeterOfASkillTellsWhenItIsFull) {
    SkillActivationProgress meter(10);
    std::string heard;
    meter.OnProgressChanged.Add(this, [&](float charge) { heard += std::to_string(int(charge)) + " "; });
    meter.OnProgressCompleted.Add(this, [&] { heard += "full "; });
    // From 0, taking 3 away changes nothing and stays silent. Then 7 is heard, 7 + 5 is held at 10
    // and completes, a further 5 at the top is silent, and 10 - 3 is heard as 7.
    meter.AddProgress(-3);
    meter.AddProgress(7);
    meter.AddProgress(5);
    meter.AddProgress(5);
    meter.AddProgress(-3);
    meter.SetExhausted(true);
    meter.AddProgress(1);
    EXPECT_EQ("7 10 full 7 ", heard);
    // The clone starts without the exhausted mark and without the listeners, so charging it adds
    // nothing to the text.
    auto clone = meter.Clone();
    EXPECT_FALSE(clone->exhausted);
    clone->AddProgress(3);
    EXPECT_EQ("7 10 full 7 ", heard);
}
