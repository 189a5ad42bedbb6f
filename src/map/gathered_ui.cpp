// Beside the hero's gold: how much of a resource was gathered on this run. Hidden while there is none.
#include "app/hint.h"
#include "app/popup_manager.h"
#include "city/resource_widget.h"
#include "core/game_manager.h"
#include "core/resource_definition.h"
#include "engine/numbers.h"
#include "engine/ui/label.h"
#include "engine/ui/pointer.h"

namespace {

class GatheredUI : public Component, public Clickable {
    REFLECT_TYPE(GatheredUI, Component, resource, label, counter)

    void Start() override { Show(); }
    void Update() override { Show(); }
    void OnPointerClick(PointerEvent&) override {
        Hint::Say(*counter, {"Hud", "gathered_hint", {resource->resourceName}});
    }

    void Show() {
        // A dialog tells first what was found, then a counter of its own takes it in, in place of this one. The next
        // dialog is no reason to wait.
        auto* popups = PopupManager::Instance();
        auto* gains = ResourcesUIContainer::Instance();
        bool wasCountedThere = std::exchange(isCountedThere, gains && gains->IsCounting(*resource));
        bool isStillToCome = !wasCountedThere && popups && popups->ArePopupsOpen();
        counter->SetActive(shown > 0 && !isCountedThere);
        float amount = Game().playerState ? resource->PlayerStateAmount() : 0;
        if (amount == shown || (shown >= 0 && (isCountedThere || isStillToCome))) return;
        shown = amount;
        counter->SetActive(amount > 0);
        GetObject().GetRect()->SetHeight(amount > 0 ? counter->GetRect()->Size().y : 0); // the next one moves up
        label->text = NumberText(amount);
    }

    Shared<ResourceDefinition> resource;
    Ref<Label> label;
    Ref<Object> counter;
    float shown = -1;
    bool isCountedThere = false;
};

} // namespace
