// Turns one kind of moment of play into progress of the quest that it belongs to. It knows nothing of quests:
// it calls the two handlers that it was bound to.
#pragma once

#include "core/quest_events.h"
#include "engine/reflect.h"

class BattleManager;

class QuestTracker : public Polymorphic, public Referable {
public:
    REFLECTED(QuestTracker)

    Event<int> OnProgressTracked;       // more of it
    Event<int> OnOverrideProgressTrack; // a single best value, such as the hardest hit

    using Handler = std::function<void(int)>;
    void Bind(Referable* owner, Handler onProgress, Handler onOverride);
    virtual void UnBind(); // forgets every handler and hears no more

    // Neither counts on a run that is for nothing.
    void AddProgress(float amount);
    void OverrideProgress(float amount);

    // What is done in a battle counts when it is decided: whoever leaves has done nothing.
    static void CloseBattle();

protected:
    virtual void Listen(QuestEvents& moments) = 0; // adds its handlers, owned by Ears()
    Referable* Ears() { return &*ears; }

private:
    void Tell(Event<int> QuestTracker::* event, float amount);
    static void ForgetOtherBattles(BattleManager* battle);

    static inline std::vector<std::function<void()>> feats; // of the battle at hand

    struct Listener : Referable {};
    std::optional<Listener> ears; // all that it hears ends with them
};

// Those that code makes or asks; all others are named by data files alone.

class QuestKillMonsterTracker : public QuestTracker {
public:
    REFLECTED_TYPE(QuestKillMonsterTracker)
    std::vector<std::string> monstersToKill; // none: whoever it was

protected:
    void Listen(QuestEvents& moments) override;
};

class QuestAnyClearZoneTracker : public QuestTracker {
public:
    REFLECTED_TYPE(QuestAnyClearZoneTracker)
    std::vector<std::string> classesToTrack; // none: whoever it was

protected:
    void Listen(QuestEvents& moments) override;
};

class QuestReachXLevelTracker : public QuestTracker {
public:
    REFLECTED_TYPE(QuestReachXLevelTracker)
    int targetLevel = 0;

protected:
    void Listen(QuestEvents& moments) override;
};

class QuestNullifyPoisonStacksTracker : public QuestTracker {
public:
    REFLECTED_TYPE(QuestNullifyPoisonStacksTracker)
    int poisonStackTarget = 0;

protected:
    void Listen(QuestEvents& moments) override;
};
