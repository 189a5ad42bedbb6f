#include "quests/quest_requirement.h"

#include "core/game_manager.h"
#include "core/game_state.h"
#include "engine/date.h"
#include "quests/quest_definition.h"

REFLECTION_TYPE(QuestRequirement, Definition)

namespace {

GameState& Account() { return *GameManager::Instance()->CurrentGameState(); }

// Named after what the quest is about rather than after what they ask: saved content refers to these names.
#define ASKS_FOR_CLASS(Requirement, flag, wanted)                                         \
    class Requirement : public QuestRequirement {                                         \
        REFLECT_TYPE(Requirement, QuestRequirement)                                       \
        bool RequirementFulfilled() const override { return Account().flag == (wanted); } \
    };

ASKS_FOR_CLASS(ThiefUnlockedQuestRequirement, thiefUnlocked, false)
ASKS_FOR_CLASS(ThiefLockedQuestRequirement, thiefUnlocked, true)
ASKS_FOR_CLASS(SorcererLockedQuestRequirement, sorcererUnlocked, true)
ASKS_FOR_CLASS(AlchemistUnlockedQuestRequirement, alchemistUnlocked, false)
ASKS_FOR_CLASS(BerserkerUnlockedQuestRequirement, berserkerUnlocked, false)
ASKS_FOR_CLASS(BardLockedQuestRequirement, bardUnlocked, false)
ASKS_FOR_CLASS(PaladinLockedQuestRequirement, PaladinUnlocked, false)
ASKS_FOR_CLASS(NecromancerUnlockedQuestRequirement, NecromancerUnlocked, false)

class ShrineUpgradeRequirementQuest : public QuestRequirement {
    REFLECT_TYPE(ShrineUpgradeRequirementQuest, QuestRequirement)
    bool RequirementFulfilled() const override { return Account().TownHallUpgrades.isShrineUpgraded(); }
};

class QuestsCompletedRequirement : public QuestRequirement {
    REFLECT_TYPE(QuestsCompletedRequirement, QuestRequirement, AllQuestDefinitionRequirements)

    std::vector<Shared<QuestDefinition>> AllQuestDefinitionRequirements;

    bool RequirementFulfilled() const override {
        return std::ranges::all_of(AllQuestDefinitionRequirements, [](auto& quest) { return quest->WasClaimed(); });
    }
};

class TimeBoundaryQuestRequirement : public QuestRequirement {
    REFLECT_TYPE(TimeBoundaryQuestRequirement, QuestRequirement, deadlineString)

    std::string deadlineString = "2026-01-10 00:00"; // the device's time

    bool RequirementFulfilled() const override {
        auto deadline = ParseDate(deadlineString, "yyyy-MM-dd HH:mm");
        return deadline != Date() && Calendar::Now() <= deadline;
    }
};

class TowerDifficultyUnlockedQuestRequirement : public QuestRequirement {
    REFLECT_TYPE(TowerDifficultyUnlockedQuestRequirement, QuestRequirement, difficultyLevel)

    int difficultyLevel = 0;

    bool RequirementFulfilled() const override {
        auto& town = Account().TownHallUpgrades;
        if (difficultyLevel <= 0) return town.isEndlessTowerUnlocked;
        return town.maxTowerDifficultyLevelUnlocked >= difficultyLevel - 1;
    }
};

} // namespace
