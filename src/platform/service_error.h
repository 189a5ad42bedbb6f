// ServiceError: the exception that the platform's tasks throw to whoever awaits them.
#pragma once

#include <stdexcept>
#include <string_view>

enum class ServiceFailure {
    NoConnection,
    NotAvailable, // there is no such service here
    NotSignedIn,  // or the session has expired
    NotFound,     // no such entry, function, account
    Refused,
    AlreadyLinked, // to another player
};

class ServiceError : public std::runtime_error {
public:
    explicit ServiceError(ServiceFailure failure);
    ServiceFailure Failure() const { return failure; }

private:
    ServiceFailure failure;
};

// In a catch. To be without a connection is nothing unusual: that is only a warning.
void ReportServiceException(std::string_view where);
