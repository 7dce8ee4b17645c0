#pragma once

#include "CommonSdk/Settings/ServiceSettings.h"
#include "GemSdk/IGemService.h"

// How the live-event client is set up and found.
namespace Kelvane::GemSdk {

// A secret: it can be read from settings, and is never written or shown.
class GemHmacKey : public std::optional<std::string> {
public:
    using optional::optional;
    using optional::operator=;

    Value ToValue() const { return {}; }
    static GemHmacKey FromValue(const Value &value);
};

class GemSettings final : public CommonSdk::ServiceSettings {
public:
    using Duration = CommonSdk::Converted<CommonSdk::TimeSpanConverter>;

    GemSettings() : ServiceSettings("gem", "v2") {}
    static void Describe(TypeDescription<GemSettings> type);

    // The endpoint that was set, or else the game's own at the live-event service.
    Uri Endpoint() const { return ServiceEndpoint(); }
    void SetEndpoint(const Uri &endpoint) { SetServiceEndpoint(endpoint); }

    // The key with which each request is signed, in Base64.
    GemHmacKey HmacKey;
    // Changes of one event within this time are sent as one.
    Duration QueueSendLatency = TimeSpan::FromMilliseconds(500);
    Duration Timeout = TimeSpan::FromSeconds(1);
    // How long the device keeps copies of events that have ended.
    int32_t OfflineEventStorageTimeoutDays = 15;
};

//     GemSettingsBuilder::Create().Timeout(TimeSpan::FromSeconds(3)).Build()
class GemSettingsBuilder final : public CommonSdk::ServiceSettingsBuilder<GemSettingsBuilder, GemSettings> {
public:
    static GemSettingsBuilder Create() { return {}; }

    GemSettingsBuilder &QueueSendLatency(TimeSpan latency);
    GemSettingsBuilder &Timeout(TimeSpan timeout);
    GemSettingsBuilder &OfflineEventStorageTimeoutDays(int32_t days);

private:
    GemSettingsBuilder() : ServiceSettingsBuilder(std::make_shared<GemSettings>()) {}
};

class HostsideGemService {
public:
    // Sets up the service, unless it is set up already. Without settings, uses the defaults.
    static void Init(const std::shared_ptr<GemSettings> &settings = nullptr);
    // Throws an InvalidOperationError before Init.
    static std::shared_ptr<IGemService> Service();
};

struct GemServiceExtensions {
    // Sends these values along with every request. If several have the same key, the last one counts.
    static void AddContextProvider(IGemService &service,
                                   std::initializer_list<std::pair<std::string_view, Value>> pairs);
};

}
