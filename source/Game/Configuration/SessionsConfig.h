#pragma once

#include "Engine/Services/Configuration/ConfigRoot.h"

namespace Tarrowby {

// When a player who comes back counts as reactivated, and for how long.
class SessionsConfig final : public Norvex::AbstractConfigRoot {
public:
    int32_t MinDaysLapsedForReactivation = 30;
    int32_t ReactivatedDurationDays = 7;

    void FromObject(const Value &value) override;
    static void Describe(TypeDescription<SessionsConfig> type);
};

// How many of the latest sessions have a record of their own.
class SessionDataTrackerConfig final : public Norvex::AbstractConfigRoot {
public:
    bool enabled = false;
    int32_t numberOfSessionsToTrack = 0;
    int32_t backgroundTimeCap = 0;

    void FromObject(const Value &value) override;
    static void Describe(TypeDescription<SessionDataTrackerConfig> type);
};

}
