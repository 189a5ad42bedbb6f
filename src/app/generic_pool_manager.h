// The pools of the game's objects: energies that are drawn and played many times in a battle.
#pragma once

#include "app/pool.h"
#include "engine/object.h"

// The component of a template that is kept in a pool implements this as well.
class PooleableObject {
public:
    virtual int InitialCount() const = 0;    // how many are made at the start
    virtual void ResetPooleableObject() = 0; // as if it had just been made

protected:
    ~PooleableObject() = default;
};

class GenericPoolManager {
public:
    GenericPoolManager(Object& poolCanvas, const std::vector<TemplateRef>& pooleableObjects);

    // By the path of its template. None when there is no such pool.
    Object* CreateObject(const std::string& path);
    bool ReturnObject(const std::string& path, Object* object);
    void ReturnAllActiveObjects();

private:
    Ref<Object> MakeContainer(const std::string& path) const;
    Pool<Ref<Object>> MakePool(const TemplateRef& pooled);

    Ref<Object> canvas;
    LookUpTable<std::string, Ref<Object>> containers; // parked objects lie there
    std::map<std::string, Pool<Ref<Object>>> pools;
    std::map<std::string, std::vector<Ref<Object>>> currentObjectsActive; // handed out
};
