// Component: base of every behaviour that is attached to an Object. Scene files set its reflected fields.
#pragma once

#include "engine/event.h"
#include "engine/reflect.h"
#include "engine/task.h"

class Object;
class Transform;

class Component : public Polymorphic, public Referable {
public:
    REFLECTED(Component)
    Component() = default;
    Component(const Component&) = delete;
    ~Component() override;

    Object& GetObject() const { return *object; }
    Transform& GetTransform() const;
    template <class T> T* Get() const;  // a component beside this one, or none
    template <class T> T& Need() const; // the same, but throws when there is none

    // A switched-off component gets no Update; IsActive also asks for its object.
    void SetEnabled(bool enabled);
    bool IsEnabled() const { return enabled; }
    bool IsActive() const;

    // Runs at once up to its first wait, then a step a frame, and ends with this component.
    TaskHandle StartTask(Task<> task);
    // The same, but it ends as well when the object or the component is switched off.
    TaskHandle StartRoutine(Task<> task);

    // After a field was set from outside: by an animation, a script, a tween.
    virtual void Changed() {}

protected:
    virtual void Awake() {}       // as soon as the tree that it came with is built and bound
    virtual void OnEnable() {}    // after the Awakes of the tree, and each time it is switched on
    virtual void Start() {}       // before its first Update, once it is active
    virtual void FixedUpdate() {} // every Clock::fixedStep of game time
    virtual void Update() {}      // every frame
    virtual void LateUpdate() {}  // every frame, after tweens and animations
    virtual void OnDisable() {}
    virtual void OnDestroy() {}

private:
    friend class Object;
    friend class Frame;
    friend class ObjectReader;

    Object* object = nullptr;
    bool enabled = true;
    bool awake = false;
    bool shown = false; // OnEnable was called last, not OnDisable
    bool started = false;
    bool dying = false;
    std::vector<TaskHandle> tasks, routines;
};
