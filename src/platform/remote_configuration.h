// Settings that can be changed for everyone without a new version of the game.
#pragma once

#include <string>

#include "engine/event.h"
#include "engine/reflect.h"
#include "engine/task.h"

enum class ConfigurationOrigin { Default, Cached, Remote };
REFLECT_ENUM(ConfigurationOrigin, Default, Cached, Remote)

class RemoteConfiguration {
public:
    virtual ~RemoteConfiguration() = default;

    virtual bool GetBool(std::string_view key, bool fallback = false) const = 0;
    virtual float GetFloat(std::string_view key, float fallback = 0) const = 0;

    virtual Task<> Fetch(Json userAttributes, Json appAttributes) = 0;

    Event<ConfigurationOrigin> OnFetched; // also when the fetch failed: where the values in force come from
};
