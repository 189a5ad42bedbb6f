/*
 * Finds objects by the names that scripts use, and names objects in the same way for messages. A
 * name is either a text in quotes, compared with what a label shows, or the end of a path,
 * compared from its last part upwards. The search covers all scenes and the survivors.
 */
#include "engine/script/names.h"

#include <regex>

#include "engine/scenes.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/label.h"

// Only marks of b, color and sprite are taken out; the word boundary keeps others that merely
// begin with b.
std::string ShownText(const Object& object) {
    auto* label = object.Get<Label>();
    if (!label) return "";
    if (!label->richText || label->text.find('<') == std::string::npos) return label->text;
    static const std::regex marks("</?(b|color|sprite)\\b[^>]*>");
    return std::regex_replace(label->text, marks, "");
}

// Counts the namesakes up to and including the object: of Card, Deck, Card the last is number 2 of
// 2 and becomes Card#2, while Deck stays plain.
std::string NumberedName(const Object& object) {
    if (!object.Parent()) return object.name;
    int number = 0, count = 0;
    for (auto* sibling : object.Parent()->Children()) {
        if (sibling->name == object.name) count++;
        if (sibling == &object) number = count;
    }
    return count > 1 ? object.name + "#" + std::to_string(number) : object.name;
}

std::string NumberedPath(const Object& object) {
    auto name = NumberedName(object);
    return object.Parent() ? NumberedPath(*object.Parent()) + "/" + name : name;
}

// Hud/Card#2 is split at its last slash: Card#2 must fit the object, and Hud its parent.
static bool EndsPathOf(const Object& object, std::string_view path) {
    if (path == object.name || path == NumberedName(object)) return true;
    auto slash = path.rfind('/');
    if (slash == path.npos || !object.Parent()) return false;
    auto last = path.substr(slash + 1);
    return (last == object.name || last == NumberedName(object)) && EndsPathOf(*object.Parent(), path.substr(0, slash));
}

// A dying object is left out together with all that is below it.
std::vector<Object*> ObjectsCalled(std::string_view name) {
    bool isText = name.size() > 1 && name.front() == '"' && name.back() == '"';
    auto text = isText ? name.substr(1, name.size() - 2) : "";
    std::vector<Object*> active, others;
    auto search = [&](auto& self, Object& object) -> void {
        if (object.IsDying()) return;
        if (isText ? ShownText(object) == text : EndsPathOf(object, name))
            (object.IsActiveInTree() ? active : others).push_back(&object);
        for (auto& child : object.ChildList()) self(self, *child);
    };
    for (auto* root : Scenes::Roots()) search(search, *root);
    return active.empty() ? others : active;
}

Object& OnlyObjectCalled(std::string_view name) {
    auto found = ObjectsCalled(name);
    // A bubble over a card says the card's name as well: who can be touched is meant.
    if (found.size() > 1) std::erase_if(found, [](auto* each) { return !CanvasGroup::BlocksRaycasts(*each); });
    if (found.size() == 1) return *found[0];
    if (found.empty()) throw std::runtime_error("there is no " + std::string(name));
    std::string all;
    for (size_t i = 0; i < found.size() && i < 10; i++) all += "\n    " + NumberedPath(*found[i]);
    throw std::runtime_error(std::to_string(found.size()) + " objects fit " + std::string(name) + ":" + all);
}
