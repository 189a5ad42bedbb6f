// Simulated network in front of the local services. It never fails unless a test asks for it:
//
//     LocalNetwork::offline = true;
//     LocalNetwork::faults[Request::LoadCloud] = {.delay = 4, .failure = ServiceFailure::Refused};
#pragma once

#include <map>
#include <optional>

#include "engine/task.h"
#include "platform/service_error.h"

enum class Request {
    StartServices,
    ProbeInternet,
    SignIn,
    AuthenticatePlatformGames,
    LinkAccount,
    SetPlayerName,
    LoadCloud,
    SaveCloud,
    FetchConfiguration,
    CallFunction,
    DailySeed,
    ReadLeaderboard,
    AddScore,
    LoadVideo,
    StoreUpdate,
    StartCrashReports,
};

struct Fault {
    float delay = 0; // seconds to the answer, not scaled
    std::optional<ServiceFailure> failure;
};

class LocalNetwork {
public:
    static inline bool offline = false;
    static inline float delay = 0; // of every answer
    static inline std::map<Request, Fault> faults;
    static void Repair(); // all of it

    // Every service asks this way first, so that it can be slow and can fail.
    static Task<> Reach(Request request);

    // The player goes on with a phone that has never seen the game: what the device kept is
    // gone, what the services keep is still there. Start the game anew after it.
    static void MoveToOtherDevice();
};
