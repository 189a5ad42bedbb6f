/*
 * Keeps the started coroutines in one list and steps them in its order. A task joins the list only
 * after its first step, and Step removes ended ones last, so indexes stay valid while tasks start
 * and stop one another.
 */
#include "engine/tasks_apart.h"

#include "engine/log.h"

namespace {
std::vector<std::shared_ptr<RunningTask>>& All() {
    static std::vector<std::shared_ptr<RunningTask>> all;
    return all;
}
} // namespace

void RunningTask::Stop() {
    stopped = true;
    // A coroutine must not be destroyed while it runs. One that stops itself is only marked;
    // StepOne calls Stop again once the step has returned.
    if (!stepping) task.reset();
}

TaskHandle Tasks::Start(Referable* owner, Task<> task) {
    auto running = std::make_shared<RunningTask>(owner, std::move(task));
    StepOne(*running, FramePhase::Update);
    if (running->IsRunning()) All().push_back(running);
    return running;
}

void Tasks::StepOne(RunningTask& running, FramePhase phase) {
    if (running.owned && !running.owner) running.stopped = true;
    if (!running.IsRunning() || !running.task->WaitsFor(phase)) return;
    // Stays true when the step throws, so a failed task is not resumed.
    bool ended = true;
    running.stepping = true;
    Log::Guard("task", [&] { ended = running.task->Step(); });
    running.stepping = false;
    if (ended || running.stopped) running.Stop();
}

void Tasks::Step(FramePhase phase) {
    auto& all = All();
    size_t count = all.size(); // one started meanwhile has just taken its step
    for (size_t i = 0; i < count; i++)
        if (all[i]->IsRunning() && all[i]->task->WaitsFor(phase)) StepOne(*all[i], phase);
    std::erase_if(all, [](auto& running) { return !running->IsRunning(); });
}

void Tasks::StopAllOf(const Referable* owner) {
    for (size_t i = 0; i < All().size(); i++)
        if (auto running = All()[i]; running->owner == owner) running->Stop();
}

TasksApart::TasksApart() : others(std::exchange(All(), {})) {}
TasksApart::~TasksApart() {
    // What was started apart and still runs goes on behind the earlier tasks.
    std::erase_if(All(), [](auto& running) { return !running->IsRunning(); });
    All().insert(All().begin(), others.begin(), others.end());
}

void Tasks::Clear() {
    auto all = std::exchange(All(), {});
    for (auto& running : all) running->Stop();
}
