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
        if (face) StartTask(Look());
    }
    void OnDestroy() override { Show(false); } // who falls meanwhile, and gets up

private:
    Task<> Look() {
        Show(true);
        co_await Seconds(seconds);
        Show(false);
    }
    void Show(bool fierce) {
        if (!face) return;
        face->fierce = fierce;
        face->Changed();
    }

    float seconds = 0.6f;
    Ref<Face> face;
};

} // namespace
