/*
 * Describes the device and advertising identifiers of a machine and the factory that supplies
 * them. The factory reads the device id from the platform at its construction and the advertising
 * id at the first request, then answers from its copy. Refresh drops this copy and tells the
 * subscribers of IdentifiersChanged, who can then ask again.
 */
#pragma once

#include "CommonSdk/Executor/ExecutorExtensions.h"
#include "CommonSdk/Utils/SharedSignal.h"
#include "Foundation/Value.h"

namespace Kelvane::CommonSdk {

enum class DeviceIdType { Unknown, AppleIdfv, AndroidId };
enum class AdvertisingIdType { Unknown, AppleIdfa, GoogleAdvertisingId, AmazonAdvertisingId };

// An identifier and its kind. If either is missing, Create returns an empty PlatformId.
template <Enumeration IdType>
struct PlatformId {
    static PlatformId Create(IdType type, std::string id) {
        // So a PlatformId from Create has either both parts or neither: AndroidId with an empty id
        // gives Unknown and an empty id.
        return type == IdType::Unknown || id.empty() ? PlatformId() : PlatformId{type, std::move(id)};
    }
    // As JSON.
    std::string ToString() const;

    bool operator==(const PlatformId &) const = default;

    IdType type = IdType::Unknown;
    std::string id;
};
using DeviceId = PlatformId<DeviceIdType>;
using AdvertisingId = PlatformId<AdvertisingIdType>;

struct PlatformIdentifiers {
    CommonSdk::DeviceId deviceId;
    CommonSdk::AdvertisingId advertisingId;
};

class IPlatformIdentifiersNative {
public:
    virtual ~IPlatformIdentifiersNative() = default;
    // The type needs CommonSdk:: in front, since DeviceId alone means the method in this class.
    virtual CommonSdk::DeviceId DeviceId() = 0;
    virtual CommonSdk::AdvertisingId AdvertisingId() = 0;
};

// For machines without such identifiers, such as desktops.
class UnknownPlatformIdentifiersNative : public IPlatformIdentifiersNative {
public:
    CommonSdk::DeviceId DeviceId() override { return {}; }
    CommonSdk::AdvertisingId AdvertisingId() override { return {}; }
};

class IPlatformIdentifiersFactory {
public:
    virtual ~IPlatformIdentifiersFactory() = default;
    virtual FuturePtr<PlatformIdentifiers> GetPlatformIdentifiers() = 0;
    virtual CommonSdk::DeviceId DeviceId() const = 0;
    // The advertising id will be requested again at its next use.
    virtual void Refresh() = 0;

    SharedSignal<IPlatformIdentifiersFactory> IdentifiersChanged;

protected:
    void RaiseChanged() { IdentifiersChanged.Raise(); }
};

class PlatformIdentifiersFactory : public IPlatformIdentifiersFactory {
public:
    // deviceId is read through the member, since the parameter has been moved from by then. This
    // relies on nativeIds being declared before deviceId.
    PlatformIdentifiersFactory(std::shared_ptr<IPlatformIdentifiersNative> nativeIds,
                               std::shared_ptr<IExecutor> executor)
        : nativeIds(std::move(nativeIds)), executor(std::move(executor)), deviceId(this->nativeIds->DeviceId()) {}

    FuturePtr<PlatformIdentifiers> GetPlatformIdentifiers() override;
    CommonSdk::DeviceId DeviceId() const override { return deviceId; }
    void Refresh() override;

private:
    const std::shared_ptr<IPlatformIdentifiersNative> nativeIds;
    const std::shared_ptr<IExecutor> executor;
    // Never changes, so DeviceId reads it without the lock.
    const CommonSdk::DeviceId deviceId;
    std::mutex mutex;
    // Guarded by mutex. Empty before the first request and after Refresh.
    std::optional<PlatformIdentifiers> identifiers;
};

class NullPlatformIdentifiersFactory : public PlatformIdentifiersFactory {
public:
    explicit NullPlatformIdentifiersFactory(std::shared_ptr<IExecutor> executor)
        : PlatformIdentifiersFactory(std::make_shared<UnknownPlatformIdentifiersNative>(), std::move(executor)) {}
};

}
