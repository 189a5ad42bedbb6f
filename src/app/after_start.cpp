// A scene that is played needs the account. Opened by itself, for a look at it, it waits until the game has started.
#include "core/game_manager.h"

class AfterStart : public Component {
    REFLECT_TYPE(AfterStart, Component, content)

protected:
    void Awake() override { Update(); }
    void Update() override {
        if (!Game().Initialized()) return;
        SetEnabled(false);
        content->SetActive(true);
    }

private:
    Ref<Object> content; // the scene
};
