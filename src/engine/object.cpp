/*
 * Keeps the tree of objects and runs the hooks of their components. Objects come in through Adopt
 * and components through AddComponent; ActivityChanged spreads the active flags downwards, then
 * wakes and shows, or hides, what they touch. Destroy and Remove only mark what is dying and raise
 * the removals flag up the tree, so that RemoveDying later finds the way down, runs the last hooks
 * and frees it. A component's awake and shown flags change before the hook runs, so Awake comes
 * once and OnEnable and OnDisable take turns, even when a hook reenters the tree.
 */
#include "engine/object.h"

#include "engine/json.h"
#include "engine/log.h"
#include "engine/object_reader.h"
#include "engine/scenes.h"
#include "engine/templates.h"

Component::~Component() {
    for (auto& task : tasks) StopTask(task);
    for (auto& task : routines) StopTask(task);
}

bool Component::IsActive() const { return enabled && !dying && object->IsActiveInTree(); }

void Component::SetEnabled(bool on) {
    if (enabled == on) return;
    enabled = on;
    Object::treeVersion++;
    if (on) object->WakeAndShow();
    else object->Hide(*this);
}

// Hide leaves these tasks alone and End stops them; what StartRoutine starts is stopped by Hide
// too, and refused while the component is inactive.
TaskHandle Component::StartTask(Task<> task) {
    std::erase_if(tasks, [](auto& handle) { return handle.expired(); });
    auto handle = Tasks::Start(this, std::move(task));
    if (IsRunning(handle)) tasks.push_back(handle);
    return handle;
}

TaskHandle Component::StartRoutine(Task<> task) {
    if (!IsActive()) return {};
    std::erase_if(routines, [](auto& handle) { return handle.expired(); });
    auto handle = Tasks::Start(this, std::move(task));
    if (IsRunning(handle)) routines.push_back(handle);
    return handle;
}

// What every component's hook goes through: an error in one is logged, the others go on.
static void Call(Component& component, const auto& hook) {
    try {
        hook();
    } catch (...) {
        Log::ReportException(component.GetObject().Path() + " " + std::string(component.GetType().name));
    }
}

Object::~Object() { treeVersion++; }

Object* Object::Create(std::string_view name, Object* parent) {
    auto& home = parent ? *parent : Scenes::Home();
    auto& object = home.Adopt(std::unique_ptr<Object>(new Object(name)));
    object.Add<Transform>();
    return &object;
}

Object* Object::CreateRect(std::string_view name, Object* parent) {
    auto& home = parent ? *parent : Scenes::Home();
    auto& object = home.Adopt(std::unique_ptr<Object>(new Object(name)));
    object.Add<RectTransform>();
    return &object;
}

Object* Object::Instantiate(std::string_view path, Object* parent) {
    if (auto* made = TryInstantiate(path, parent)) return made;
    throw std::runtime_error("there is no template \"" + std::string(path) + "\"");
}
Object* Object::TryInstantiate(std::string_view path, Object* parent) {
    auto* tree = Templates::Find(path);
    return tree ? BuildExpanded(*tree, parent) : nullptr;
}

void Object::ThrowLacking() const { throw std::runtime_error(Path() + " lacks a component that it needs"); }

bool Object::HasTemplate(std::string_view path) { return Templates::Find(path) != nullptr; }

Component* Object::Add(std::string_view typeName) {
    auto* type = TypeInfo::Find(typeName);
    if (!type || !type->create || !type->Is(Component::Type())) return nullptr;
    return &AddComponent(std::unique_ptr<Component>(static_cast<Component*>(type->create())));
}

Component& Object::AddComponent(std::unique_ptr<Component> added) {
    auto& component = *components.emplace_back(std::move(added));
    component.object = this;
    treeVersion++;
    if (auto* place = transform ? nullptr : dynamic_cast<Transform*>(&component)) { // it comes first
        transform = place;
        rect = dynamic_cast<RectTransform*>(place);
    }
    if (activeInTree) WakeAndShow();
    return component;
}

void Object::Remove(Component& component) {
    component.dying = true;
    treeVersion++;
    // The walk ends at a flag already up, as the way above it has been marked before.
    for (auto* above = this; above && !above->removals; above = above->parent) above->removals = true;
}

Object& Object::Adopt(std::unique_ptr<Object> child) {
    child->parent = this;
    child->arrival = ++treeVersion;
    // Sets the child's own flag and runs no hooks; SetParent follows up with ActivityChanged for
    // those and for the objects below.
    child->activeInTree = child->active && activeInTree;
    // A moved tree may hold dying parts; without the flag on its new parents RemoveDying would not
    // reach them.
    if (child->dying || child->removals)
        for (auto* above = this; above && !above->removals; above = above->parent) above->removals = true;
    return *children.emplace_back(std::move(child));
}

std::unique_ptr<Object> Object::Release(Object& child) {
    // The child must be in the list, as the result is used unchecked. Its parent pointer stays
    // until Adopt sets another.
    auto found = std::find_if(children.begin(), children.end(), [&](auto& each) { return each.get() == &child; });
    auto released = std::move(*found);
    treeVersion++;
    children.erase(found);
    return released;
}

void Object::SetParent(Object* newParent, bool keepWorldPlace) {
    auto& home = newParent ? *newParent : Scenes::Home();
    if (&home == parent) return;
    if (home.IsBelow(*this)) throw std::logic_error(Path() + ": put below itself");
    vec3 position = transform->Position();
    quat rotation = transform->Rotation();
    auto length = [](const mat4& matrix) {
        return vec3(glm::length(vec3(matrix[0])), glm::length(vec3(matrix[1])), glm::length(vec3(matrix[2])));
    };
    // Axis lengths lose the sign, so that comes from the local scale. A world size of 6 under a
    // parent of size 2 gives a local 3, or -3 when mirrored.
    vec3 size = length(transform->Matrix()), sign = glm::sign(transform->LocalScale());

    bool wasActive = activeInTree;
    home.Adopt(parent->Release(*this));
    transform->Invalidate();
    if (keepWorldPlace) {
        vec3 above = length(home.GetTransform().Matrix());
        transform->SetLocalScale(sign * size / glm::max(above, vec3(1e-6f)));
        transform->SetRotation(rotation);
        transform->SetPosition(position);
    }
    // Adopt has already set the new state. The old one is put back, or ActivityChanged would see
    // no difference and return: an active object moved below an inactive one would get no
    // OnDisable.
    activeInTree = wasActive;
    ActivityChanged(home.activeInTree);
}

std::vector<Object*> Object::Children() const {
    std::vector<Object*> living;
    for (auto& child : children)
        if (!child->dying) living.push_back(child.get());
    return living;
}

int Object::ChildCount() const {
    return int(std::count_if(children.begin(), children.end(), [](auto& child) { return !child->dying; }));
}

Object* Object::Child(int index) const {
    for (auto& child : children)
        if (!child->dying && index-- == 0) return child.get();
    return nullptr;
}

int Object::SiblingIndex() const {
    int index = 0;
    for (auto& sibling : parent->children) {
        if (sibling.get() == this) break;
        if (!sibling->dying) index++;
    }
    return index;
}

void Object::SetSiblingIndex(int index) {
    auto self = parent->Release(*this);
    // The index counts living siblings without this one. Among A, x (dying), B, C, moving C to 1
    // passes A and x and inserts before B. With too large an index it ends up last.
    auto place = parent->children.begin();
    while (place != parent->children.end() && ((*place)->dying || index-- > 0)) ++place;
    parent->children.insert(place, std::move(self));
}

bool Object::IsBelow(const Object& other) const {
    for (auto* from = this; from; from = from->parent)
        if (from == &other) return true;
    return false;
}

// Goes on only below the first living child of that name, without trying a namesake when the rest
// of the path fails there.
Object* Object::Find(std::string_view path) const {
    auto slash = path.find('/');
    auto first = path.substr(0, slash);
    Object* next = first == ".." ? parent : nullptr;
    for (auto& child : children)
        if (!next && child->name == first && !child->dying) next = child.get();
    return next && slash != path.npos ? next->Find(path.substr(slash + 1)) : next;
}

Object* Object::FindBelow(std::string_view wanted) const {
    for (auto& child : children)
        if (child->name == wanted && !child->dying) return child.get();
    for (auto& child : children)
        if (auto* found = child->dying ? nullptr : child->FindBelow(wanted)) return found;
    return nullptr;
}

std::string Object::Path() const { return parent ? parent->Path() + "/" + name : name; }

Object& Object::Root() { return parent ? parent->Root() : *this; }

void Object::SetLayerOfTree(int newLayer) {
    layer = newLayer;
    for (auto& child : children) child->SetLayerOfTree(newLayer);
}

void Object::SurviveSceneChanges() { SetParent(&Scenes::Survivors(), true); }

void Object::Destroy() {
    dying = true;
    treeVersion++;
    for (auto* above = parent; above && !above->removals; above = above->parent) above->removals = true;
}

void Object::DestroyChildren() {
    for (auto& child : children) child->Destroy();
}

// ---- life cycle. Index walks: a component may add objects while it wakes.

void Object::SetActive(bool on) {
    if (active == on) return;
    active = on;
    ActivityChanged(!parent || parent->activeInTree);
}

void Object::ActivityChanged(bool parentActive) {
    bool now = active && parentActive;
    if (now == activeInTree) return;
    treeVersion++;
    auto spread = [](auto& self, Object& object, bool above) -> void {
        object.activeInTree = object.active && above;
        for (auto& child : object.children) self(self, *child, object.activeInTree);
    };
    // The flags of the whole tree are set before the first hook runs, so that it already sees the
    // new state everywhere.
    spread(spread, *this, parentActive);
    if (now) return WakeAndShow();
    auto hide = [](auto& self, Object& object) -> void {
        // An OnDisable may have switched this part on again; then it stays shown.
        if (object.activeInTree) return;
        for (size_t i = 0; i < object.components.size(); i++) object.Hide(*object.components[i]);
        for (size_t i = 0; i < object.children.size(); i++) self(self, *object.children[i]);
    };
    hide(hide, *this);
}

void Object::WakeAndShow() {
    if (!activeInTree || ended) return; // nobody would hide it any more
    // Two passes, so that the Awakes due in the tree come before the first OnEnable, which can
    // then count on its neighbours being awake.
    Wake();
    Show();
}

void Object::Wake() {
    // The conditions are asked again each time, because an Awake may deactivate or destroy the
    // object. Disabled components wake too; they only miss OnEnable.
    for (size_t i = 0; i < components.size() && activeInTree && !dying; i++) {
        auto& component = *components[i];
        if (!std::exchange(component.awake, true)) Call(component, [&] { component.Awake(); });
    }
    for (size_t i = 0; i < children.size() && activeInTree && !dying; i++) children[i]->Wake();
}

void Object::Show() {
    for (size_t i = 0; i < components.size() && activeInTree && !dying; i++) {
        auto& component = *components[i];
        // The exchange stands last, so that shown is set only for those that get OnEnable, and
        // Hide calls OnDisable for just these.
        if (!component.awake || !component.enabled || std::exchange(component.shown, true)) continue;
        Call(component, [&] { component.OnEnable(); });
    }
    for (size_t i = 0; i < children.size() && activeInTree && !dying; i++) children[i]->Show();
}

void Object::Hide(Component& component) {
    // The list is emptied first, since stopping a routine may run code that comes back here. The
    // lock keeps the task alive while it stops.
    for (auto& task : std::exchange(component.routines, {})) {
        auto running = task.lock();
        if (running) running->Stop();
    }
    if (std::exchange(component.shown, false)) Call(component, [&] { component.OnDisable(); });
}

// Its tasks end while it still is all there: what they hold may call it.
void Object::End(Component& component) {
    Hide(component);
    if (component.awake) Call(component, [&] { component.OnDestroy(); });
    for (auto& task : std::exchange(component.tasks, {})) StopTask(task);
}

void Object::EndOfLife() {
    if (std::exchange(ended, true)) return;
    for (size_t i = 0; i < components.size(); i++) End(*components[i]);
    for (size_t i = 0; i < children.size(); i++) children[i]->EndOfLife();
}

void Object::RemoveDying() {
    // Lowered before the work: a hook that destroys more raises it again, and the loop takes
    // another round.
    while (std::exchange(removals, false)) {
        for (size_t i = 0; i < components.size(); i++) {
            if (!components[i]->dying) continue;
            // Out of the list before its hooks run, as they may add components and shift it. i
            // steps back to stay at this place; from 0 it wraps around, and the loop's ++ brings
            // it to 0 again.
            auto component = std::move(components[i]);
            components.erase(components.begin() + long(i--));
            treeVersion++;
            End(*component);
        }
        std::vector<std::unique_ptr<Object>> gone;
        for (size_t i = 0; i < children.size(); i++) {
            if (!children[i]->dying) {
                children[i]->RemoveDying();
                continue;
            }
            children[i]->EndOfLife();
        }
        // Asks for ended, not dying: if B's OnDestroy destroys its earlier sibling A, A has not
        // been ended yet and waits for the next round. The objects are freed when gone goes out of
        // scope, after the list is whole again.
        for (auto& child : children)
            if (child->ended) gone.push_back(std::move(child));
        std::erase(children, nullptr);
    }
}

// ---- building from data

Object* Object::Build(const Json& tree, Object* parent) { return BuildExpanded(Templates::Expand(tree), parent); }

Object* Object::BuildExpanded(const Json& tree, Object* parent) {
    auto& home = parent ? *parent : Scenes::Home();
    ObjectReader reader;
    auto& object = reader.AddChild(home, tree);
    while (reader.ReadNext()) {}
    // Binding waits for the whole tree, since a reference may point to an object read later;
    // waking waits for the binding, as an Awake may use the reference.
    reader.Bind();
    object.ActivityChanged(home.activeInTree);
    return &object;
}

std::unique_ptr<Object> Object::MakeRoot(std::string_view name) {
    std::unique_ptr<Object> root(new Object(name));
    root->Add<Transform>();
    return root;
}

// ---- layers and references to templates

static std::vector<std::string>& LayerNames() {
    // The order must match the constants Layers::Default and Layers::UI, 0 and 1.
    static std::vector<std::string> names{"Default", "UI"};
    return names;
}

int Layers::Find(std::string_view name) {
    auto& names = LayerNames();
    auto found = std::find(names.begin(), names.end(), name);
    if (found != names.end()) return int(found - names.begin());
    // Mask gives each layer one bit of 32, so 0 to 31 fit.
    if (names.size() == 32) throw std::runtime_error("too many layers");
    names.emplace_back(name);
    return int(names.size()) - 1;
}

// Throws std::out_of_range for a number without a name; a negative one becomes huge as size_t and
// throws as well.
std::string_view Layers::Name(int layer) { return LayerNames().at(size_t(layer)); }

void ReadCustom(const Json& json, TemplateRef& value, JsonForm form) {
    // Null and an empty path mean no template and pass; existence is checked only for
    // JsonForm::Data.
    value.path = json.is_null() ? "" : json.get<std::string>();
    if (form == JsonForm::Data && value && !Templates::Exists(value.path))
        throw std::runtime_error("no template \"" + value.path + "\"");
}
void WriteCustom(const TemplateRef& value, std::string& out, JsonForm) { WriteText(value.path, out); }
