// References that read as none once their target is gone.
#pragma once

#include <memory>
#include <stdexcept>
#include <type_traits>

// Something that outlives no promise: others point at it with Ref.
class Referable {
public:
    Referable() = default;
    Referable(const Referable&) {}
    Referable& operator=(const Referable&) { return *this; }

protected:
    ~Referable() {
        if (link) *link = nullptr;
    }

private:
    template <class T> friend class Ref;
    std::shared_ptr<Referable*> link; // made at the first reference, cleared at the end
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
        Referable* referable;
        if constexpr (std::is_base_of_v<Referable, U>) referable = newTarget;
        else referable = dynamic_cast<Referable*>(newTarget);
        if (!referable) throw std::logic_error("a reference to something that nothing can refer to");
        if (!referable->link) referable->link = std::make_shared<Referable*>(referable);
        link = referable->link;
    }
    template <class U>
        requires std::is_convertible_v<U*, T*>
    Ref(const Ref<U>& other) : target(other.target), link(other.link) {}

    T* Get() const { return link && *link ? target : nullptr; }
    explicit operator bool() const { return Get() != nullptr; }
    T* operator->() const {
        if (auto* living = Get()) return living;
        throw std::logic_error("used a reference to nothing");
    }
    T& operator*() const { return *operator->(); }

    friend bool operator==(const Ref& a, const Ref& b) { return a.Get() == b.Get(); }
    friend bool operator==(const Ref& a, const T* b) { return a.Get() == b; }
    friend bool operator==(const Ref& a, std::nullptr_t) { return !a; }

private:
    template <class U> friend class Ref;
    T* target = nullptr;
    std::shared_ptr<Referable*> link;
};
