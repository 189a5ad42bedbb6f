#include "platform/service_error.h"

namespace {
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
