// The stories that bring new classes into town end with a certain foe. Whoever beats it before the class has
// come tells the quest.
#include "battle/combatants/enemy_ai_base.h"
#include "core/game_manager.h"
#include "core/game_state.h"
#include "core/player_state.h"
#include "core/quest_events.h"

namespace {

template <bool GameState::* Unlocked, Event<> QuestEvents::* Defeated> class ClassStory : public Component {
protected:
    virtual const Shared<EnemyAIBase>& Foe() const = 0;

    void Awake() override {
        QuestEvents::Instance()->OnMosterKilled.Add(this, [this](const std::string& enemyId) {
            auto* account = Game().CurrentGameState();
            auto* run = Game().RealCurrentPlayerState();
            if (run && run->Rules().kind == RunKind::Tower) return; // up the clock the foe tells no story
            if (account && !(account->*Unlocked) && enemyId == Foe()->enemyID)
                (QuestEvents::Instance()->*Defeated).Raise();
        });
    }
};

#define STORY(Name, field, unlocked, Moment)                                     \
    class Name : public ClassStory<&GameState::unlocked, &QuestEvents::Moment> { \
        REFLECT_TYPE(Name, Component, field)                                     \
        Shared<EnemyAIBase> field;                                               \
        const Shared<EnemyAIBase>& Foe() const override { return field; }        \
    };

STORY(OnDefeatThiefUnlockQuestTrack, Thief_data, thiefUnlocked, OnThiefDefeated)
STORY(OnDefeatNecromancerUnlockQuestTrack, necromancerData, NecromancerUnlocked, OnNecromancerDefeated)
STORY(OnDefeatAlchemistUnlockQuestTrack, alchemistData, alchemistUnlocked, OnAlchemistDefeated)

} // namespace
