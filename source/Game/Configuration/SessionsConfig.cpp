/*
 * Reads two separate roots: "sessions", which says when a returning player counts as reactivated,
 * and "sessionDataTracker", which says how sessions are recorded. They share no state, and each
 * has its own registered handler.
 */
#include "Game/Configuration/SessionsConfig.h"

#include "Engine/Services/Configuration/ConfigRootHandler.h"

namespace Tarrowby {

using namespace Norvex;

void SessionsConfig::FromObject(const Value &value) {
    const SessionsConfig defaults;
    // Both fallbacks come from the new object: 30 days away, then 7 days as reactivated.
    ConfigReader(value)
        .ReadDefaulted("minDaysLapsedForReactivation", MinDaysLapsedForReactivation,
                       defaults.MinDaysLapsedForReactivation)
        .ReadDefaulted("reactivatedDurationDays", ReactivatedDurationDays, defaults.ReactivatedDurationDays);
}

void SessionDataTrackerConfig::FromObject(const Value &value) {
    // No fallbacks are passed here, unlike above. In a new object, tracking is off and both
    // numbers are 0.
    ConfigReader(value)
        .Read("enabled", enabled)
        .Read("numberOfSessionsToTrack", numberOfSessionsToTrack)
        .Read("backgroundTimeCap", backgroundTimeCap);
}

void SessionsConfig::Describe(TypeDescription<SessionsConfig> type) { type.Mark(ConfigRootAttribute{"sessions"}); }
DESCRIBED_TYPE(SessionsConfig, "Tarrowby.SessionsConfig")
DESCRIBED_TYPE(ConfigRootHandler<SessionsConfig>, "Tarrowby.SessionsConfigHandler")

void SessionDataTrackerConfig::Describe(TypeDescription<SessionDataTrackerConfig> type) {
    type.Mark(ConfigRootAttribute{"sessionDataTracker"});
}
DESCRIBED_TYPE(SessionDataTrackerConfig, "Tarrowby.SessionDataTrackerConfig")
DESCRIBED_TYPE(ConfigRootHandler<SessionDataTrackerConfig>, "Tarrowby.SessionDataTrackerConfigHandler")

}
