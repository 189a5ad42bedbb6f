/*
 * Keeps a pool for each template path and hands objects out by that path. CreateObject takes one
 * from its pool and notes it as active; ReturnObject resets it, parks it in the container of its
 * path and forgets it. The same path is the key to the pools, the containers and the active lists.
 */
#include "app/generic_pool_manager.h"

GenericPoolManager::GenericPoolManager(Object& poolCanvas, const std::vector<TemplateRef>& pooleableObjects)
    : canvas(&poolCanvas), containers([this](const std::string& path) { return MakeContainer(path); }) {
    for (auto& pooled : pooleableObjects) pools.insert_or_assign(pooled.path, MakePool(pooled));
}

Ref<Object> GenericPoolManager::MakeContainer(const std::string& path) const {
    auto* container = Object::CreateRect(path + " pool", canvas.Get());
    container->GetRect()->SetAnchors(vec2(0), vec2(1));
    container->GetRect()->SetSizeDelta(vec2(0));
    return container;
}

Pool<Ref<Object>> GenericPoolManager::MakePool(const TemplateRef& pooled) {
    // The pool keeps this function and with it the manager's address, so the manager has to stay
    // where it is.
    auto make = [this, pooled]() -> Ref<Object> { return pooled.Instantiate(containers.GetValue(pooled.path).Get()); };
    auto hand = [](const Ref<Object>& object) { object->SetActive(true); };
    auto park = [](const Ref<Object>& object) {
        object->Need<PooleableObject>().ResetPooleableObject();
        object->SetActive(false);
    };
    auto sample = make(); // only an object knows how many there should be
    sample->Destroy();
    return {sample->Need<PooleableObject>().InitialCount(), make, hand, park, true};
}

Object* GenericPoolManager::CreateObject(const std::string& path) {
    auto pool = pools.find(path);
    if (pool == pools.end()) return nullptr;
    return currentObjectsActive[path].emplace_back(pool->second.GetObjectFromPool()).Get();
}

bool GenericPoolManager::ReturnObject(const std::string& path, Object* object) {
    auto active = currentObjectsActive.find(path);
    // Without a list nothing of this path has been handed out since the last clearing. With one,
    // at() is sure to find a pool, as CreateObject makes lists only for known paths.
    if (active == currentObjectsActive.end()) return false;
    pools.at(path).DisablePoolObject(object);
    object->SetParent(containers.GetValue(path).Get());
    std::erase(active->second, object);
    return true;
}

void GenericPoolManager::ReturnAllActiveObjects() {
    // Goes over a copy of each list, because ReturnObject erases from the list itself. Objects
    // that are gone already are skipped.
    for (auto& [path, objects] : currentObjectsActive)
        for (auto& object : std::vector(objects))
            if (object) ReturnObject(path, object.Get());
    currentObjectsActive.clear();
}
