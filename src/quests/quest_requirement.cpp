/*
 * Answers whether a quest may be offered yet, with one small class for each kind of condition.
 * Every RequirementFulfilled reads the present state of the account, town, zones or clock when it
 * is asked; none stores a result or listens for changes, so a change shows only at the next
 * question. The names are no guide to the sense of a test: ThiefLockedQuestRequirement holds once
 * the thief is unlocked, BardLockedQuestRequirement as long as the bard is not.
 */
#include "quests/quest_requirement.h"

#include "city/city_feature.h"
#include "core/account.h"
#include "engine/date.h"
#include "map/zone_definition.h"
#include "modes/daily_challenge_manager.h"
#include "quests/quest_definition.h"

REFLECTION_TYPE(QuestRequirement, Definition)

namespace {

// Named after what the quest is about rather than after what they ask: saved content refers to these names.
ANSWERS(ThiefUnlockedQuestRequirement, QuestRequirement, RequirementFulfilled, !Account().thiefUnlocked)
ANSWERS(ThiefLockedQuestRequirement, QuestRequirement, RequirementFulfilled, Account().thiefUnlocked)
ANSWERS(SorcererLockedQuestRequirement, QuestRequirement, RequirementFulfilled, Account().sorcererUnlocked)
ANSWERS(AlchemistUnlockedQuestRequirement, QuestRequirement, RequirementFulfilled, !Account().alchemistUnlocked)
ANSWERS(BerserkerUnlockedQuestRequirement, QuestRequirement, RequirementFulfilled, !Account().berserkerUnlocked)
ANSWERS(BardLockedQuestRequirement, QuestRequirement, RequirementFulfilled, !Account().bardUnlocked)
ANSWERS(PaladinLockedQuestRequirement, QuestRequirement, RequirementFulfilled, !Account().PaladinUnlocked)
ANSWERS(NecromancerUnlockedQuestRequirement, QuestRequirement, RequirementFulfilled, !Account().NecromancerUnlocked)
ANSWERS(ShrineUpgradeRequirementQuest, QuestRequirement, RequirementFulfilled, TownHall().isShrineUpgraded())
ANSWERS(DojoOpenQuestRequirement, QuestRequirement, RequirementFulfilled,
        DailyChallengeManager::Instance() && DailyChallengeManager::Instance()->DailyChallengeActive())

class QuestsCompletedRequirement : public QuestRequirement {
    REFLECT_TYPE(QuestsCompletedRequirement, QuestRequirement, AllQuestDefinitionRequirements)

    std::vector<Shared<QuestDefinition>> AllQuestDefinitionRequirements;

    // Settled is wider than claimed: with two quests listed, one claimed and one whose reward is
    // owned from elsewhere, this holds. An empty list holds as well.
    bool RequirementFulfilled() const override {
        return std::ranges::all_of(AllQuestDefinitionRequirements, [](auto& quest) { return quest->IsSettled(); });
    }
};

class ZoneOpenQuestRequirement : public QuestRequirement {
    REFLECT_TYPE(ZoneOpenQuestRequirement, QuestRequirement, zone)

    Shared<ZoneDefinition> zone;

    bool RequirementFulfilled() const override { return zone->IsUnlocked(); }
};

class BuildingOpenQuestRequirement : public QuestRequirement {
    REFLECT_TYPE(BuildingOpenQuestRequirement, QuestRequirement, building)

    Shared<CityFeatureDefinition> building;

    bool RequirementFulfilled() const override { return CityDefinitionScriptable::IsOpen(*building); }
};

class TimeBoundaryQuestRequirement : public QuestRequirement {
    REFLECT_TYPE(TimeBoundaryQuestRequirement, QuestRequirement, deadlineString)

    std::string deadlineString = "2026-01-10 00:00"; // the device's time

    bool RequirementFulfilled() const override {
        auto deadline = ParseDate(deadlineString, "yyyy-MM-dd HH:mm");
        // A deadline equal to a default Date counts as none at all, and the requirement fails. The
        // deadline itself is still in time: if it is midnight, 23:59 on the evening before passes
        // and 00:01 does not.
        return deadline != Date() && Calendar::Now() <= deadline;
    }
};

class TowerDifficultyUnlockedQuestRequirement : public QuestRequirement {
    REFLECT_TYPE(TowerDifficultyUnlockedQuestRequirement, QuestRequirement, difficultyLevel)

    int difficultyLevel = 0;

    bool RequirementFulfilled() const override {
        auto& town = TownHall();
        // Zero and below ask for the endless tower instead of a level. From 1 on, the highest
        // unlocked level may be one less than difficultyLevel: 3 is fulfilled from 2 on, and 1
        // from 0 on.
        if (difficultyLevel <= 0) return town.isEndlessTowerUnlocked;
        return town.maxTowerDifficultyLevelUnlocked >= difficultyLevel - 1;
    }
};

} // namespace
