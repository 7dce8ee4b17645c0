#pragma once

#include "GameServices/analytics/Analytics.h"
#include "GameServices/analytics/MTXTrackingData.h"

namespace gs::environment {
class Environment;
}
namespace gs::net {
class Network;
}
namespace gs::persist {
class Persistence;
}
namespace gs::services {
class ClientInformation;
}
namespace gs::state {
class StateManager;
}
namespace gs::system {
class SystemServices;
}

namespace gs::analytics {

// What analytics are told about the device and its user. Each platform has a subclass.
class PlatformHelper {
public:
    using Callback = Analytics::Callback;

    virtual ~PlatformHelper() = default;

    virtual OptionalText GetPlatformName() const = 0;
    virtual OptionalText GetUserId() const = 0;
    // The user's first id. It stays the same as long as the app is installed.
    virtual OptionalText GetRealUserId() = 0;
    // GetQueryData and GetAllAtributes return new dictionaries at every call.
    virtual Dictionary GetQueryData() const = 0;
    virtual Dictionary GetAllAtributes() const = 0;
    virtual Dictionary GetAllUserId() const = 0;
    virtual OptionalText GetSource() const = 0;
    // Posts a purchase. The callback, which may be null, hears whether the backend has recorded this very product.
    virtual void RecordTransaction(uint32_t internalId, const MTXTrackingData &trackingData, Callback callback) = 0;
    virtual bool DelayStartSession() const = 0;
    virtual OptionalText GetAdvertisingId() const = 0;

    bool CompressRequests = false;
};

class PlatformHelperFactory {
public:
    // Throws an APIError if the platform has no helper.
    static std::unique_ptr<PlatformHelper> CreatePlatformHelper(const environment::Environment &env,
                                                                system::SystemServices &sys, state::StateManager &state,
                                                                net::Network &network,
                                                                const services::ClientInformation &info,
                                                                persist::Persistence &persistence);
};

}
