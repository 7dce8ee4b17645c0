#pragma once

#include "GameServices/oob/OOBManager.h"
#include "GameServices/servertime/ServerTime.h"
#include "GameServices/system/SystemServices.h"

namespace gs::environment {
class Environment;
}

namespace gs::servertime {

// Takes the time from every answer, and carries it on by the run time to notice a device clock that is changed
// meanwhile. The descriptor's "serverTime" may give "tolerance" and "checkIntervalInSeconds".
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
    bool Initialized() const override { return serverTime > 0; }

    Value OobBuildRequest() override { return nullptr; }
    void OobProcessResponse(const Value &payload) override;

private:
    void OnFixedUpdate(const system::FixedUpdateEventArgs &args);
    void CheckServerTimeLocally();
    void CheckIfSecure(int64_t time, int64_t tolerance = 0);

    oob::OOBManager &oob;
    system::SystemServices &sys;
    const int64_t timestampTolerance;
    const float checkIntervalInSeconds;
    int64_t serverTime = 0;
    // In run time.
    int64_t serverTimeReceivedAt = 0;
    // Seconds since the last check.
    float currentTime = 0;
    bool secure = false;
};

}
