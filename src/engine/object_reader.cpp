/*
 * Builds a tree of objects from JSON with a stack instead of recursion, so that the work can pause
 * after each object. Adding a child makes a bare object and pushes it; ReadNext pops one, reads
 * its members and components and pushes its children. References are queued meanwhile, as their
 * targets may not be there yet. The order is to add, to call ReadNext until it returns false, and
 * then to Bind. The JSON must outlive all of that, since stack and queue point into it.
 */
#include "engine/object_reader.h"

#include <cxxabi.h>

#include "engine/inspection.h"
#include "engine/json.h"
#include "engine/templates.h"

// What is being read at the moment, for the references in it.
static struct Reading {
    // Set by ReadComponent for BindLater, which is called from deep inside ReadField and gets
    // neither the object nor the names of component and field passed in.
    ObjectReader* reader = nullptr;
    Object* object = nullptr;
    const Json* tree = nullptr;
    const std::string *component = nullptr, *field = nullptr;
} reading;

static auto& MembersOf(const Json& object) { return object.get_ref<const Json::object_t&>(); }

// Runs one step and reports what it throws, so that a bad member costs no more than itself. An
// error can hold several lines, and Located puts the object's path before each of them.
template <class Read> static void Guard(const Object& object, const Json& tree, const Read& read) {
    try {
        read();
    } catch (const std::exception& error) {
        auto source = tree.find("from");
        auto from = source == tree.end() ? "" : " (from " + source->get<std::string>() + ")";
        Templates::Complain(reflection::Located(object.Path() + from + ": ", error.what()));
    }
}

Object& ObjectReader::AddChild(Object& parent, const Json& tree) {
    auto& child = parent.Adopt(std::unique_ptr<Object>(new Object(tree.value("name", ""))));
    child.activeInTree = false;
    child.layer = parent.layer; // unless it names its own
    // The kind of transform is settled here, before any component is read, because ReadComponent
    // fills in the existing one. A child of a rect gets a rect too, unless its data asks for a
    // plain Transform.
    bool hasRect = tree.contains("RectTransform") || tree.contains("Canvas");
    if (hasRect || (parent.rect && !tree.contains("Transform"))) child.Add<RectTransform>();
    else child.Add<Transform>();
    open.push_back({&child, &tree});
    return child;
}

void ObjectReader::AddChildren(Object& parent, const Json& tree) {
    auto children = tree.find("children");
    if (children == tree.end()) return;
    auto first = long(open.size());
    for (auto& child : *children) AddChild(parent, child);
    // Reading takes from the back, so the new part is turned round: children a, b are stacked as
    // b, a. Then a is read first, and its whole subtree before b.
    std::reverse(open.begin() + first, open.end());
}

bool ObjectReader::ReadNext() {
    if (open.empty()) return false;
    // A copy, as the entry is popped next and AddChildren may make the stack grow.
    auto branch = open.back();
    auto& [object, tree] = branch;
    open.pop_back();
    done++;
    for (auto& [key, value] : MembersOf(*tree)) {
        auto read = [&, &object = *object, &key = key, &value = value] {
            // AddChild has used the name already, the children follow after the loop, and "from"
            // serves the messages of Guard. A null counts as a member left out.
            if (key == "name" || key == "children" || key == "from" || value.is_null()) return;
            if (key == "active") object.active = value.get<bool>();
            else if (key == "layer") object.layer = Layers::Find(value.get<std::string>());
            else if (key[0] >= 'A' && key[0] <= 'Z') ReadComponent(branch, key, value);
            else throw std::runtime_error("unknown member \"" + key + "\"");
        };
        Guard(*object, *tree, read);
    }
    // Comes after the members, because a child takes over the layer of its parent, which may just
    // have been read.
    Guard(*object, *tree, [&, &object = *object, &tree = *tree] { AddChildren(object, tree); });
    return true;
}

void ObjectReader::ReadComponent(const Branch& branch, const std::string& key, const Json& value) {
    auto& object = *branch.object;
    // A suffix sets apart several components of one type, since keys should differ:
    // "BoxCollider#2" is looked up as "BoxCollider". Without a '#', find gives npos and the whole
    // key is taken.
    auto* type = TypeInfo::Find(std::string_view(key).substr(0, key.find('#')));
    if (!type || !type->create || !type->Is(Component::Type())) throw std::runtime_error("no component " + key);
    if (!value.is_object()) throw std::runtime_error("expected an object for " + key);
    auto* component = type->Is(Transform::Type())
                          ? object.transform
                          : &object.AddComponent(std::unique_ptr<Component>(static_cast<Component*>(type->create())));
    auto before = std::exchange(reading, {this, &object, branch.tree, &key});
    for (auto& [name, field] : MembersOf(value))
        Guard(object, *branch.tree, [&, &name = name, &field = field] {
            // BindLater needs this while ReadField runs; the exchange above has left it null.
            reading.field = &name;
            if (name == "enabled") component->enabled = field.get<bool>();
            else ReadField(*type, component, name, field, JsonForm::Data);
        });
    if (type->afterRead) type->afterRead(component);
    // The component's own references were queued by the loop above, so Bind sets them before this
    // runs.
    if (reflection::inspect) // when everything stands that it refers to
        unbound.push_back({{branch.object, branch.tree}, "", [=](Object&) { reflection::inspect(*type, component); }});
    reading = before;
}

// Works through the queue in the order of reading. It isn't emptied, so a second call would run
// everything again.
void ObjectReader::Bind() {
    for (auto& [branch, field, bind] : unbound)
        Guard(*branch.object, *branch.tree, [&, &branch = branch, &field = field, &bind = bind] {
            try {
                bind(*branch.object);
            } catch (const std::exception& error) {
                throw std::runtime_error(reflection::Located(field.empty() ? "" : field + ": ", error.what()));
            }
        });
}

void reflection::BindLater(const Json& json, std::function<void(Object&)> bind) {
    if (!json.is_string()) throw std::runtime_error("expected the path of an object");
    if (!reading.reader) throw std::runtime_error("a reference can only be set in a scene file");
    reading.reader->unbound.push_back(
        {{reading.object, reading.tree}, *reading.component + "." + *reading.field, std::move(bind)});
}

void reflection::WriteReference(const Object* target, std::string& out) {
    if (target) WriteText(target->Path(), out);
    else out += "null";
}

void reflection::BindReference(const Json& json, void* reference, bool (*set)(void*, Object*), const char* type) {
    set(reference, nullptr);
    if (json.is_null()) return;
    // The path is cut out before BindLater can check the type, so what is no string gives an empty
    // path here and is then refused there. The reference must stay at its address until Bind.
    BindLater(json, [=, path = json.is_string() ? json.get<std::string>() : ""](Object& holder) {
        // A failed set ends in the error below, which Bind puts the component and field in front
        // of.
        if (set(reference, path == "." ? &holder : holder.Find(path))) return;
        int status = 0;
        // The demangled name is allocated with malloc, hence std::free. It is null on failure, and
        // then the raw name is shown.
        std::unique_ptr<char, void (*)(void*)> name(abi::__cxa_demangle(type, nullptr, nullptr, &status), std::free);
        throw std::runtime_error("no " + std::string(name ? name.get() : type) + " at \"" + path + "\"");
    });
}

template const ValueType typeOfValue<Ref<Object>>;
