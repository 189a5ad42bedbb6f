// On an effect that hangs on a fighter: as long as it lasts, its face is fierce.
#include "battle/view/battle_character_view.h"
#include "core/face.h"

namespace {

class LooksFierce : public Component {
    REFLECT_TYPE(LooksFierce, Component, seconds)

protected:
    void Start() override {
        auto* fighter = GetObject().GetInParents<BattleCharacterView>();
        face = fighter ? fighter->GetObject().GetInChildren<Face>() : nullptr;
        if (face && face->mood == Mood::Calm) StartTask(Look());
    }

private:
    Task<> Look() {
        Show(Mood::Fierce);
        co_await Seconds(seconds);
        if (face && face->mood == Mood::Fierce) Show(Mood::Calm);
    }
    void Show(Mood mood) {
        face->mood = mood;
        face->Changed();
    }

    float seconds = 0.6f;
    Ref<Face> face;
};

} // namespace
