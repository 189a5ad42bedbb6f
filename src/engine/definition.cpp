/*
 * Finds definitions in JSON files below one root and keeps each under its path. ReadFile only
 * stores the JSON in an Entry; Make turns that into an object once somebody asks for it. Reading
 * fields can lead back here through reflection::Resolve, so the object is put into its entry
 * before its fields are read, and circles end there. SetRoot has to come before any lookup, as it
 * sets the root and empties the store.
 */
#include "engine/definition.h"

#include <set>

#include "engine/assets.h"
#include "engine/inspection.h"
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
    std::map<std::string, Entry, std::less<>> entries;                      // by path
    std::map<std::string, std::shared_ptr<Definition>, std::less<>> former; // to be read again, by path
    std::set<std::string, std::less<>> readFiles;
    std::vector<std::string>* problems = nullptr; // collects them during a check
};

// Never destroyed: definitions refer to each other in circles.
Store& All() {
    static auto& store = *new Store;
    return store;
}

// Without a slash rfind gives npos, and npos + 1 is 0, so the whole path is the name.
std::string NameOfPath(const std::string& path) { return path.substr(path.rfind('/') + 1); }

void Complain(const std::string& text) {
    if (All().problems) All().problems->push_back(text);
    else Log::Error(text);
}

void AddEntry(const std::string& path, const Json& json, const std::string& file) {
    auto [entry, added] = All().entries.try_emplace(path);
    // The first one read stays; the second is only reported.
    if (!added) return Complain(file + ": " + path + " is defined a second time");
    entry->second.json = json;
    entry->second.file = file;
}

void ReadFile(const std::string& path) {
    auto& store = All();
    // Noted before the file is looked for, so a missing or broken one is tried only once until
    // Reload or SetRoot clears the list.
    if (!store.readFiles.insert(path).second) return;
    auto file = store.root / (path + ".json");
    if (!GameFiles::Exists(file)) return;
    try {
        auto json = ReadJsonFile(file);
        // Either member at the top makes the file one definition. A family therefore can't have a
        // member called "type" or "like".
        if (json.contains("type") || json.contains("like")) return AddEntry(path, json, file.string());
        for (auto& [name, definition] : json.items()) AddEntry(path + "/" + name, definition, file.string());
    } catch (const std::exception& error) {
        Complain(file.string() + ": " + error.what());
    }
}

void ReadFolder(std::string_view folder) {
    // The folder may also have a family file beside it: for "Foes" that is Foes.json.
    ReadFile(std::string(folder));
    for (auto& name : GameFiles::JsonIn(All().root / folder))
        ReadFile(folder.empty() ? name : std::string(folder) + "/" + name);
}

Entry* FindEntry(std::string_view path) {
    auto& entries = All().entries;
    auto found = entries.find(path);
    // The file of its own, or the one of its family, or of a family of families.
    for (auto prefix = std::string(path); found == entries.end() && !prefix.empty();) {
        // For "A/B/C" this tries A/B/C.json, A/B.json and A.json, and stops as soon as the entry
        // is there.
        ReadFile(prefix);
        found = entries.find(path);
        auto slash = prefix.rfind('/');
        prefix.resize(slash == prefix.npos ? 0 : slash);
    }
    // The address stays good while more files are read, because a map doesn't move its entries.
    return found == entries.end() ? nullptr : &found->second;
}

// "like" names another definition, of which this one only says what differs.
Json WithModel(const Json& json, int depth = 0) {
    auto like = json.find("like");
    if (like == json.end()) return json;
    auto* model = FindEntry(like->get<std::string>());
    // The depth ends a chain that runs in a circle: ten models in a row are followed, an eleventh
    // throws.
    if (!model || depth > 9) throw std::runtime_error("it cannot be like " + like->dump());
    auto whole = WithModel(model->json, depth + 1);
    // Its own members go over those of the model: {"type": "Foe", "hp": 5} with "hp": 9 here gives
    // a Foe with 9. This also brings in its own "like", which has to go again.
    whole.update(json);
    whole.erase("like");
    return whole;
}

void Reset(Definition& changed) {
    auto& type = changed.GetType();
    // A fresh object supplies the defaults. They are carried over as JSON, field by field and base
    // by base, so that a field which the file no longer names doesn't keep its old value.
    std::unique_ptr<Definition> fresh(static_cast<Definition*>(type.create()));
    for (auto* part = &type; part; part = part->Base())
        for (auto& field : part->fields)
            Log::Guard(changed.path + "." + std::string(field.name), [&] {
                std::string first;
                field.type->write(field.at(fresh.get()), first, JsonForm::Data);
                field.type->read(field.at(&changed), Json::parse(first), JsonForm::Data);
            });
}

// One that somebody may hold since before a Reload stays the same object.
std::shared_ptr<Definition> Create(const std::string& path, const TypeInfo& type) {
    std::shared_ptr<Definition> definition;
    // An object can't change its class. If the file now names another type, a new one is made, and
    // whoever holds the old one keeps that.
    if (auto former = All().former.extract(path); former && &former.mapped()->GetType() == &type) {
        definition = std::move(former.mapped());
        Reset(*definition);
    } else definition.reset(static_cast<Definition*>(type.create()));
    definition->name = NameOfPath(path);
    definition->path = path;
    return definition;
}

// Others may refer to it as soon as it is made, before it is read.
void Read(const std::string& path, const Entry& entry, std::shared_ptr<Definition>& definition) {
    try {
        auto json = WithModel(entry.json);
        auto name = json.at("type").get<std::string>();
        auto* type = TypeInfo::Find(name);
        if (!type || !type->create || !type->Is(Definition::Type()))
            throw std::runtime_error("\"" + name + "\" is no kind of definition");
        // From Make, this is the entry's own pointer, so references back to this path find the
        // object while ReadFields is still at work. If a field throws, the object stays with what
        // was read so far.
        definition = Create(path, *type);
        ReadFields(*type, definition.get(), json, JsonForm::Data);
    } catch (const std::exception& error) {
        Complain(reflection::Located(entry.file + ", " + path + ": ", error.what()));
    }
}

std::shared_ptr<const Definition> Make(const std::string& path, Entry& entry) {
    // An entry that failed before its object was made is still empty and is tried again at the
    // next call.
    if (!entry.definition) Read(path, entry, entry.definition);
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
    // Make may add entries while this loop runs, which a map allows. The test for the slash lets
    // "Foes" take "Foes/Ant" but not "FoesOld/Ant".
    for (auto& [path, entry] : All().entries)
        if (folder.empty() || (path.starts_with(folder) && path[folder.size()] == '/'))
            if (auto definition = Make(path, entry)) found.push_back(definition);
    // Equal names keep the order of their paths.
    std::stable_sort(found.begin(), found.end(), [](auto& a, auto& b) { return a->name < b->name; });
    return found;
}

void Definitions::Reload() {
    auto& store = All();
    // The objects move aside first, so that Create can take them up again when their paths are
    // read anew.
    for (auto& [path, entry] : std::exchange(store.entries, {}))
        if (entry.definition) store.former[path] = std::move(entry.definition);
    store.readFiles.clear();
    ReadFolder("");
    // Only what was in use is built at once; the rest waits until it is asked for. One that was
    // already rebuilt through a reference has left former and is passed over.
    for (auto& [path, entry] : store.entries)
        if (store.former.contains(path)) Make(path, entry);
}

std::vector<std::string> Definitions::Check() {
    std::vector<std::string> problems, sameAgain;
    auto& store = All();
    store.problems = &problems;
    ReadFolder("");
    // The first pass only builds everything, without inspections. Its complaints are dropped,
    // since the second pass meets the same mistakes again.
    store.problems = &sameAgain;
    auto inspect = std::exchange(reflection::inspect, nullptr);
    AllIn(""); // so that everything is there that an inspection may ask for
    reflection::inspect = inspect;
    store.problems = &problems;
    for (auto& [path, entry] : store.entries) {
        // Read into an object that is thrown away, so the shared ones stay untouched while the
        // inspections run.
        std::shared_ptr<Definition> another;
        Read(path, entry, another);
    }
    // Points to a local list, so it has to be cleared before returning; after that Complain writes
    // to the log again.
    store.problems = nullptr;
    return problems;
}

void reflection::Resolve(const Json& json, const TypeInfo& type, std::shared_ptr<const Definition>& found) {
    if (json.is_null()) return;
    if (json.is_object()) { // one that only this place needs stands there itself, without a path
        std::shared_ptr<Definition> own(static_cast<Definition*>(Create(json, type)));
        // Set before the fields are read, so the caller has the object even when one of them
        // throws.
        found = own;
        return ReadFields(own->GetType(), own.get(), json, JsonForm::Data);
    }
    auto path = json.get<std::string>();
    auto named = Definitions::FindAny(path);
    if (!named) throw std::runtime_error("no definition \"" + path + "\"");
    // ReadCustom casts the result without looking, so the kind has to be checked here.
    if (!named->GetType().Is(type)) throw std::runtime_error("\"" + path + "\" is no " + std::string(type.name));
    found = named;
}
