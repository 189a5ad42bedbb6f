#include "core/condition.h"
#include "core/quest_events.h"
#include "engine/object.h"

namespace {

// Seen only while all that is so: a sign that somebody is about who could become a hero, say.
class HasToTurnOnIf : public Component {
    REFLECT_TYPE(HasToTurnOnIf, Component, conditions)

    Condition::List conditions;

    void Start() override {
        QuestEvents::Instance()->OnQuestProgress.Add(this, [this](auto&) { Check(); });
        Check();
    }
    void Check() { GetObject().SetActive(Condition::AreMet(conditions)); }
};

} // namespace
