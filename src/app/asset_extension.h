// Makes a changeable copy of a shared Definition. Nothing in the game uses this yet.
#pragma once

#include "core/random_extensions.h"
#include "engine/log.h"

namespace AssetExtension {

// A missing definition gives one of defaults, and an error in the log.
template <class T> std::shared_ptr<std::remove_const_t<T>> Clone(const std::shared_ptr<T>& definition) {
    if (definition) return CloneDefinition(*definition);
    Log::Error("nothing to copy: a default " + std::string(T::Type().name) + " takes its place");
    return std::make_shared<std::remove_const_t<T>>();
}

} // namespace AssetExtension
