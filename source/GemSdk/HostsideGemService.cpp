#include "GemSdk/HostsideGemService.h"

#include "CommonSdk/Injection/ServiceInjector.h"
#include "Foundation/Describe.h"

namespace Kelvane::GemSdk {

GemHmacKey GemHmacKey::FromValue(const Value &value) {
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

std::shared_ptr<IGemService> HostsideGemService::Service() {
    return CommonSdk::ScopedService::GetService<IGemService>();
}

}
