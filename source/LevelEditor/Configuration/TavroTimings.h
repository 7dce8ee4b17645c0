#pragma once

#include "Foundation/Types.h"

namespace LevelEditor {

// How patient the tools are with an environment of the administration service.
struct TavroTimings {
    int32_t defaultRequestTimeoutMs = 10000;
    // Seconds before a changed device group counts, where no game runs that could be asked.
    float waitTimeAfterDeviceGroupUpdate = 15;
    // Until the game has the change.
    float timeBetweenConfigPollRequests = 5;
    int32_t maxConfigPollRequests = 10;
    // The fingerprint comes a little after the configuration.
    float waitTimeForFingerprintAfterConfigUpdate = 3;

    static void Describe(TypeDescription<TavroTimings> type);
};

}
