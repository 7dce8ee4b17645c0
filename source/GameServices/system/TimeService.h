#pragma once

#include "Foundation/Types.h"

#include <cstdint>

namespace gs::system {

// The device's clock, in milliseconds.
class TimeService {
public:
    virtual ~TimeService() = default;

    virtual int64_t EpochMilliseconds() const = 0;
    // Local time minus UTC, now.
    virtual int64_t TimeZoneOffsetMs() const = 0;
};

// Reads the device's clock. Can be used without a gs::Client.
class DefaultTimeService : public TimeService {
public:
    int64_t EpochMilliseconds() const override;
    int64_t TimeZoneOffsetMs() const override;

    static void Describe(TypeDescription<DefaultTimeService> type);
};

}
