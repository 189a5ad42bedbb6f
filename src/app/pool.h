// Pool: keeps objects that are no longer needed inactive and hands them out again, instead of creating new ones.
#pragma once

#include <algorithm>
#include <deque>
#include <functional>
#include <map>

// Remembers what was made for a key.
template <class Key, class Value> class LookUpTable {
public:
    explicit LookUpTable(std::function<Value(const Key&)> factory) : factory(std::move(factory)) {}

    const Value& GetValue(const Key& key) {
        auto found = table.find(key);
        return found != table.end() ? found->second : table.emplace(key, factory(key)).first->second;
    }

private:
    std::map<Key, Value> table;
    std::function<Value(const Key&)> factory;
};

template <class T> class PoolObject {
public:
    using Callback = std::function<void(const T&)>;

    // Parked at once.
    PoolObject(T object, Callback initialize, Callback finalize)
        : object(std::move(object)), initialize(std::move(initialize)), finalize(std::move(finalize)) {
        SetActive(false);
    }

    const T& GetObj() const { return object; }
    bool IsActive() const { return active; }
    void SetActive(bool newActive) {
        active = newActive;
        if (auto& callback = active ? initialize : finalize) callback(object);
    }

private:
    T object;
    Callback initialize, finalize;
    bool active = false;
};

template <class T> class Pool {
public:
    using Callback = typename PoolObject<T>::Callback;

    Pool(int initialStock, std::function<T()> factory, Callback initialize, Callback finalize, bool mayGrow)
        : factory(std::move(factory)), initialize(std::move(initialize)), finalize(std::move(finalize)),
          mayGrow(mayGrow) {
        for (int i = 0; i < initialStock; i++) Add();
    }

    // The first one that is parked. When none is, a new one, or none where the pool may not grow.
    PoolObject<T>* GetPoolObject() {
        auto found = std::find_if(all.begin(), all.end(), [](auto& each) { return !each.IsActive(); });
        if (found == all.end() && !mayGrow) return nullptr;
        auto& taken = found != all.end() ? *found : Add();
        taken.SetActive(true);
        return &taken;
    }
    T GetObjectFromPool() {
        auto* taken = GetPoolObject();
        return taken ? taken->GetObj() : T();
    }
    void DisablePoolObject(const T& object) {
        auto found = std::find_if(all.begin(), all.end(), [&](auto& each) { return each.GetObj() == object; });
        if (found != all.end()) found->SetActive(false);
    }
    int Count() const { return int(all.size()); }

private:
    PoolObject<T>& Add() { return all.emplace_back(factory(), initialize, finalize); }

    std::deque<PoolObject<T>> all; // in the order of their making; who holds one isn't disturbed by new ones
    std::function<T()> factory;
    Callback initialize, finalize;
    bool mayGrow;
};
