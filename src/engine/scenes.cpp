/*
 * Keeps the scenes that stand in the game and changes them between frames. Load and Unload only
 * queue work; GoOnLoading does it, first the unloads, then the front request in stages: read the
 * tree and its templates, build the objects asleep, bind them, unload the old scenes, wake the new
 * one. A request keeps its state in the queue, so a call goes on where the last one stopped, and
 * later requests wait their turn.
 */
#include "engine/scenes.h"

#include <chrono>
#include <deque>

#include "engine/assets.h"
#include "engine/draw/draw_frame.h"
#include "engine/draw/texture.h"
#include "engine/json.h"
#include "engine/log.h"
#include "engine/memory.h"
#include "engine/object_reader.h"
#include "engine/templates.h"

namespace {

struct Loaded {
    Scenes::Info info;
    std::unique_ptr<Object> root;
};
// A null tree means that nothing is read yet, a null root that building hasn't begun; GoOnLoading
// tells its stages apart by these two. The caller shares loading, which outlives the request.
struct Request {
    Scenes::Info info;
    bool beside;
    std::shared_ptr<Scenes::Loading> loading = std::make_shared<Scenes::Loading>();
    Json tree;
    std::vector<std::string> templates; // that it is made of, still to be read
    std::unique_ptr<Object> root;       // asleep until all of it is built
    ObjectReader reader;
};

std::filesystem::path folder;
std::vector<std::string> list;
std::vector<Loaded> loaded;
std::deque<Request> requests;
std::vector<std::string> unloads;
std::unique_ptr<Object> survivors;
std::function<bool(const Scenes::Info&)> guard;
Object* building = nullptr; // the scene whose objects wake at the moment

} // namespace

Event<Scenes::Info> Scenes::OnLoaded, Scenes::OnUnloaded;

void Scenes::SetAssets(std::filesystem::path assets) {
    folder = assets / "scenes";
    Templates::SetAssets(assets);
}

void Scenes::SetList(std::vector<std::string> names) { list = std::move(names); }

void Scenes::SetGuard(std::function<bool(const Info&)> mayWake) { guard = std::move(mayWake); }

// at() throws for a number outside the list before anything is queued. A negative one becomes huge
// as size_t and is refused as well.
std::shared_ptr<const Scenes::Loading> Scenes::Load(int index) {
    return requests.emplace_back(Request{{list.at(size_t(index)), index}, false}).loading;
}
std::shared_ptr<const Scenes::Loading> Scenes::LoadBeside(int index) {
    return requests.emplace_back(Request{{list.at(size_t(index)), index}, true}).loading;
}
std::shared_ptr<const Scenes::Loading> Scenes::Load(std::string_view name) {
    auto listed = std::find(list.begin(), list.end(), name);
    if (listed != list.end()) return Load(int(listed - list.begin()));
    return requests.emplace_back(Request{{std::string(name), -1}, false}).loading;
}
void Scenes::Unload(std::string_view name) { unloads.emplace_back(name); }

Scenes::Info Scenes::Active() { return loaded.empty() ? Info{} : loaded.back().info; }

Object* Scenes::Find(std::string_view name) {
    for (auto& scene : loaded)
        if (scene.info.name == name) return scene.root.get();
    return nullptr;
}

std::vector<Object*> Scenes::Roots() {
    std::vector<Object*> roots;
    for (auto& scene : loaded) roots.push_back(scene.root.get());
    if (survivors) roots.push_back(survivors.get());
    return roots;
}

Object& Scenes::Survivors() {
    if (!survivors) {
        survivors = Object::MakeRoot("Survivors");
        survivors->ActivityChanged(true);
    }
    return *survivors;
}

// While a scene wakes, objects without a parent go to it; otherwise to the last one in loaded, and
// without any scene to the survivors.
Object& Scenes::Home() {
    if (building) return *building;
    return loaded.empty() ? Survivors() : *loaded.back().root;
}

// The info is copied because its entry is gone when the event is raised. Objects hear of their end
// while their scene is still listed; then the entry goes before they are destroyed, so Find and
// Roots never hand out a half-destroyed scene.
void Scenes::UnloadNow(size_t i) {
    auto info = loaded[i].info;
    if (!ScreenCover::HidesAll()) RememberPictures(info.name);
    loaded[i].root->EndOfLife();
    auto root = std::move(loaded[i].root);
    loaded.erase(loaded.begin() + long(i));
    root.reset();
    Scenes::OnUnloaded.Raise(info);
    Sprites::ReleaseUnused(); // the next scene shows others
}

// A template without a scene file of its name becomes a scene: one Canvas object with the template
// as its only child.
static Json ReadScene(const std::string& name) {
    auto file = folder / (name + ".json");
    if (GameFiles::Exists(file) || !Templates::Exists(name)) return ReadJsonFile(file);
    Json canvas{{"name", "Canvas"}, {"Canvas", Json::object()}, {"children", {{{"template", name}}}}};
    return {{"children", {canvas}}};
}

static void CollectTemplates(const Json& tree, std::vector<std::string>& names) {
    if (auto base = tree.find("template"); base != tree.end() && base->is_string()) names.push_back(*base);
    if (auto children = tree.find("children"); children != tree.end())
        for (auto& child : *children) CollectTemplates(child, names);
}

// As many frames as it takes to read its files and to build its objects, and one to wake them.
void Scenes::GoOnLoading() {
    // The queue is emptied first, so names added by handlers meanwhile wait for the next call. One
    // entry unloads one scene, and an unknown name does nothing.
    for (auto& name : std::exchange(unloads, {}))
        for (size_t i = 0; i < loaded.size(); i++)
            if (loaded[i].info.name == name) {
                UnloadNow(i);
                break;
            }
    if (requests.empty()) return;

    auto& request = requests.front();
    auto now = [] { return std::chrono::steady_clock::now(); };
    auto start = now();
    auto isFrameFull = [&] { return timeForLoading && now() - start >= std::chrono::duration<float>(*timeForLoading); };
    if (!request.root) {
        try {
            if (request.tree.is_null()) {
                request.tree = ReadScene(request.info.name);
                CollectTemplates(request.tree, request.templates);
            }
            while (!request.templates.empty()) {
                if (isFrameFull()) return;
                Templates::Find(request.templates.back());
                request.templates.pop_back();
            }
            request.tree = Templates::Expand(request.tree);
        } catch (const std::exception& error) {
            // Nothing has been unloaded for this request yet, so the old scenes play on; without
            // any, the error is thrown. The text is put together before pop_front, which destroys
            // the request.
            request.loading->failed = true;
            auto text = "scene " + request.info.name + ": " + error.what();
            requests.pop_front();
            if (loaded.empty()) throw std::runtime_error(text);
            return Templates::Complain(text);
        }
        request.root = Object::MakeRoot(request.info.name);
        request.reader.AddChildren(*request.root, request.tree);
        return;
    }
    // The time is checked after a step, so a call that gets here builds something even under a
    // tiny limit.
    while (request.reader.ReadNext()) {
        if (!isFrameFull()) continue;
        request.loading->progress = request.reader.Progress();
        return;
    }
    // A progress of 1 also marks that this pause was taken: the next call skips the block and
    // wakes the scene.
    if (request.loading->progress < 1) {
        request.loading->progress = 1;
        Memory::GiveBack();         // what earlier scenes have left
        if (timeForLoading) return; // its objects wake in a frame of their own
    }
    request.reader.Bind();

    // Taken out of the queue before handlers and waking objects run, as those may queue loads of
    // their own.
    auto built = std::move(request);
    requests.pop_front();
    while (!built.beside && !loaded.empty()) UnloadNow(loaded.size() - 1);
    auto& root = *loaded.emplace_back(Loaded{built.info, std::move(built.root)}).root;
    auto* before = std::exchange(building, &root);
    if (!guard || guard(built.info)) root.ActivityChanged(true);
    building = before;
    built.loading->done = true;
    OnLoaded.Raise(built.info);
}

// Scenes end from the newest to the oldest, the survivors last. Loads still waiting are dropped
// with neither done nor failed set.
void Scenes::Clear(bool tellThem) {
    requests.clear();
    unloads.clear();
    guard = nullptr;
    auto end = [&](std::unique_ptr<Object>& root) {
        if (root && tellThem) root->EndOfLife();
        std::exchange(root, nullptr).reset();
    };
    while (!loaded.empty()) {
        end(loaded.back().root);
        loaded.pop_back();
    }
    end(survivors);
}
