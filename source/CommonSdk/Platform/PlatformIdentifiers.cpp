/*
 * Writes identifiers as JSON and supplies the device id together with the advertising id, which is
 * asked for once and kept until Refresh.
 */
#include "CommonSdk/Platform/PlatformIdentifiers.h"

#include "Foundation/Describe.h"
#include "Foundation/Json.h"

namespace Kelvane::CommonSdk {

DESCRIBED_ENUM(DeviceIdType, "Kelvane.CommonSdk.Platform.DeviceIdType", {"Unknown", DeviceIdType::Unknown},
               {"AppleIdfv", DeviceIdType::AppleIdfv}, {"AndroidId", DeviceIdType::AndroidId})
DESCRIBED_ENUM(AdvertisingIdType, "Kelvane.CommonSdk.Platform.AdvertisingIdType",
               {"Unknown", AdvertisingIdType::Unknown}, {"AppleIdfa", AdvertisingIdType::AppleIdfa},
               {"GoogleAdvertisingId", AdvertisingIdType::GoogleAdvertisingId},
               {"AmazonAdvertisingId", AdvertisingIdType::AmazonAdvertisingId})

template <Enumeration IdType>
std::string PlatformId<IdType>::ToString() const {
    return Json::Stringify(Dictionary{{"Type", NameOf(type)}, {"Id", id.empty() ? Value() : Value(id)}});
}
// The body of ToString is visible only here, so each IdType that uses it needs such a line, or
// linking fails.
template struct PlatformId<DeviceIdType>;
template struct PlatformId<AdvertisingIdType>;

FuturePtr<PlatformIdentifiers> PlatformIdentifiersFactory::GetPlatformIdentifiers() {
    const std::lock_guard lock(mutex);
    if (!identifiers)
        identifiers = {deviceId, nativeIds->AdvertisingId()};
    return CompletedFuture(*executor, *identifiers);
}

void PlatformIdentifiersFactory::Refresh() {
    {
        const std::lock_guard lock(mutex);
        identifiers.reset();
    }
    // Raised without the lock, since a handler may call GetPlatformIdentifiers at once, which
    // takes it.
    RaiseChanged();
}

}
