/*
 * Turns the static switches into slow or failed answers, with the wait before the failure. The
 * longer delay counts: 2 for all and 4 for the request wait 4.
 */
#include "platform/local/local_network.h"

#include "engine/storage/preferences.h"

void LocalNetwork::Repair() {
    offline = false;
    delay = 0;
    faults.clear();
}

Task<> LocalNetwork::Reach(Request request) {
    // A copy, so changes to the fault during the wait don't matter, while offline is read after
    // it.
    auto fault = faults[request];
    float seconds = std::max(delay, fault.delay);
    if (seconds > 0) co_await UnscaledSeconds(seconds);
    if (offline) throw ServiceError(ServiceFailure::NoConnection);
    if (fault.failure) throw ServiceError(*fault.failure);
}

void LocalNetwork::MoveToOtherDevice() {
    Preferences::DeleteAll();
    Preferences::GetSaveFile().DeleteAll("device");
}
