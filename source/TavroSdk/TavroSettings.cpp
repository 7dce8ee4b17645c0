/*
 * Guards against requests without an endpoint, and lets the builder write straight into the
 * settings it shares.
 */
#include "TavroSdk/TavroSettings.h"

namespace Kelvane::TavroSdk {

const Uri &TavroSettings::Endpoint() const {
    if (!endpoint)
        throw ArgumentError("Endpoint is not specified");
    return endpoint;
}

TavroSettingsBuilder &TavroSettingsBuilder::DefaultTimeout(int32_t timeoutMs) {
    // Takes the number unchecked; it applies to requests whose own time-out is below 1.
    Settings().TimeoutMs = timeoutMs;
    return *this;
}
TavroSettingsBuilder &TavroSettingsBuilder::SecurityToken(const std::string &token) {
    Settings().SecurityToken = token;
    return *this;
}
TavroSettingsBuilder &TavroSettingsBuilder::GameId(const std::string &gameId) {
    Settings().GameId = gameId;
    return *this;
}

}
