#include "engine/object_reader.h"

#include <nlohmann/json.hpp>

#include "engine/templates.h"

namespace {

struct Reading {
    Object* holder = nullptr;
    std::vector<std::function<void()>>* unbound = nullptr;
};
Reading reading;

void Guard(const Object& object, const std::function<void()>& read) {
    try {
        read();
    } catch (const std::exception& error) {
        Templates::Complain(object.Path() + ": " + error.what());
    }
}

} // namespace

Object& ObjectReader::AddChild(Object& parent, const Json& tree) {
    auto& child = parent.Adopt(std::unique_ptr<Object>(new Object(tree.value("name", ""))));
    child.activeInTree = false;
    child.layer = parent.layer; // unless it names its own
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
    std::reverse(open.begin() + first, open.end());
}

bool ObjectReader::ReadNext() {
    if (open.empty()) return false;
    auto [object, tree] = open.back();
    open.pop_back();
    done++;
    for (auto& [key, value] : tree->items())
        Guard(*object, [&, object = object, &key = key, &value = value] {
            if (key == "name" || key == "children" || value.is_null()) return;
            if (key == "active") object->active = value.get<bool>();
            else if (key == "layer") object->layer = Layers::Find(value.get<std::string>());
            else if (key == "tags") object->tags = value.get<std::vector<std::string>>();
            else if (key[0] >= 'A' && key[0] <= 'Z') ReadComponent(*object, key, value);
            else throw std::runtime_error("unknown member \"" + key + "\"");
        });
    Guard(*object, [&, object = object, tree = tree] { AddChildren(*object, *tree); });
    return true;
}

void ObjectReader::ReadComponent(Object& object, const std::string& key, const Json& value) {
    auto* type = TypeInfo::Find(std::string_view(key).substr(0, key.find('#')));
    if (!type || !type->create || !type->Is(Component::Type())) throw std::runtime_error("no component " + key);
    if (!value.is_object()) throw std::runtime_error("expected an object for " + key);
    auto* component = type->Is(Transform::Type()) ? object.transform : object.Add(type->name);
    auto before = std::exchange(reading, Reading{&object, &unbound});
    for (auto& [name, field] : value.items())
        Guard(object, [&, &name = name, &field = field] {
            if (name == "enabled") component->enabled = field.get<bool>();
            else ReadField(*type, component, name, field, JsonForm::Data);
        });
    if (type->afterRead) type->afterRead(component);
    reading = before;
}

void ObjectReader::Bind() {
    for (auto& bind : unbound) bind();
}

void reflection::BindLater(const Json& json, std::function<void(Object&)> bind) {
    if (!json.is_string()) throw std::runtime_error("expected the path of an object");
    if (!reading.unbound) throw std::runtime_error("a reference can only be set in a scene file");
    reading.unbound->push_back(
        [holder = reading.holder, bind = std::move(bind)] { Guard(*holder, [&] { bind(*holder); }); });
}

void reflection::NothingFitting(const Object& holder, std::string_view path, std::string_view type) {
    throw std::runtime_error(holder.Path() + ": nothing fitting at \"" + std::string(path) + "\" (" +
                             std::string(type) + ")");
}
