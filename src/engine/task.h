// Tasks: coroutines of the game. They run on the main thread, take a step a frame, and are
// awaited by other tasks or started on a component, whose end is also theirs.
//
//     Task<> Blink() { Show(); co_await Seconds(0.2f); Hide(); }
//     Task<int> Ask();    int answer = co_await Ask();
#pragma once

#include <coroutine>
#include <exception>
#include <functional>
#include <memory>
#include <optional>
#include <utility>

#include "engine/ref.h"
#include "engine/time.h"

template <class T = void> class Task;

// Where in a frame a waiting task goes on.
enum class FramePhase { Update, EndOfFrame };

struct TaskPromiseBase {
    TaskPromiseBase* root = this;    // the outermost task of the chain
    std::coroutine_handle<> awaiter; // who waits for this task
    std::coroutine_handle<> next;    // of the root: what runs at the next step ...
    std::function<bool()> ready;     // ... once this holds
    FramePhase phase = FramePhase::Update;
    std::exception_ptr error;

    struct Finish {
        bool await_ready() noexcept { return false; }
        template <class Promise> std::coroutine_handle<> await_suspend(std::coroutine_handle<Promise> task) noexcept {
            auto awaiter = task.promise().awaiter;
            return awaiter ? awaiter : std::noop_coroutine();
        }
        void await_resume() noexcept {}
    };
    std::suspend_always initial_suspend() noexcept { return {}; }
    Finish final_suspend() noexcept { return {}; }
    void unhandled_exception() { error = std::current_exception(); }
    void Check() {
        if (error) std::rethrow_exception(std::exchange(error, nullptr));
    }
};

template <class T> struct TaskPromise : TaskPromiseBase {
    std::optional<T> value;
    Task<T> get_return_object();
    void return_value(T result) { value = std::move(result); }
    T Result() {
        Check();
        return std::move(*value);
    }
};
template <> struct TaskPromise<void> : TaskPromiseBase {
    Task<void> get_return_object();
    void return_void() {}
    void Result() { Check(); }
};

template <class T> class [[nodiscard]] Task {
public:
    using promise_type = TaskPromise<T>;
    explicit Task(std::coroutine_handle<promise_type> handle) : handle(handle) { handle.promise().next = handle; }
    Task(Task&& other) noexcept : handle(std::exchange(other.handle, {})) {}
    Task& operator=(Task&& other) noexcept {
        std::swap(handle, other.handle);
        return *this;
    }
    ~Task() {
        if (handle) handle.destroy();
    }

    // Runs the task up to its next wait. Answers whether it has ended; throws what it threw.
    bool Step() {
        auto& promise = handle.promise();
        if (handle.done()) return true;
        if (promise.ready && !promise.ready()) return false;
        promise.ready = nullptr;
        promise.phase = FramePhase::Update;
        promise.next.resume();
        if (handle.done()) promise.Check();
        return handle.done();
    }
    bool WaitsFor(FramePhase phase) const { return handle.promise().phase == phase; }
    T Result() { return handle.promise().Result(); } // of a task that has ended

    bool await_ready() const noexcept { return false; }
    template <class Promise> std::coroutine_handle<> await_suspend(std::coroutine_handle<Promise> awaiter) {
        handle.promise().awaiter = awaiter;
        handle.promise().root = awaiter.promise().root;
        return handle;
    }
    T await_resume() { return handle.promise().Result(); }

private:
    std::coroutine_handle<promise_type> handle;
};

template <class T> Task<T> TaskPromise<T>::get_return_object() {
    return Task<T>(std::coroutine_handle<TaskPromise>::from_promise(*this));
}
inline Task<void> TaskPromise<void>::get_return_object() {
    return Task<void>(std::coroutine_handle<TaskPromise>::from_promise(*this));
}

// co_await Until(condition): goes on in the first later frame in which the condition holds.
class Until {
public:
    template <class Condition> explicit Until(Condition condition, FramePhase phase = FramePhase::Update)
        : condition(condition), phase(phase) {
        static_assert(std::is_trivially_destructible_v<Condition>,
                      "GCC 12 frees twice what a condition holds by itself: let it refer to locals, [&]");
    }

    bool await_ready() const noexcept { return false; }
    template <class Promise> void await_suspend(std::coroutine_handle<Promise> task) {
        auto& root = *task.promise().root;
        root.next = task;
        root.ready = std::move(condition);
        root.phase = phase;
    }
    void await_resume() const noexcept {}

private:
    std::function<bool()> condition;
    FramePhase phase;
};

inline Until NextFrame() { return Until(nullptr); }
inline Until EndOfFrame() { return Until(nullptr, FramePhase::EndOfFrame); } // after the layout
inline Until Seconds(float seconds) {
    return Until([end = Clock::time + double(seconds)] { return Clock::time >= end; });
}
inline Until UnscaledSeconds(float seconds) {
    return Until([end = Clock::unscaledTime + double(seconds)] { return Clock::unscaledTime >= end; });
}

// The task's result, or nothing when it takes longer; it is given up then. Unscaled time.
template <class T> Task<std::optional<T>> WithTimeout(Task<T> task, float seconds) {
    double end = Clock::unscaledTime + double(seconds);
    while (!task.Step()) {
        if (Clock::unscaledTime >= end) co_return std::nullopt;
        co_await NextFrame();
    }
    co_return task.Result();
}

// A task that was started. Stop may be called from anywhere, the task itself included.
class RunningTask {
public:
    RunningTask(Referable* owner, Task<> task) : task(std::move(task)), owner(owner), owned(owner) {}

    void Stop();
    bool IsRunning() const { return task.has_value() && !stopped; }

private:
    friend class Tasks;
    std::optional<Task<>> task; // gone once it has ended
    Ref<Referable> owner;
    bool owned;
    bool stopped = false;
    bool stepping = false;
};
// Kept by whoever may want to stop the task or wait for it: StopTask(handle), Until ended.
using TaskHandle = std::weak_ptr<RunningTask>;

inline bool IsRunning(const TaskHandle& handle) {
    auto task = handle.lock();
    return task && task->IsRunning();
}
inline void StopTask(TaskHandle& handle) {
    if (auto task = handle.lock()) task->Stop();
    handle.reset();
}
inline Task<> Ended(TaskHandle handle) {
    co_await Until([&] { return !IsRunning(handle); });
}

// All tasks that were started, stepped in the order of their starts.
class Tasks {
public:
    // Runs at once up to its first wait, then a step a frame until it ends or its owner does;
    // without an owner, until the game ends. What it throws is logged.
    static TaskHandle Start(Referable* owner, Task<> task);
    static void StopAllOf(const Referable* owner);
    static void Step(FramePhase phase);
    static void Clear();

private:
    static void StepOne(RunningTask& running, FramePhase phase);
};
