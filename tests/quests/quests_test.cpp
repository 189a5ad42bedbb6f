// Quests from the moment of play that they count to the claim in the tavern.

#include "classes/class_scriptable.h"
#include "core/condition.h"
#include "core/content_fixture.h"
#include "core/quest_events.h"
#include "core/resource_definition.h"
#include "core/resources_manager.h"
#include "engine/frame.h"
#include "engine/json.h"
#include "quests/quest_manager.h"

// Raises game events by hand and checks how the quest manager turns them into progress, which
// goals it calls active, and what a claim pays. Progress is kept by quest name in the account's
// QuestsState, not in the shared definition, so a reference from Quest() shows later changes too.
// The constructor buys upgrade 38620 because without it events count for nothing. A test usually
// raises a moment, claims, and then looks at the account and at IsActive.
class QuestsTest : public ContentTest {
protected:
    QuestsTest() {
        Account().TownHallUpgrades.PurchasedUpgrades.push_back(38620); // the tavern
        Quests().Setup();
    }

    static QuestManager& Quests() { return *QuestManager::Instance(); }
    static QuestEvents& Moments() { return Quests().QuestEvents; }
    static const QuestDefinition& Quest(std::string_view name) {
        return *Definitions::Find<QuestDefinition>("Quests/" + std::string(name));
    }
    static bool IsActive(std::string_view name) {
        return std::ranges::any_of(Quests().activeQuests, [&](auto& quest) { return quest->name == name; });
    }
};

TEST_F(QuestsTest, CountWhatTheirMomentsTell) {
    auto& wood = *ResourcesManager::Instance()->woodDefinition;
    // Two equal events tell sums from best values and thresholds. Wood gets 2.5 twice: each is
    // rounded to 2, which makes 4, where rounding the sum would give 5. Damage of 17 stays 17, not
    // 34, and two sevens never make the 8 Poison that are wanted in one go. Quest_Boss_10 stays at
    // 0 because it is not active before Quest_Boss_1 has been claimed.
    const struct {
        const char* quest;
        std::function<void()> moment;
        int progress; // after it has happened twice
    } cases[]{
        {"Quest_Kill_20", [] { Moments().OnMosterKilled.Raise("Aphid"); }, 2},
        {"Quest_Thief", [] { Moments().OnMosterKilled.Raise("Magpie"); }, 1}, // completed by the first one
        {"Quest_Boss_10", [] { Moments().OnMosterKilled.Raise("GnomeKing"); }, 0},
        {"Quest_Boss_1", [] { Moments().OnMosterKilled.Raise("GnomeKing"); }, 1},
        {"Quest_Wood", [&] { Moments().OnResourcesAdded.Raise(wood, 2.5f); }, 4}, // halves go to the even side
        {"Quest_Level_4", [] { Moments().OnReachedLevel.Raise(3); }, 0},
        {"Quest_Berserker", [] { Moments().OnDamageTarget.Raise(17); }, 17}, // the best one
        {"Quest_Soak_8", [] { Moments().OnPoisonStackNullified.Raise(7); }, 0},
        {"Quest_BossOneTurn", [] { Moments().OnMonsterKilledInBossZoneByTurnsTaken.Raise(2); }, 0},
    };
    for (auto& [quest, moment, progress] : cases) {
        // Each row starts from an empty state, and the active quests are worked out anew from it.
        // Otherwise the kills of one row would count in the next: GnomeKing is used by two of
        // them.
        Account().QuestsState = {};
        Quests().CheckActivationsOfAllQuests();
        moment();
        moment();
        EXPECT_EQ(progress, Quest(quest).CurrentProgress()) << quest;
    }
}

TEST_F(QuestsTest, PayOnceAndLeaveTheTavern) {
    auto& quest = Quest("Quest_Boss_1");
    float gold = Account().Gold;
    Quests().ClaimQuest(quest); // too early
    EXPECT_EQ(gold, Account().Gold);

    EXPECT_FALSE(IsActive("Quest_Boss_10"));
    Moments().OnMosterKilled.Raise("GnomeKing");
    // The second tap finds the quest claimed already and must not pay another 100.
    for (int tap = 0; tap < 2; tap++) Quests().ClaimQuest(quest);
    EXPECT_EQ(gold + 100, Account().Gold);
    EXPECT_FALSE(IsActive("Quest_Boss_1"));
    EXPECT_TRUE(IsActive("Quest_Boss_10")); // which waited for it

    // A claimed quest no longer listens, so one more GnomeKing leaves its progress at 1.
    Moments().OnMosterKilled.Raise("GnomeKing");
    EXPECT_EQ(1, quest.CurrentProgress());

    // What is on the disk by now neither pays again nor forgets the gold.
    Frame::Step(0);
    SaveManager::Records saved;
    ASSERT_TRUE(SaveManager::GetStateFromLocalSave(saved));
    EXPECT_TRUE(saved.GameState->QuestsState.HasBeenClaimedQuest("Quest_Boss_1"));
    EXPECT_EQ(gold + 100, saved.GameState->Gold);
}

TEST_F(QuestsTest, KeepCardsForAHeroWhoCanTakeThem) {
    // The reward is changed in a copy, as the definition is shared with other tests. The copy
    // keeps its name, so the progress set below under that name holds for it, and 1 is enough to
    // complete it.
    auto quest = Copy(Quest("Quest_Boss_1"));
    ReadValue(Json::parse(R"({"type": "QuestItemReward", "item": "Items/Warrior/butter_knife"})"), quest->questReward);
    Account().QuestsState.SetQuestProgress(quest->name, 1);
    Quests().ClaimQuest(*quest); // nobody is on the road
    // A card needs a hero to carry it. Without a run the claim is refused as a whole, so the quest
    // can still be claimed later.
    EXPECT_FALSE(quest->WasClaimed());
}

TEST_F(QuestsTest, BringClassesAndBringThemBackWhenTheyWereLost) {
    Moments().OnMosterKilled.Raise("Magpie");
    Quests().ClaimQuest(Quest("Quest_Thief"));
    EXPECT_TRUE(Account().thiefUnlocked);
    EXPECT_FALSE(IsActive("Quest_Thief"));
    // The quest is claimed and gone from the active ones, but its class is lost. Reaching the city
    // has to give the class back without a second claim.
    Account().thiefUnlocked = false;
    Moments().OnReachedCity.Raise();
    EXPECT_TRUE(Account().thiefUnlocked);
}

// Who came by himself, as a gift, must not keep those away who want to meet him first.
TEST_F(QuestsTest, GoOnWithoutWhatCameFromElsewhere) {
    Account().thiefUnlocked = true;
    Quests().CheckActivationsOfAllQuests();
    EXPECT_FALSE(IsActive("Quest_Thief"));
    // Quest_Thief was never claimed here. That its class is unlocked must be enough for the quests
    // that come after it.
    EXPECT_TRUE(IsActive("Quest_Paladin"));
    EXPECT_TRUE(Game().GetDeravClass(PlayerClass::THIEF)->StepsToUnlockClass.back()->IsMet());
}

TEST_F(QuestsTest, CountNothingBeforeThereIsATavern) {
    Account().TownHallUpgrades.PurchasedUpgrades.clear();
    Moments().OnMosterKilled.Raise("Aphid");
    EXPECT_EQ(0, Quest("Quest_Kill_20").CurrentProgress());
}

TEST_F(QuestsTest, SayWhatTheyWant) {
    EXPECT_EQ("Reach level 4.", Quest("Quest_Level_4").GetDescription());
    EXPECT_EQ("Wash off 8 Poison in one go.", Quest("Quest_Soak_8").GetDescription());
    EXPECT_EQ("Beat 20 foes. They do not mind much.", Quest("Quest_Kill_20").GetDescription());
    auto& bard = Quest("Quest_Bard");
    // The step is the progress plus one, kept between 1 and 3: progress 1 gives step 2, while -1
    // does not give 0 and 7 does not give 8.
    for (auto [progress, step] : {std::pair{-1, 1}, {1, 2}, {7, 3}}) {
        Account().QuestsState.SetQuestProgress("Quest_Bard", progress);
        EXPECT_EQ("Quest_Bard_desc_" + std::to_string(step), bard.Description().key);
    }
    for (auto& quest : Quests().allQuests) EXPECT_FALSE(quest->RewardDescription().empty()) << quest->name;
}
