/*
 * Reads a map from two parallel lists, where the key at one index belongs to the value at the same
 * index. The typed work is left to add, so that this code needs to know neither type.
 */
#include "core/serializable_dictionary.h"

void reflection::ReadPairs(const Json& json, JsonForm form, void* map,
                           bool (*add)(void* map, const Json& key, const Json& value, JsonForm form)) {
    const Json *keys = nullptr, *values = nullptr;
    ForEachMember(json, [&](const std::string& name, const Json& list) {
        if (name == "m_Keys") keys = &list;
        if (name == "m_Values") values = &list;
    });
    if (!keys || !values) throw std::runtime_error("expected lists of keys and values");
    size_t keyCount = RequireArray(*keys), valueCount = RequireArray(*values);
    Mistakes mistakes(form);
    // Of three keys and two values, the third key is a mistake; the first two still reach add.
    for (size_t i = 0; i < keyCount; i++)
        mistakes.Try([&] {
            if (i >= valueCount) throw std::runtime_error("a key without a value");
            if (!add(map, ItemAt(*keys, i), ItemAt(*values, i), form)) throw std::runtime_error("a key stands twice");
        });
    mistakes.Tell();
}
