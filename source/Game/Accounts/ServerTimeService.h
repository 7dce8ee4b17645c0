#pragma once

#include "Foundation/Signal.h"
#include "Foundation/Time.h"
#include "Foundation/Types.h"

namespace Tarrowby {

// Gives the servers' time, and asks for it when the device is online again.
class ServerTimeService final : public Target {
public:
    ServerTimeService();
    static void Describe(TypeDescription<ServerTimeService> type);

    bool Initialized() const { return ServersTime::IsKnown(); }
    // In Unix seconds; 0 until it is known.
    int64_t GetServerTimestamp() const;
    DateTime GetServerDateTimeLocal() const;

    Signal<ServerTimeService> ServerTimeServiceUpdated;

private:
    void RequestServerTime();
};

}
