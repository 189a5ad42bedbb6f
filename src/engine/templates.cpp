/*
 * Reads templates from JSON files and turns references between them into complete object trees.
 * Find loads a file once, lets Expand resolve it and keeps the result; Expand asks Find for each
 * template it meets, so one load can pull in a chain of others. Overlay merges what a reference
 * adds. Problems pass through Complain with the file named in the shared variable reading.
 * Pointers from Find refer to the cache and end with Reload.
 */
#include "engine/templates.h"

#include <map>

#include "engine/assets.h"
#include "engine/json.h"
#include "engine/log.h"

namespace {

namespace fs = std::filesystem;

fs::path root;
std::map<std::string, Json, std::less<>> found;    // null for a broken one
std::map<std::string, bool, std::less<>> existing; // asking the disk takes long
std::string reading;                               // the template's file and ": ", for error messages

// A LocalizedLabel without a Label beside it can only be meant for a label that exists already, so
// the object, or a parent of such an object, counts as a change. With a template of its own it is
// a new object.
bool ChangesWords(const Json& object) {
    if (object.contains("template")) return false;
    if (object.contains("LocalizedLabel") && !object.contains("Label")) return true;
    auto children = object.find("children");
    return children != object.end() && std::any_of(children->begin(), children->end(), ChangesWords);
}

// Who only changes an object says nothing of its place. Where there is none of that name, the name is wrong.
void ExpectPlace(const Json& child, const Json& parent) {
    bool placed = std::ranges::any_of(child.items(), [](auto& entry) {
        auto& key = entry.key();
        return key == "template" || key.ends_with("Transform") || key.find("Layout") != key.npos;
    });
    if (placed && !ChangesWords(child)) return;
    Templates::Complain(reading + "object " + parent.value("name", Json("a scene")).dump() + " has no " +
                        child.value("name", Json()).dump() + " to change; a new one says where it is");
}

// Children are matched by name and keep their place; new or unnamed ones go to the end. Components
// merge one level deep: {"size": 20} over {"size": 54, "text": "a"} gives size 20 and keeps the
// text, but a field that is itself an object is replaced whole.
void Overlay(Json& below, const Json& above) {
    for (auto& [key, value] : above.items()) {
        if (key == "children") {
            auto& children = below["children"];
            for (auto& child : value) {
                auto name = child.value("name", "");
                auto same = std::find_if(children.begin(), children.end(),
                                         [&](auto& each) { return !name.empty() && each.value("name", "") == name; });
                if (same == children.end()) {
                    if (Templates::problems) ExpectPlace(child, below);
                    children.push_back(child);
                } else if (child.contains("remove")) children.erase(same);
                else Overlay(*same, child);
            }
        } else if (value.is_object() && below.contains(key) && below[key].is_object()) {
            for (auto& [field, set] : value.items()) below[key][field] = set;
        } else below[key] = value;
    }
}

} // namespace

std::vector<std::string>* Templates::problems = nullptr;

void Templates::Complain(const std::string& text) {
    if (problems) problems->push_back(text);
    else Log::Error(text);
}

void Templates::SetAssets(fs::path folder) {
    root = folder / "templates";
    Reload();
}

void Templates::Reload() {
    found.clear();
    existing.clear();
}

bool Templates::Exists(std::string_view path) {
    // Misses are remembered as well: a file added later is found only after Reload.
    if (auto known = existing.find(path); known != existing.end()) return known->second;
    bool exists = GameFiles::Exists(root / (std::string(path) + ".json"));
    existing.emplace(path, exists);
    return exists;
}

const Json* Templates::Find(std::string_view path) {
    auto known = found.find(path);
    if (known == found.end()) {
        if (!Exists(path)) return nullptr;
        auto file = root / (std::string(path) + ".json");
        // Still null when reading or expanding throws. That null is cached, so a broken file is
        // complained about once and not read again before Reload.
        Json tree;
        // Expand may come back to Find for another file, so the outer file's name is restored
        // afterwards.
        auto before = std::exchange(reading, file.string() + ": ");
        try {
            auto written = ReadJsonFile(file);
            found[std::string(path)] = nullptr; // one that holds itself finds nothing
            tree = Expand(written);
            // "Ui/Button" is named "Button" until a reference lays its own name over it.
            tree["name"] = std::string(path.substr(path.rfind('/') + 1));
            tree["from"] = std::string(path); // for error messages
        } catch (const std::exception& error) {
            Complain(reading + error.what());
        }
        reading = before;
        known = found.insert_or_assign(std::string(path), std::move(tree)).first;
    }
    return known->second.is_null() ? nullptr : &known->second;
}

Json Templates::Expand(const Json& tree) {
    Json expanded = tree;
    if (auto base = tree.find("template"); base != tree.end()) {
        auto path = base->get<std::string>();
        auto* below = Find(path);
        if (!below) throw std::runtime_error("no template \"" + path + "\"");
        // A copy, because the cached template serves other references too.
        expanded = *below;
        Json above = tree;
        above.erase("template");
        Overlay(expanded, above);
    }
    auto children = expanded.find("children");
    if (children == expanded.end()) return expanded;
    if (!children->is_array()) throw std::runtime_error("\"children\" is no list");
    // Children taken from the template are expanded already and pass unchanged; those laid over it
    // may still hold references.
    for (auto& child : *children) {
        if (!child.contains("template") && !child.contains("children")) continue;
        try {
            child = Expand(child);
        } catch (const std::exception& error) { // the rest can still be used
            auto name = child.value("name", Json()).dump();
            Complain(reading + "object " + name + " in " + tree.value("name", Json("a scene")).dump() + ": " +
                     error.what());
            // Without these keys the child stays as a plain object with its own components.
            child.erase("template");
            child.erase("children");
        }
    }
    return expanded;
}

std::vector<std::string> Templates::All() { return GameFiles::JsonIn(root); }

Json ReadJsonFile(const fs::path& file) { return Json::parse(GameFiles::Read(file), nullptr, true, true); }
