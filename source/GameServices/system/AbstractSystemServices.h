#pragma once

#include "Foundation/Random.h"
#include "GameServices/di/Service.h"
#include "GameServices/system/SystemAdapter.h"
#include "GameServices/system/SystemServices.h"

#include <mutex>
#include <thread>

namespace gs::system {

// The system services that are the same with and without the engine layer: the clock, random numbers, and the main
// thread.
class AbstractSystemServices : public di::Service, public SystemServices {
public:
    int64_t EpochMilliseconds() const override { return DefaultTimeService().EpochMilliseconds(); }
    int64_t TimeZoneOffsetMs() const override { return DefaultTimeService().TimeZoneOffsetMs(); }
    bool IsMainThread() const override { return std::this_thread::get_id() == mainThreadId; }

    int32_t RandomInt(int32_t start, int32_t end) override;
    std::string RandomString(int32_t length) override;
    Uuid CreateNewGuid() override { return Uuid::Random(); }

    OptionalText AppVersion() const override { return appVersion; }
    bool AppInstalled(std::string_view scheme) const override { return adapter.AppInstalled(scheme); }

protected:
    AbstractSystemServices(const environment::Environment &env, SystemAdapter &adapter);

    // Returns nullopt if the time zone can't be found out, which is logged.
    static OptionalText CurrentTimeZone();

    const environment::Environment &env;
    SystemAdapter &adapter;

private:
    const std::thread::id mainThreadId = std::this_thread::get_id();
    const OptionalText appVersion;
    std::mutex randomMutex;
    RandomGenerator random;
};

}
