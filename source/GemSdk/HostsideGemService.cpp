/*
 * Holds the settings of the live-event client and registers the client under IGemService. A
 * builder fills a GemSettings, Init hands it to GemInjector within a scope, and Service looks up
 * what was registered there.
 */
#include "GemSdk/HostsideGemService.h"

#include "Foundation/Describe.h"
#include "GemSdk/GemInjector.h"

namespace Kelvane::GemSdk {

GemHmacKey GemHmacKey::FromValue(const Value &value) {
    // Null gives a missing key, not an empty one.
    return value.IsNull() ? GemHmacKey() : GemHmacKey(std::string(value.AsText()));
}

void GemSettings::Describe(TypeDescription<GemSettings> type) {
    type.Base<ServiceSettings>()
        .Field<&GemSettings::HmacKey>("hmacKey")
        .Field<&GemSettings::QueueSendLatency>("queueSendLatency")
        .Field<&GemSettings::Timeout>("timeout")
        .Field<&GemSettings::OfflineEventStorageTimeoutDays>("offlineEventStorageTimeoutDays");
}

GemSettingsBuilder &GemSettingsBuilder::QueueSendLatency(TimeSpan latency) {
    Settings().QueueSendLatency = latency;
    return *this;
}
GemSettingsBuilder &GemSettingsBuilder::Timeout(TimeSpan timeout) {
    Settings().Timeout = timeout;
    return *this;
}
GemSettingsBuilder &GemSettingsBuilder::OfflineEventStorageTimeoutDays(int32_t days) {
    Settings().OfflineEventStorageTimeoutDays = days;
    return *this;
}

void HostsideGemService::Init(const std::shared_ptr<GemSettings> &settings) {
    // The lambda holds settings by reference, so it must run before Init returns.
    CommonSdk::ScopedService::InitService<IGemService>([&](const CommonSdk::ScopePtr &scope) {
        GemInjector::Create(settings ? settings : GemSettingsBuilder::Create().Build(), scope);
    });
}

std::shared_ptr<IGemService> HostsideGemService::Service() {
    return CommonSdk::ScopedService::GetService<IGemService>();
}

void GemServiceExtensions::AddContextProvider(IGemService &service,
                                              std::initializer_list<std::pair<std::string_view, Value>> pairs) {
    // The pairs are collected once, here, and not for each request. The caller never gets the
    // provider, so it can't hand it to RemoveContextProvider.
    const Dictionary entries;
    for (const auto &[key, value] : pairs)
        entries.Set(key, value);
    service.AddContextProvider([entries] { return entries; });
}

}
