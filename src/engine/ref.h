// Ref<T>: a weak pointer to a Referable. It reads as null once its target is destroyed, and throws when it is then
// dereferenced.
#pragma once

#include <cstddef>
#include <string_view>
#include <type_traits>

// What happens when something is used that isn't there. The message names its type, which need only be declared.
[[noreturn]] void ThrowAbsent(std::string_view function);
template <class T> [[noreturn]] void ThrowAbsent() { ThrowAbsent(__PRETTY_FUNCTION__); }

// Base of whatever a Ref can point at.
class Referable {
public:
    Referable() = default;
    Referable(const Referable&) {}
    Referable& operator=(const Referable&) { return *this; }

protected:
    ~Referable() {
        if (life) life->End();
    }

private:
    friend class LifeRef;
    // Whether it still lives: shared by it and all references, which only the main thread has.
    struct Life {
        int holders = 1;
        bool over = false;

        void End() {
            over = true;
            Release();
        }
        void Release() {
            if (--holders == 0) Free();
        }
        void Free();
    };
    Life* life = nullptr; // made at the first reference
};

// What a Ref knows of its target, whatever the type.
class LifeRef {
public:
    LifeRef() = default;
    explicit LifeRef(Referable* target); // throws when there is none
    LifeRef(const LifeRef& other) : life(other.life) {
        if (life) life->holders++;
    }
    LifeRef(LifeRef&& other) noexcept : life(other.life) { other.life = nullptr; }
    LifeRef& operator=(LifeRef other) noexcept {
        auto* old = life;
        life = other.life;
        other.life = old;
        return *this;
    }
    ~LifeRef() {
        if (life) life->Release();
    }
    bool Lasts() const { return life && !life->over; }

private:
    Referable::Life* life = nullptr;
};

// Points at its target without owning it. Using it once the target is gone throws: the
// frame loop logs that and play goes on. T may also be an interface of something referable.
template <class T> class Ref {
public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    template <class U>
        requires std::is_convertible_v<U*, T*>
    Ref(U* newTarget) : target(newTarget) {
        if (!newTarget) return;
        if constexpr (std::is_base_of_v<Referable, U>) life = LifeRef(newTarget);
        else life = LifeRef(dynamic_cast<Referable*>(newTarget));
    }
    template <class U>
        requires std::is_convertible_v<U*, T*>
    Ref(const Ref<U>& other) : target(other.target), life(other.life) {}

    T* Get() const { return life.Lasts() ? target : nullptr; }
    explicit operator bool() const { return life.Lasts(); }
    T* operator->() const {
        if (!life.Lasts()) ThrowAbsent<T>();
        return target;
    }
    T& operator*() const { return *operator->(); }

    friend bool operator==(const Ref& a, const Ref& b) { return a.Get() == b.Get(); }
    friend bool operator==(const Ref& a, const T* b) { return a.Get() == b; }
    friend bool operator==(const Ref& a, std::nullptr_t) { return !a; }

private:
    template <class U> friend class Ref;
    T* target = nullptr;
    LifeRef life;
};
