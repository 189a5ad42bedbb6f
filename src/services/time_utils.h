// The clock of daily rewards: the time that a server says, not the one that a player sets.
#pragma once

#include <memory>
#include <vector>

#include "engine/date.h"
#include "engine/task.h"

class ITimeUtils {
public:
    virtual ~ITimeUtils() = default;

    virtual Task<> UpdateTimeServerAsync() = 0;
    virtual Date UtcNow() const = 0;           // of the device
    virtual Date UtcNowServer() const = 0;     // when a server was last asked; Date() before that
    virtual Date Now() const = 0;              // of the device, local
    virtual Date FakeUtcNowServer() const = 0; // the server's, running on with the game
    virtual void SetFakeUtcNowServer(Date time) = 0;
    virtual bool IsSynced() const = 0;
};

// Somebody who can be asked for the time.
class ITimeServer {
public:
    virtual ~ITimeServer() = default;
    virtual Task<Date> GetUtcTimeAsync() = 0; // Date() when it has none
};

class TimeUtils : public ITimeUtils {
public:
    TimeUtils();
    explicit TimeUtils(std::vector<std::unique_ptr<ITimeServer>> timeServers) : _timeServers(std::move(timeServers)) {}

    Task<> UpdateTimeServerAsync() override;
    Date UtcNow() const override;
    Date UtcNowServer() const override { return utcNowServer; }
    Date Now() const override;
    Date FakeUtcNowServer() const override { return fakeUtcNowServer; }
    void SetFakeUtcNowServer(Date time) override { fakeUtcNowServer = time; }
    bool IsSynced() const override { return isSynced; }

private:
    std::vector<std::unique_ptr<ITimeServer>> _timeServers; // asked in this order
    Date utcNowServer, fakeUtcNowServer;
    bool isSynced = false;
};
