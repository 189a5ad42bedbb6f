/*
 * Tests the amounts of resources and the purse that pays with them. Amounts stop at zero while
 * listeners hear the change that was asked for, a transfer empties its source, and a price is paid
 * in full or not at all.
 */
#include "core/content_fixture.h"
#include "core/game_manager.h"
#include "core/game_state.h"
#include "core/purse.h"
#include "core/quest_events.h"
#include "core/resources_manager.h"

class ResourcesTest : public ContentTest, public Referable {
protected:
    // Members are initialised after the base classes, so the fixture has loaded the content by the
    // time this is read.
    const ResourceDefinition& wood = *ResourcesManager::Instance()->woodDefinition;
    ResourcesData data;
};

TEST_F(ResourcesTest, AmountsNeverFallBelowZeroAndQuestsHearWhatWasAsked) {
    QuestEvents quests;
    std::vector<float> heard;
    quests.OnResourcesAdded.Add(this, [&](const ResourceDefinition&, float amount) { heard.push_back(amount); });
    EXPECT_EQ(0, data.GetAmount(wood));
    EXPECT_EQ(1u, data.ResourcesMap().size());
    data.Add(wood, 3);
    EXPECT_TRUE(data.CanAfford(wood, 3));
    EXPECT_FALSE(data.CanAfford(wood, 3.5f));
    data.Add(wood, -5);
    EXPECT_EQ(0, data.GetAmount(wood));
    // Only 3 could be taken away, but the listener hears -5.
    EXPECT_EQ((std::vector{3.f, -5.f}), heard);
}

TEST_F(ResourcesTest, ARunHandsOverAllThatItHas) {
    ResourcesData run;
    run.Add(wood, 4);
    data.Add(wood, 10);
    data.Transfer(run);
    EXPECT_EQ(14, data.GetAmount(wood));
    EXPECT_EQ(0, run.GetAmount(wood));
}

TEST_F(ResourcesTest, APurseTakesAWholePriceOrNothing) {
    auto purse = Purse::OfAccount();
    purse.Earn({50, {{ResourcesManager::Instance()->woodDefinition, 2}}});
    float gold = purse.Gold();
    // The gold would suffice and the wood doesn't, 3 of 2, so no gold may be taken either.
    EXPECT_FALSE(purse.Pay({30, {{ResourcesManager::Instance()->woodDefinition, 3}}}));
    EXPECT_EQ(gold, purse.Gold());
    EXPECT_TRUE(purse.Pay({30, {{ResourcesManager::Instance()->woodDefinition, 2}}}));
    EXPECT_EQ(gold - 30, purse.Gold());
    EXPECT_EQ(0, purse.Amount(wood));
    EXPECT_THROW(Purse::OfRun(), std::logic_error); // there is no run, and gold must not go to nobody
}
