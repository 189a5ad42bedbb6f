// A map as saved records hold it: in the order of insertion, written as two parallel lists.
#pragma once

#include <deque>

#include "engine/reflect.h"

template <class Key, class Value> class SerializableDictionary {
public:
    using Entry = std::pair<Key, Value>;

    Value* Find(const Key& key) {
        for (auto& entry : entries)
            if (entry.first == key) return &entry.second;
        return nullptr;
    }
    const Value* Find(const Key& key) const { return const_cast<SerializableDictionary*>(this)->Find(key); }
    bool Contains(const Key& key) const { return Find(key) != nullptr; }

    // The value of the key, made with its defaults when it is new. Stays where it is until something is removed.
    Value& operator[](const Key& key) {
        if (auto* found = Find(key)) return *found;
        return entries.emplace_back(key, Value()).second;
    }
    bool Remove(const Key& key) {
        return std::erase_if(entries, [&](auto& entry) { return entry.first == key; }) > 0;
    }
    void Clear() { entries.clear(); }
    size_t Size() const { return entries.size(); }
    bool IsEmpty() const { return entries.empty(); }
    auto begin() { return entries.begin(); }
    auto end() { return entries.end(); }
    auto begin() const { return entries.begin(); }
    auto end() const { return entries.end(); }

private:
    std::deque<Entry> entries;
};

namespace reflection {
// Add answers whether the key was new.
void ReadPairs(const Json& json, JsonForm form, void* map,
               bool (*add)(void* map, const Json& key, const Json& value, JsonForm form));
} // namespace reflection

// The first of two equal keys is kept; the rest of a damaged map too.
template <class Key, class Value>
void ReadCustom(const Json& json, SerializableDictionary<Key, Value>& map, JsonForm form) {
    map.Clear();
    reflection::ReadPairs(json, form, &map, [](void* place, const Json& keyJson, const Json& valueJson, JsonForm in) {
        auto& entries = *static_cast<SerializableDictionary<Key, Value>*>(place);
        Key key;
        ReadValue(keyJson, key, in);
        if (entries.Contains(key)) return false;
        Value value;
        ReadValue(valueJson, value, in);
        entries[key] = std::move(value);
        return true;
    });
}

template <class Key, class Value>
void WriteCustom(const SerializableDictionary<Key, Value>& map, std::string& out, JsonForm form) {
    out += "{\"m_Keys\":[";
    for (auto& [key, value] : map) {
        if (&key != &map.begin()->first) out += ',';
        reflection::Write(key, out, form);
    }
    out += "],\"m_Values\":[";
    for (auto& [key, value] : map) {
        if (&key != &map.begin()->first) out += ',';
        reflection::Write(value, out, form);
    }
    out += "]}";
}
