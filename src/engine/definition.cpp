#include "engine/definition.h"

#include <set>

#include "engine/assets.h"
#include "engine/json.h"
#include "engine/log.h"
#include "engine/templates.h"

REFLECTION(Definition, void)

namespace {

namespace fs = std::filesystem;

struct Entry {
    std::shared_ptr<Definition> definition; // made, but not read yet, while others refer to it
    Json json;
    std::string file;
};

struct Store {
    fs::path root;
    std::map<std::string, Entry, std::less<>> entries; // by path
    std::set<std::string, std::less<>> readFiles;
    std::vector<std::string>* problems = nullptr; // collects them during a check
};

// Never destroyed: definitions refer to each other in circles.
Store& All() {
    static auto& store = *new Store;
    return store;
}

std::string NameOfPath(const std::string& path) { return path.substr(path.rfind('/') + 1); }

void Complain(const std::string& text) {
    if (All().problems) All().problems->push_back(text);
    else Log::Error(text);
}

void AddEntry(const std::string& path, const Json& json, const std::string& file) {
    auto [entry, added] = All().entries.try_emplace(path);
    if (!added) return Complain(file + ": " + path + " is defined a second time");
    entry->second.json = json;
    entry->second.file = file;
}

void ReadFile(const std::string& path) {
    auto& store = All();
    if (!store.readFiles.insert(path).second) return;
    auto file = store.root / (path + ".json");
    if (!GameFiles::Exists(file)) return;
    try {
        auto json = ReadJsonFile(file);
        if (json.contains("type") || json.contains("like")) return AddEntry(path, json, file.string());
        for (auto& [name, definition] : json.items()) AddEntry(path + "/" + name, definition, file.string());
    } catch (const std::exception& error) {
        Complain(file.string() + ": " + error.what());
    }
}

void ReadFolder(std::string_view folder) {
    ReadFile(std::string(folder));
    for (auto& name : GameFiles::JsonIn(All().root / folder))
        ReadFile(folder.empty() ? name : std::string(folder) + "/" + name);
}

Entry* FindEntry(std::string_view path) {
    auto& entries = All().entries;
    auto found = entries.find(path);
    // The file of its own, or the one of its family, or of a family of families.
    for (auto prefix = std::string(path); found == entries.end() && !prefix.empty();) {
        ReadFile(prefix);
        found = entries.find(path);
        auto slash = prefix.rfind('/');
        prefix.resize(slash == prefix.npos ? 0 : slash);
    }
    return found == entries.end() ? nullptr : &found->second;
}

// "like" names another definition, of which this one only says what differs.
Json WithModel(const Json& json, int depth = 0) {
    auto like = json.find("like");
    if (like == json.end()) return json;
    auto* model = FindEntry(like->get<std::string>());
    if (!model || depth > 9) throw std::runtime_error("it cannot be like " + like->dump());
    auto whole = WithModel(model->json, depth + 1);
    whole.update(json);
    whole.erase("like");
    return whole;
}

std::shared_ptr<const Definition> Make(const std::string& path, Entry& entry) {
    if (entry.definition) return entry.definition;
    try {
        auto json = WithModel(entry.json);
        auto name = json.at("type").get<std::string>();
        auto* type = TypeInfo::Find(name);
        if (!type || !type->create || !type->Is(Definition::Type()))
            throw std::runtime_error("\"" + name + "\" is no kind of definition");
        entry.definition.reset(static_cast<Definition*>(type->create()));
        entry.definition->name = NameOfPath(path);
        entry.definition->path = path;
        ReadFields(*type, entry.definition.get(), json, JsonForm::Data);
    } catch (const std::exception& error) {
        Complain(reflection::Located(entry.file + ", " + path + ": ", error.what()));
    }
    return entry.definition;
}

std::string_view WithoutSlash(std::string_view path) {
    while (path.ends_with('/')) path.remove_suffix(1);
    return path;
}

} // namespace

void Definitions::SetRoot(fs::path folder) {
    // What refers to each other in circles can't be freed: whoever looks for leaks shall find it here.
    static auto& former = *new std::vector<std::shared_ptr<Definition>>;
    for (auto& [path, entry] : All().entries)
        if (entry.definition) former.push_back(std::move(entry.definition));
    All() = {};
    All().root = std::move(folder);
}

std::shared_ptr<const Definition> Definitions::FindAny(std::string_view path) {
    auto* entry = FindEntry(path);
    return entry ? Make(std::string(path), *entry) : nullptr;
}

std::vector<std::shared_ptr<const Definition>> Definitions::AllIn(std::string_view folder) {
    folder = WithoutSlash(folder);
    ReadFolder(folder);
    std::vector<std::shared_ptr<const Definition>> found;
    for (auto& [path, entry] : All().entries)
        if (folder.empty() || (path.starts_with(folder) && path[folder.size()] == '/'))
            if (auto definition = Make(path, entry)) found.push_back(definition);
    std::stable_sort(found.begin(), found.end(), [](auto& a, auto& b) { return a->name < b->name; });
    return found;
}

void Definitions::Reload() {
    auto& store = All();
    auto old = std::exchange(store.entries, {});
    store.readFiles.clear();
    ReadFolder("");
    for (auto& [path, entry] : old) {
        auto now = store.entries.find(path);
        if (now == store.entries.end() || !entry.definition) continue;
        auto& type = entry.definition->GetType();
        Log::Guard(now->second.file + ", " + path, [&, now = now] {
            if (WithModel(now->second.json).value("type", "") == type.name) now->second.definition = entry.definition;
        });
    }
    for (auto& [path, entry] : store.entries) {
        if (!entry.definition) continue;
        auto read = [&] {
            ReadFields(entry.definition->GetType(), entry.definition.get(), WithModel(entry.json), JsonForm::Data);
        };
        Log::Guard(entry.file + ", " + path, read);
    }
}

std::vector<std::string> Definitions::Check() {
    std::vector<std::string> problems;
    All().problems = &problems;
    AllIn("");
    All().problems = nullptr;
    return problems;
}

void reflection::Resolve(const Json& json, const TypeInfo& type, std::shared_ptr<const Definition>& found) {
    if (json.is_null()) return;
    if (json.is_object()) { // one that only this place needs stands there itself, without a path
        std::shared_ptr<Definition> own(static_cast<Definition*>(Create(json, type)));
        found = own;
        return ReadFields(own->GetType(), own.get(), json, JsonForm::Data);
    }
    auto path = json.get<std::string>();
    auto named = Definitions::FindAny(path);
    if (!named) throw std::runtime_error("no definition \"" + path + "\"");
    if (!named->GetType().Is(type)) throw std::runtime_error("\"" + path + "\" is no " + std::string(type.name));
    found = named;
}
