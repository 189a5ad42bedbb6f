// The sources that TimeUtils asks for the trusted time.
#pragma once

#include "services/service_settings.h"
#include "services/time_utils.h"

class LocalUTCNow : public ITimeServer { // this device
public:
    Task<Date> GetUtcTimeAsync() override;
};

class ServicesTimeServer : public ITimeServer { // the game's own server, for a player who is signed in
public:
    static constexpr const char* Endpoint = "GetDate";
    Task<Date> GetUtcTimeAsync() override;
};

class PublicTimeServer : public ITimeServer { // a web service
public:
    explicit PublicTimeServer(TimeServiceAddress service) : service(std::move(service)) {}
    Task<Date> GetUtcTimeAsync() override;

private:
    TimeServiceAddress service;
};
