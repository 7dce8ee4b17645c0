#pragma once

#include "Foundation/Signal.h"
#include "Foundation/Time.h"
#include "Foundation/Types.h"

namespace gs::servertime {
struct ServerTimeEventArgs;
}

namespace Tarrowby {

// The backend's time, which the player can't move by setting the device's clock.
class ServerTimeService final : public Target {
public:
    ServerTimeService();
    static void Describe(TypeDescription<ServerTimeService> type);

    // The backend has told its time. Until then it counts from 0.
    bool Initialized() const { return initialized; }
    // In Unix seconds.
    int64_t GetServerTimestamp() const;
    DateTime GetServerDateTimeLocal() const;

    Signal<ServerTimeService> ServerTimeServiceUpdated;

private:
    void OnServerTimeUpdate(const gs::servertime::ServerTimeEventArgs &args);
    void RequestServerTime();

    bool initialized = false;
    int64_t lastTimestamp = 0;
    // By the clock that can't be set.
    TimeSpan receivedAt;
};

}
