#pragma once

#include "GameServices/analytics/PlatformHelper.h"
#include "GameServices/di/Service.h"
#include "GameServices/log/Logger.h"
#include "GameServices/net/Network.h"
#include "GameServices/persist/Persistence.h"
#include "GameServices/system/DeviceInfo.h"

namespace gs::analytics {

// Posts purchases to the backend, and checks whether the answer confirms them.
class PostingPlatformHelper : public di::Service, public PlatformHelper {
public:
    static constexpr std::string_view AndroidTransactions = "{server}/android_microtransactions/record_transaction.php";
    static constexpr std::string_view IOSTransactions = "{server}/microtransactions_no_udid/record_transaction.php";

    PostingPlatformHelper(net::Network &network, std::string_view address) : network(network), _baseMtxUrl(address) {}

    void RecordTransaction(uint32_t internalId, const MTXTrackingData &trackingData, Callback callback) override;

protected:
    // Adds this platform's fields to a purchase.
    virtual void Complete(const Dictionary &params) const = 0;
    // Whether a post that has not arrived is sent a second time.
    virtual bool Resends() const { return true; }

    const log::DefaultLogger logger = LoggerFactory::GetLogger("gs.analytics.PlatformHelper");

private:
    void Post(const Dictionary &params, const Dictionary &headers, const Callback &callback, int32_t attempts);
    bool IsConfirmed(const net::NetworkResponse &response, const Dictionary &params) const;

    static constexpr int32_t timeOut = 10000;

    net::Network &network;
    const std::string _baseMtxUrl;
};

// Stores the first id that the user had.
class StoredUserHelper : public PostingPlatformHelper, public persist::Persistable {
public:
    StoredUserHelper(const system::DeviceInfo &deviceInfo, net::Network &network, persist::Persistence &persistence,
                     std::string_view address)
        : PostingPlatformHelper(network, address), deviceInfo(deviceInfo), persistence(persistence) {}
    void OnConstructed() override { handle = persistence.Register(*this); }

    OptionalText GetUserId() const override { return userId; }
    OptionalText GetRealUserId() override;
    Dictionary GetAllAtributes() const override;

    uint32_t PersistableVersion() const override { return 0; }
    void Recover(const std::string &key, uint32_t storedVersion, const Dictionary &data) override;
    Dictionary Persist(const std::string &key) override { return {{"storedUserId", ToValue(storedUserId)}}; }

protected:
    const system::DeviceInfo &deviceInfo;
    OptionalText userId;

private:
    persist::Persistence &persistence;
    std::shared_ptr<persist::PersistenceHandle> handle;
    OptionalText storedUserId;
};

// Phones and tablets are identified by their advertising id.
class MobilePlatformHelper : public StoredUserHelper {
public:
    MobilePlatformHelper(const system::DeviceInfo &deviceInfo, const state::StateManager &stateMgr,
                         net::Network &network, persist::Persistence &persistence, std::string_view address)
        : StoredUserHelper(deviceInfo, network, persistence, address), stateMgr(stateMgr) {}

    OptionalText GetSource() const override { return std::nullopt; }
    bool DelayStartSession() const override { return false; }
    OptionalText GetAdvertisingId() const override { return deviceInfo.AdvertisingIdentifier(); }

protected:
    const state::StateManager &stateMgr;
};

class AndroidPlatformHelper final : public MobilePlatformHelper {
public:
    AndroidPlatformHelper(const environment::Environment &env, system::DeviceInfo &deviceInfo,
                          const state::StateManager &stateMgr, net::Network &network,
                          const services::ClientInformation &info, persist::Persistence &persistence);
    static void Describe(TypeDescription<AndroidPlatformHelper> type);

    OptionalText GetPlatformName() const override { return "Android"; }
    Dictionary GetQueryData() const override;
    Dictionary GetAllUserId() const override;

private:
    void Complete(const Dictionary &params) const override { params.Set("iphone_id", ToValue(userId)); }
    // Called when the advertising id is known, which may be after the start.
    void OnAdvertisingIDReady();

    OptionalText gameIDFA;
    OptionalText androidId;
};

class iOSPlatformHelper final : public MobilePlatformHelper {
public:
    iOSPlatformHelper(const system::DeviceInfo &deviceInfo, const state::StateManager &stateMgr, net::Network &network,
                      persist::Persistence &persistence);
    static void Describe(TypeDescription<iOSPlatformHelper> type);

    OptionalText GetPlatformName() const override { return "iOS"; }
    Dictionary GetQueryData() const override;
    Dictionary GetAllUserId() const override;

private:
    void Complete(const Dictionary &params) const override;
};

// The base of the desktop platforms, which differ only in their names.
class StandalonePlatformHelper : public StoredUserHelper {
public:
    StandalonePlatformHelper(const system::DeviceInfo &deviceInfo, net::Network &network,
                             const services::ClientInformation &info, persist::Persistence &persistence);

    Dictionary GetQueryData() const override;
    Dictionary GetAllUserId() const override;
    OptionalText GetSource() const override;
    bool DelayStartSession() const override { return true; }
    OptionalText GetAdvertisingId() const override { return std::nullopt; }

private:
    void Complete(const Dictionary &params) const override;

    const services::ClientInformation &info;
};

class WindowsPlatformHelper final : public StandalonePlatformHelper {
public:
    using StandalonePlatformHelper::StandalonePlatformHelper;
    static void Describe(TypeDescription<WindowsPlatformHelper> type);
    OptionalText GetPlatformName() const override { return "Windows"; }
};

class OSXPlatformHelper final : public StandalonePlatformHelper {
public:
    using StandalonePlatformHelper::StandalonePlatformHelper;
    static void Describe(TypeDescription<OSXPlatformHelper> type);
    OptionalText GetPlatformName() const override { return "OSX"; }
};

class LinuxPlatformHelper final : public StandalonePlatformHelper {
public:
    using StandalonePlatformHelper::StandalonePlatformHelper;
    static void Describe(TypeDescription<LinuxPlatformHelper> type);
    OptionalText GetPlatformName() const override { return "Linux"; }
};

// Knows the user by the social network that shows the game, and stores nothing.
class WebPlatformHelper final : public PostingPlatformHelper {
public:
    // Throws a DataError if the startup information has no "socialId".
    WebPlatformHelper(const environment::Environment &env, net::Network &network,
                      const services::ClientInformation &info);

    OptionalText GetPlatformName() const override;
    OptionalText GetUserId() const override { return userId; }
    OptionalText GetRealUserId() override { return userId; }
    Dictionary GetQueryData() const override { return GetAllAtributes(); }
    Dictionary GetAllAtributes() const override;
    Dictionary GetAllUserId() const override { return {{"facebookId", ToValue(userId)}}; }
    OptionalText GetSource() const override;
    bool DelayStartSession() const override { return true; }
    OptionalText GetAdvertisingId() const override { return std::nullopt; }

private:
    void Complete(const Dictionary &params) const override { params.Set("iphone_id", ToValue(userId)); }
    bool Resends() const override { return false; }

    const services::ClientInformation &info;
    OptionalText userId;
};

}
