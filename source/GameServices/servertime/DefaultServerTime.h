#pragma once

#include "Foundation/Time.h"
#include "GameServices/oob/OOBManager.h"
#include "GameServices/servertime/ServerTime.h"
#include "GameServices/system/SystemServices.h"

namespace gs::environment {
class Environment;
}

namespace gs::servertime {

// Takes the servers' time from every answer, and regularly compares the device's clock with it. The client's descriptor
// can set "tolerance" and "checkIntervalInSeconds" under "serverTime".
class DefaultServerTime : public di::Service, public ServerTime, public oob::OOBSource {
public:
    static constexpr std::string_view OOB_TIMESTAMP_KEY = "ts";
    static constexpr int64_t DEFAULT_TIMESTAMP_TOLERANCE = 12 * 60 * 60 * 1000;
    static constexpr float DEFAULT_CHECK_INTERVAL_IN_SECONDS = 1;

    DefaultServerTime(oob::OOBManager &oob, const environment::Environment &env, system::SystemServices &sys);
    static void Describe(TypeDescription<DefaultServerTime> type);
    void OnConstructed() override;

    bool IsClockValid() const override { return secure; }
    bool IsClockValid(int64_t customTolerance) override;
    bool Initialized() const override { return ServersTime::IsKnown(); }

    Value OobBuildRequest() override { return nullptr; }
    void OobProcessResponse(const Value &payload) override;

private:
    void OnFixedUpdate(const system::FixedUpdateEventArgs &args);
    void CheckServerTimeLocally() { CheckIfSecure(timestampTolerance); }
    void CheckIfSecure(int64_t tolerance);

    oob::OOBManager &oob;
    system::SystemServices &sys;
    const int64_t timestampTolerance;
    const float checkIntervalInSeconds;
    // Seconds since the last regular check of the device's clock.
    float currentTime = 0;
    bool secure = false;
};

}
