/*
 * Keeps a list of the living scenes, which they join when constructed and leave when destroyed,
 * and answers lookups from it without owning them.
 */
#include "core/live_scene.h"

namespace {
std::vector<LiveScene*> scenes;
}

LiveScene::LiveScene(Kind kind) : kind(kind) {
    GameEventSystem.isOfScene = true;
    scenes.push_back(this);
}
LiveScene::~LiveScene() { std::erase(scenes, this); }

LiveScene* LiveScene::Current() {
    // Kinds rank as declared: Battle comes before a Map that lives beside it.
    auto first = std::min_element(scenes.begin(), scenes.end(), [](auto* a, auto* b) { return a->kind < b->kind; });
    return first == scenes.end() ? nullptr : *first;
}
LiveScene* LiveScene::Find(Kind kind) {
    auto found = std::find_if(scenes.begin(), scenes.end(), [&](auto* scene) { return scene->kind == kind; });
    return found == scenes.end() ? nullptr : *found;
}
