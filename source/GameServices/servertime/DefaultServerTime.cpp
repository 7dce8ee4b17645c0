/*
 * Compares the device's clock with the servers' time and reports when the verdict changes.
 * Timestamps arrive as out-of-band payloads under "ts". A check runs after each readable
 * timestamp, at a regular interval, and when the app returns to the foreground. All checks end in
 * CheckIfSecure, which holds the verdict in `secure`.
 */
#include "GameServices/servertime/DefaultServerTime.h"

#include "Foundation/Describe.h"
#include "Foundation/Lenient.h"
#include "GameServices/data/Data.h"
#include "GameServices/environment/Environment.h"

namespace gs::servertime {

using data::Data;

DefaultServerTime::DefaultServerTime(oob::OOBManager &oob, const environment::Environment &env,
                                     system::SystemServices &sys)
    : oob(oob), sys(sys),
      timestampTolerance(Data::Opt<int64_t>(env.StartupInfo(), "serverTime.tolerance", DEFAULT_TIMESTAMP_TOLERANCE)),
      checkIntervalInSeconds(Data::Opt<float>(env.StartupInfo(), "serverTime.checkIntervalInSeconds",
                                              DEFAULT_CHECK_INTERVAL_IN_SECONDS)) {}

void DefaultServerTime::OnConstructed() {
    oob.Register(OOB_TIMESTAMP_KEY, *this);
    sys.OnFixedUpdateDelegate.Add({this, &DefaultServerTime::OnFixedUpdate});
    sys.OnForeground.Add({this, &DefaultServerTime::CheckServerTimeLocally});
}

bool DefaultServerTime::IsClockValid(int64_t customTolerance) {
    // The result replaces the shared verdict, so a custom tolerance also affects the other
    // overload until the next check, and can raise the change signal.
    CheckIfSecure(customTolerance < 1 ? timestampTolerance : customTolerance);
    return secure;
}

void DefaultServerTime::OobProcessResponse(const Value &payload) {
    const std::optional<int64_t> received = Lenient<int64_t>(Data::As(payload), OOB_TIMESTAMP_KEY);
    if (!received)
        return;
    // The new time must be known before the check, which reads it. Listeners are told last, so
    // they already see the new verdict.
    ServersTime::Hear(DateTime::FromUnixMilliseconds(*received));
    CheckServerTimeLocally();
    RaiseUpdate(*received);
}

void DefaultServerTime::OnFixedUpdate(const system::FixedUpdateEventArgs &args) {
    currentTime += args.FixedDeltaTime;
    if (currentTime < checkIntervalInSeconds)
        return;
    // Starts again from zero, so time beyond the interval isn't carried over.
    currentTime = 0;
    CheckServerTimeLocally();
}

void DefaultServerTime::CheckIfSecure(int64_t tolerance) {
    const int64_t lead = ServersTime::Now().UnixMilliseconds() - sys.EpochMilliseconds();
    // Without a server time the clock counts as not valid, whatever the difference. The default
    // tolerance is 43200000 ms, so a clock that is 11 hours off in either direction passes and one
    // 13 hours off fails.
    const bool agrees = Initialized() && std::abs(lead) <= tolerance;
    // The verdict is stored before the signal is raised, so listeners can read it, and an
    // unchanged one raises nothing.
    if (std::exchange(secure, agrees) != agrees)
        RaiseSecurityChange();
}

void DefaultServerTime::Describe(TypeDescription<DefaultServerTime> type) {
    type.Constructor<oob::OOBManager &, const environment::Environment &, system::SystemServices &>();
}
DESCRIBED_TYPE(DefaultServerTime, "gs.servertime.DefaultServerTime")

}
