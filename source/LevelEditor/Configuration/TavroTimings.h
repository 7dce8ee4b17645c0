#pragma once

#include "Foundation/Types.h"

namespace LevelEditor {

// How long the tools wait for the administration service. Each of its environments has timings of its own.
struct TavroTimings {
    int32_t defaultRequestTimeoutMs = 10000;
    // Seconds to wait until a changed device group has taken effect. Only used while no game runs, since a running game
    // is asked instead.
    float waitTimeAfterDeviceGroupUpdate = 15;
    // Seconds between requests, until the game has the change.
    float timeBetweenConfigPollRequests = 5;
    int32_t maxConfigPollRequests = 10;
    // Seconds to wait for the fingerprint, which comes a little after the configuration.
    float waitTimeForFingerprintAfterConfigUpdate = 3;

    static void Describe(TypeDescription<TavroTimings> type);
};

}
