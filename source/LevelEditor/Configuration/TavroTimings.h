#pragma once

#include "Foundation/Types.h"

namespace LevelEditor {

// How long the tools wait for an environment of the administration service.
struct TavroTimings {
    int32_t defaultRequestTimeoutMs = 10000;
    // Seconds before a changed device group takes effect, if no game runs that could be asked.
    float waitTimeAfterDeviceGroupUpdate = 15;
    // Seconds between requests, until the game has the change.
    float timeBetweenConfigPollRequests = 5;
    int32_t maxConfigPollRequests = 10;
    // Seconds to wait for the fingerprint, which comes a little after the configuration.
    float waitTimeForFingerprintAfterConfigUpdate = 3;

    static void Describe(TypeDescription<TavroTimings> type);
};

}
