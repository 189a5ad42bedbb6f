/*
 * Gives each service failure its text and sorts caught exceptions into warnings and reports.
 */
#include "platform/service_error.h"

#include <string>

#include "engine/log.h"

namespace {
// In the order of ServiceFailure, whose value is the index: NotSignedIn is 2 and gives the third
// text.
const char* const texts[] = {
    "no internet connection",
    "the service is not available",
    "the player is not signed in",
    "not found",
    "refused",
    "already linked to another player",
};
} // namespace

ServiceError::ServiceError(ServiceFailure failure) : runtime_error(texts[int(failure)]), failure(failure) {}

void ReportServiceException(std::string_view where) {
    try {
        // Throws the current exception again to learn its type; outside a catch this would end the
        // process.
        throw;
    } catch (const ServiceError& error) {
        if (error.Failure() != ServiceFailure::NoConnection) return Log::ReportException(where);
        Log::Warning(std::string(where) + ": " + error.what());
    } catch (...) {
        Log::ReportException(where);
    }
}
