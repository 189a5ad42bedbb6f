#include "engine/scenes.h"

#include "engine/log.h"
#include "engine/templates.h"

namespace {

struct Loaded {
    Scenes::Info info;
    std::unique_ptr<Object> root;
};
struct Request {
    int index;
    bool beside;
    std::shared_ptr<Scenes::Loading> loading;
    Json tree;
};

std::filesystem::path folder;
std::vector<std::string> list;
std::vector<Loaded> loaded;
std::vector<Request> requests;
std::vector<std::string> unloads;
std::unique_ptr<Object> survivors;
Object* building = nullptr; // the scene whose objects wake at the moment

} // namespace

void Scenes::SetAssets(std::filesystem::path assets) {
    folder = assets / "scenes";
    Templates::SetAssets(assets);
}

void Scenes::SetList(std::vector<std::string> names) { list = std::move(names); }

std::shared_ptr<const Scenes::Loading> Scenes::Load(int index) {
    return requests.emplace_back(Request{index, false, std::make_shared<Loading>(), {}}).loading;
}
std::shared_ptr<const Scenes::Loading> Scenes::LoadBeside(int index) {
    return requests.emplace_back(Request{index, true, std::make_shared<Loading>(), {}}).loading;
}
void Scenes::Unload(std::string_view name) { unloads.emplace_back(name); }

Scenes::Info Scenes::Active() { return loaded.empty() ? Info{} : loaded.front().info; }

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

Object& Scenes::Home() {
    if (building) return *building;
    return loaded.empty() ? Survivors() : *loaded.front().root;
}

void Scenes::FinishLoading() {
    auto unload = [](size_t i) {
        auto info = loaded[i].info;
        loaded[i].root->EndOfLife();
        auto root = std::move(loaded[i].root);
        loaded.erase(loaded.begin() + long(i));
        root.reset();
        OnUnloaded.Raise(info);
    };
    for (auto& name : std::exchange(unloads, {}))
        for (size_t i = 0; i < loaded.size(); i++)
            if (loaded[i].info.name == name) {
                unload(i);
                break;
            }
    if (requests.empty()) return;

    auto& request = requests.front();
    if (request.tree.is_null()) { // one frame to read, the next one to build
        auto name = list.at(size_t(request.index));
        try {
            request.tree = Templates::Expand(ReadJsonFile(folder / (name + ".json")));
        } catch (const std::exception& error) {
            Templates::Complain("scene " + name + ": " + error.what());
            request.tree = Json::object();
        }
        request.loading->progress = 0.5f;
        return;
    }
    auto now = std::move(request);
    requests.erase(requests.begin());
    if (!now.beside)
        while (!loaded.empty()) unload(loaded.size() - 1);

    Info info{list.at(size_t(now.index)), now.index};
    auto& scene = loaded.emplace_back(Loaded{info, Object::MakeRoot(info.name)});
    auto* root = scene.root.get();
    auto* before = std::exchange(building, root);
    root->BuildScene(now.tree);
    building = before;
    now.loading->progress = 1;
    now.loading->done = true;
    OnLoaded.Raise(info);
}

void Scenes::Clear() {
    requests.clear();
    while (!loaded.empty()) {
        loaded.back().root->EndOfLife();
        loaded.pop_back();
    }
    if (survivors) survivors->EndOfLife();
    survivors = nullptr;
}
