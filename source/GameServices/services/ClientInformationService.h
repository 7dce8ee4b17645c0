/*
 * Declares how the client's identifiers are held on the device and how they are reported to the
 * backend. The local class combines an injectable service, the ClientInformation interface and a
 * persisted entry; the other derives from it and adds an out-of-band source. They meet in
 * protected virtual hooks such as SetDirty(), which the derived class overrides. Sending is
 * tracked by comparing the latest description with the one sent last, so a change made while a
 * request is under way is not taken as acknowledged.
 */
#pragma once

#include "GameServices/OptionalText.h"
#include "GameServices/oob/OOBManager.h"
#include "GameServices/persist/Persistence.h"
#include "GameServices/services/ClientInformation.h"

namespace gs::environment {
// Forward declarations are enough for these four types, as the header only holds references to
// them.
class Environment;
}
namespace gs::state {
class StateManager;
}
namespace gs::system {
class SystemAdapter;
class SystemServices;
}

namespace gs::services {

// The members of the client's description.
struct ClientInformationNames {
    static constexpr std::string_view Version = "version";
    static constexpr std::string_view ApiVersion = "api";
    static constexpr std::string_view StateVersion = "state";
    static constexpr std::string_view AppVersion = "app";
    static constexpr std::string_view OsVersion = "os";
    static constexpr std::string_view StoreVersion = "store";
    static constexpr std::string_view Device = "device";
    static constexpr std::string_view DeviceModel = "model";
    static constexpr std::string_view DeviceIdentifier = "id";
    static constexpr std::string_view DeviceMacAddress = "mac";
    static constexpr std::string_view DeviceOstrel = "ostrel";
    static constexpr std::string_view DevicePlatform = "platform";
    static constexpr std::string_view Locale = "locale";
    static constexpr std::string_view GameLocale = "gameLocale";
    static constexpr std::string_view TimeZone = "tz";
    static constexpr std::string_view Country = "country";
    static constexpr std::string_view Arbitrary = "arbitrary";
};

// Keeps the identifiers on the device, and tells no backend.
class LocalClientInformationService : public di::Service, public ClientInformation, public persist::Persistable {
public:
    static constexpr std::string_view PushNotificationDeviceIdentifier = "deviceToken";
    // This identifier is never stored.
    static constexpr std::string_view FacebookAccesssTokenIdentifier = "fbAccessToken";

    LocalClientInformationService(const environment::Environment &env, system::SystemServices &sys,
                                  persist::Persistence &persistence, system::SystemAdapter &adapter)
        : env(env), sys(sys), persistence(persistence), adapter(adapter) {}
    static void Describe(TypeDescription<LocalClientInformationService> type);
    void OnConstructed() override;

    void SetIdentifier(std::string_view name, const Value &value) override;
    using ClientInformation::GetIdentifier;
    // Declaring this override hides the other GetIdentifier functions of the base class from name
    // lookup; the using declaration above brings them back.
    Value GetIdentifier(std::string_view name) const override;
    Dictionary GetMap() const override;

    uint32_t PersistableVersion() const override { return 0; }
    void Recover(const std::string &key, uint32_t storedVersion, const Dictionary &data) override;
    // Hands over the whole of identifiers, so a value that must not be stored has to be kept out
    // of that dictionary.
    Dictionary Persist(const std::string &) override { return {{"i", identifiers}}; }

protected:
    // Called after every change.
    virtual void SetDirty() { RaiseInformationChanged(); }
    virtual OptionalText SocialId() const { return {}; }
    OptionalText OsVersion() const;

    const environment::Environment &env;
    system::SystemServices &sys;
    Dictionary identifiers;

private:
    // This object, like env, sys and the adapter, is held by reference and must outlive the
    // service.
    persist::Persistence &persistence;
    system::SystemAdapter &adapter;
    std::shared_ptr<persist::PersistenceHandle> handle;
};

// Also sends the client's description under the out-of-band key "h": with every request, until the backend has
// acknowledged the latest description.
class ClientInformationService : public LocalClientInformationService, public oob::OOBSource {
public:
    static constexpr int32_t APIVersion = 2;

    ClientInformationService(const environment::Environment &env, oob::OOBManager &oob, system::SystemServices &sys,
                             persist::Persistence &persistence, system::SystemAdapter &adapter,
                             state::StateManager &state)
        : LocalClientInformationService(env, sys, persistence, adapter), oob(oob), state(state) {}
    static void Describe(TypeDescription<ClientInformationService> type);
    void OnConstructed() override;

    Value OobBuildRequest() override;
    // The answer's content is ignored; only its arrival counts. If description A was sent and a
    // change has since put B into oobRequest, oobSent is still A, so oobDone stays false and B
    // remains to be sent.
    void OobProcessResponse(const Value &) override { oobDone = oobSent == oobRequest; }

private:
    // The base version is what calls RaiseInformationChanged(), so an override that doesn't reach
    // it drops that call.
    void SetDirty() override;
    OptionalText SocialId() const override;
    Dictionary BuildRequest() const;

    oob::OOBManager &oob;
    state::StateManager &state;
    // The client's latest description, a new dictionary after every change. It has been sent once oobSent is the same
    // one.
    Dictionary oobRequest;
    // Null at first, so it differs from oobRequest and an answer that comes before anything was
    // sent cannot set oobDone.
    Dictionary oobSent = nullptr;
    bool oobDone = false;
};

}
