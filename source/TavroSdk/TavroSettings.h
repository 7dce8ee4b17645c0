#pragma once

#include "CommonSdk/Settings/ServiceSettings.h"

namespace Kelvane::TavroSdk {

// The address of the administration service, and the client's key. The class isn't described, so that the key can't be
// written or shown with it.
class TavroSettings final : public CommonSdk::ServiceSettings {
public:
    // Throws an ArgumentError while no endpoint is set: "Endpoint is not specified".
    const Uri &Endpoint() const;
    void SetEndpoint(const Uri &value) { endpoint = value; }
    Uri ServiceEndpoint() const override { return Endpoint(); }
    void SetServiceEndpoint(const Uri &value) override { endpoint = value; }

    std::optional<std::string> SecurityToken;
    std::optional<std::string> GameId;
    // The time-out for requests whose caller gives none.
    int32_t TimeoutMs = 10000;

private:
    Uri endpoint;
};

//     TavroSettingsBuilder::Create().Endpoint("https://…").SecurityToken(key).GameId("tarrowby").Build()
//
// Calls after Build still change the same settings, and so the next request of a client that has them.
class TavroSettingsBuilder final : public CommonSdk::ServiceSettingsBuilder<TavroSettingsBuilder, TavroSettings> {
public:
    static TavroSettingsBuilder Create() { return {}; }

    TavroSettingsBuilder &DefaultTimeout(int32_t timeoutMs);
    TavroSettingsBuilder &SecurityToken(const std::string &token);
    TavroSettingsBuilder &GameId(const std::string &gameId);

private:
    TavroSettingsBuilder() : ServiceSettingsBuilder(std::make_shared<TavroSettings>()) {}
};

}
