// The online platform under accounts, cloud save, leaderboards and the rest: started once,
// before any of them is used.
#pragma once

#include <string>

#include "engine/reflect.h"
#include "engine/task.h"

enum class ServicesState { Uninitialized, Initializing, Initialized };
REFLECT_ENUM(ServicesState, Uninitialized, Initializing, Initialized)

class OnlineServices {
public:
    virtual ~OnlineServices() = default;

    virtual ServicesState State() const = 0;
    virtual Task<> Initialize(std::string environment) = 0; // ends at once when that is done already

    virtual Task<bool> IsInternetReachable() = 0; // asks anew each time
};
