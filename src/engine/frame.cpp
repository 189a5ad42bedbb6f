#include "engine/frame.h"

#include "engine/input.h"
#include "engine/log.h"
#include "engine/motion/animator.h"
#include "engine/motion/tween.h"
#include "engine/scenes.h"
#include "engine/ui/canvas.h"
#include "engine/ui/layout.h"
#include "engine/ui/pointer_system.h"

namespace {

double fixedTime = 0; // game time that has passed since the last fixed step

// The components of all active objects, parents first; made anew when the tree has changed.
std::shared_ptr<const std::vector<Component*>> ActiveOnes() {
    static std::shared_ptr<std::vector<Component*>> all;
    static uint32_t version;
    if (all && version == Object::TreeVersion()) return all;
    version = Object::TreeVersion();
    if (!all || all.use_count() > 1)
        all = std::make_shared<std::vector<Component*>>(); // somebody still walks the old one
    all->clear();
    auto collect = [](auto& self, const Object& object) -> void {
        if (!object.IsActiveInTree() || object.IsDying()) return;
        for (auto& component : object.Components()) all->push_back(component.get());
        for (auto& child : object.ChildList()) self(self, *child);
    };
    for (auto* root : Scenes::Roots()) collect(collect, *root);
    return all;
}

// Objects stay in memory to the end of the frame, so that a component may add, move and destroy others meanwhile.
template <class Call> void ForEachActive(Call call) {
    auto all = ActiveOnes();
    for (auto* component : *all)
        if (component->IsActive()) call(*component);
}

} // namespace

void Frame::Step(float seconds) {
    Clock::frame++;
    Clock::unscaledDeltaTime = seconds;
    Clock::deltaTime = seconds * Clock::timeScale;
    Clock::unscaledTime += double(Clock::unscaledDeltaTime);
    Clock::time += double(Clock::deltaTime);

    Input::BeginFrame();
    PointerSystem::Step();

    auto call = [](Component& component, void (Component::*step)()) {
        try {
            (component.*step)();
        } catch (...) {
            Log::ReportException(component.GetObject().Path() + " " + std::string(component.GetType().name));
        }
    };
    // What is made during a Start gets its own in the same frame.
    for (bool found = true; std::exchange(found, false);)
        ForEachActive([&](Component& component) {
            if (std::exchange(component.started, true)) return;
            found = true;
            call(component, &Component::Start);
        });
    for (fixedTime += double(Clock::deltaTime); fixedTime >= double(Clock::fixedStep);
         fixedTime -= double(Clock::fixedStep))
        ForEachActive([&](Component& component) { call(component, &Component::FixedUpdate); });
    ForEachActive([&](Component& component) {
        if (component.started) call(component, &Component::Update);
    });
    Tween::Step();
    Animator::StepAll();
    Tasks::Step(FramePhase::Update);
    ForEachActive([&](Component& component) {
        if (component.started) call(component, &Component::LateUpdate);
    });
    Canvas::FitToScreen();
    LayoutGroup::UpdateAll();
    Tasks::Step(FramePhase::EndOfFrame);
    RemoveDestroyed();
    Scenes::GoOnLoading();
}

void Frame::RemoveDestroyed() {
    for (auto* root : Scenes::Roots()) root->RemoveDying();
}

void Frame::End(bool tellObjects) {
    Scenes::Clear(tellObjects);
    Tasks::Clear();
    Tween::Clear();
    PointerSystem::Clear();
    Input::Clear();
    Clock::deltaTime = Clock::unscaledDeltaTime = 0;
    Clock::time = Clock::unscaledTime = fixedTime = 0;
    Clock::timeScale = 1;
    Clock::fixedStep = 0.02f;
    Clock::frame = 0;
}
