// The scene tree: objects that carry components, and the life cycle of both.
//
// In a scene file an object is {"name": "Title", "Label": {"text": "Hello"}, "children": [...]}:
// what starts with a capital letter is a component. See docs/scenes.md for the rest.
#pragma once

#include "engine/transform.h"

class Object : public Referable {
public:
    // Builds the tree, binds the references in it, then wakes its components, parents first.
    static Object* Build(const Json& tree, Object* parent);
    // A copy of a template, "Popups/RewardPopup" for assets/templates/Popups/RewardPopup.json,
    // named after it. Without a parent it lies in the scene. Throws when there is no such template.
    static Object* Instantiate(std::string_view templatePath, Object* parent = nullptr);
    static Object* TryInstantiate(std::string_view templatePath, Object* parent = nullptr); // or none: mere decoration
    // Its component. Throws when it has none of that kind.
    template <class T> static T* Instantiate(std::string_view templatePath, Object* parent = nullptr);
    static bool HasTemplate(std::string_view templatePath);
    static Object* Create(std::string_view name, Object* parent = nullptr);     // with a Transform
    static Object* CreateRect(std::string_view name, Object* parent = nullptr); // with a RectTransform
    ~Object();

    std::string name;
    int layer = 0; // index into Layers

    // Active as seen alone, and with all parents.
    bool IsActive() const { return active; }
    bool IsActiveInTree() const { return activeInTree; }
    void SetActive(bool active);

    void SetLayerOfTree(int layer);

    Transform& GetTransform() const { return *transform; }
    RectTransform* GetRect() const { return rect; } // none for an object without a rectangle

    template <class T> T* Get() const {
        for (auto& component : components)
            if (auto* found = dynamic_cast<T*>(component.get())) return found;
        return nullptr;
    }
    template <class T> T& Need() const { // throws when it has none
        if (auto* found = Get<T>()) return *found;
        ThrowLacking();
    }
    template <class T> T& Add() { return static_cast<T&>(AddComponent(std::make_unique<T>())); }
    Component* Add(std::string_view type);
    void Remove(Component& component); // at the end of the frame
    const std::vector<std::unique_ptr<Component>>& Components() const { return components; }

    // In this object and the ones below it, parents first, children in their order.
    template <class T> T* GetInChildren(bool alsoInactive = false) const;
    template <class T> std::vector<T*> GetAllInChildren(bool alsoInactive = false) const;
    // In this object and the ones above it, the nearest first.
    template <class T> T* GetInParents() const;

    Object* Parent() const { return parent; }
    void SetParent(Object* parent, bool keepWorldPlace = true);
    // Without those that are being destroyed.
    std::vector<Object*> Children() const;
    const std::vector<std::unique_ptr<Object>>& ChildList() const { return children; } // with those
    int ChildCount() const;
    Object* Child(int index) const; // none when there are fewer
    int SiblingIndex() const;
    void SetSiblingIndex(int index);
    void SetAsFirst() { SetSiblingIndex(0); }
    void SetAsLast() { SetSiblingIndex(INT32_MAX); }
    bool IsBelow(const Object& other) const; // or that one itself

    // Grows whenever anything anywhere is added, moved within the tree, shown, hidden or destroyed:
    // a list of objects made from the tree holds as long as this stays the same.
    static uint32_t TreeVersion() { return treeVersion; }
    uint32_t Arrival() const { return arrival; } // that version when it came to its parent

    Object* Find(std::string_view path) const;      // "Panel/Title", "../Hud"; inactive ones too
    Object* FindBelow(std::string_view name) const; // at any depth
    std::string Path() const;

    // Takes effect at the end of the frame: until then calls to the object are harmless.
    void Destroy();
    bool IsDying() const { return dying; }
    void DestroyChildren();

    // In no scene: lives until it is destroyed itself.
    void SurviveSceneChanges();
    Object& Root();

private:
    friend class Component;
    friend class Scenes;
    friend class Frame;
    friend class ObjectReader;
    explicit Object(std::string_view name) : name(name) {}
    static inline uint32_t treeVersion = 0;

    static Object* BuildExpanded(const Json& tree, Object* parent);
    static std::unique_ptr<Object> MakeRoot(std::string_view name); // of a scene, asleep
    [[noreturn]] void ThrowLacking() const;
    Component& AddComponent(std::unique_ptr<Component> component);
    Object& Adopt(std::unique_ptr<Object> child);
    std::unique_ptr<Object> Release(Object& child);
    void Wake();
    void Show();
    void WakeAndShow();
    void ActivityChanged(bool parentActive);
    void Hide(Component& component);
    void End(Component& component);
    void RemoveDying();
    void EndOfLife(); // OnDisable and OnDestroy throughout the tree, while all of it still stands

    Object* parent = nullptr;
    uint32_t arrival = 0;
    Transform* transform = nullptr;
    RectTransform* rect = nullptr;
    bool active = true, activeInTree = false;
    bool dying = false, ended = false;
    bool removals = false; // somewhere in this tree something is dying
    std::vector<std::unique_ptr<Component>> components;
    std::vector<std::unique_ptr<Object>> children;
};

template <class T> T* Object::Instantiate(std::string_view templatePath, Object* parent) {
    auto* made = Instantiate(templatePath, parent);
    if (auto* component = made->Get<T>()) return component;
    made->Destroy();
    made->ThrowLacking();
}

template <class T> T* Component::Get() const { return object->Get<T>(); }
template <class T> T& Component::Need() const { return object->Need<T>(); }
inline Transform& Component::GetTransform() const { return object->GetTransform(); }

template <class T> T* Object::GetInChildren(bool alsoInactive) const {
    if (dying || (!alsoInactive && !activeInTree)) return nullptr;
    if (auto* found = Get<T>()) return found;
    for (auto& child : children)
        if (auto* found = child->GetInChildren<T>(alsoInactive)) return found;
    return nullptr;
}
template <class T> std::vector<T*> Object::GetAllInChildren(bool alsoInactive) const {
    std::vector<T*> all;
    auto collect = [&](auto& self, const Object& from) {
        if (from.dying || (!alsoInactive && !from.activeInTree)) return;
        for (auto& component : from.components)
            if (auto* found = dynamic_cast<T*>(component.get())) all.push_back(found);
        for (auto& child : from.children) self(self, *child);
    };
    collect(collect, *this);
    return all;
}
template <class T> T* Object::GetInParents() const {
    for (auto* from = this; from; from = from->parent)
        if (auto* found = from->Get<T>()) return found;
    return nullptr;
}

// What a layer is for: which cameras draw it, which rays hit it.
namespace Layers {
constexpr int Default = 0, UI = 1;
int Find(std::string_view name); // made when it is new; at most 32
std::string_view Name(int layer);
constexpr uint32_t Mask(int layer) { return 1u << layer; }
constexpr uint32_t All = ~0u;
} // namespace Layers

// A field that names a template.
struct TemplateRef {
    std::string path;
    explicit operator bool() const { return !path.empty(); }
    Object* Instantiate(Object* parent = nullptr) const { return Object::Instantiate(path, parent); }
    template <class T> T* Instantiate(Object* parent = nullptr) const { return Object::Instantiate<T>(path, parent); }
    Object* TryInstantiate(Object* parent = nullptr) const { return Object::TryInstantiate(path, parent); }
};
void ReadCustom(const Json& json, TemplateRef& value, JsonForm form); // checks that it exists
void WriteCustom(const TemplateRef& value, std::string& out, JsonForm form);

namespace reflection {
// What hangs on other objects is bound when the whole tree stands; holder is the one that has the field.
void BindLater(const Json& json, std::function<void(Object& holder)> bind);
void BindReference(const Json& json, void* reference, bool (*set)(void* reference, Object* target), const char* type);
void WriteReference(const Object* target, std::string& out);
} // namespace reflection

// In a scene file a reference is the path of an object, seen from the one that holds it.
template <class T> void ReadCustom(const Json& json, Ref<T>& reference, JsonForm) {
    auto set = [](void* place, Object* target) {
        auto& bound = *static_cast<Ref<T>*>(place);
        if constexpr (std::is_same_v<T, Object>) bound = target;
        else bound = target ? target->template Get<T>() : nullptr;
        return bool(bound);
    };
    reflection::BindReference(json, &reference, set, typeid(T).name());
}
template <class T> void WriteCustom(const Ref<T>& reference, std::string& out, JsonForm) {
    auto* target = reference.Get();
    if constexpr (std::is_same_v<T, Object>) reflection::WriteReference(target, out);
    else if constexpr (std::is_base_of_v<Component, T>)
        reflection::WriteReference(target ? &target->GetObject() : nullptr, out);
    else WriteText("?", out);
}
extern template const ValueType typeOfValue<Ref<Object>>;
