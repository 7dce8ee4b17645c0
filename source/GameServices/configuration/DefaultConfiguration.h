#pragma once

#include "GameServices/bootstrap/Bootstrap.h"
#include "GameServices/companion/Companion.h"
#include "GameServices/configuration/Configuration.h"
#include "GameServices/connection/Connection.h"
#include "GameServices/environment/Environment.h"
#include "GameServices/oob/OOBManager.h"
#include "GameServices/persist/Persistence.h"
#include "GameServices/system/SystemServices.h"

namespace gs::filter {
class PollingCallInIntervalFilter;
}

namespace gs::configuration {

// Keeps the configuration in step with the backend, and saves it on the device. A new device starts with "config0" from
// the startup information. Full copies and deltas come with the answers to other requests, and are acknowledged by
// their version.
class DefaultConfiguration : public di::Service,
                             public Configuration,
                             public oob::OOBSource,
                             public persist::Persistable,
                             public companion::CompanionDataReceiver {
public:
    struct ConfigResult {
        bool Error;
        std::string Message;
        std::optional<ConfigChangeType> ChangeType;
    };
    // Called after an answer has changed the configuration. The caller of OobProcessResponse can pass it in
    // data["callback"], boxed.
    using ResultCallback = Delegate<void(const ConfigResult &result)>;

    static constexpr std::string_view OOB_KEY = "c";
    static constexpr std::string_view POLL_SOURCE = "configV1-poll";
    static constexpr std::string_view CONFIG_FINGERPRINT_NOT_DETERMINED = "-1";
    static constexpr int32_t DEFAULT_POLL_TIMEOUT = 5000;
    static constexpr int64_t DEFAULT_BSP_RETRY = 10000;

    DefaultConfiguration(environment::Environment &env, persist::Persistence &persistence, oob::OOBManager &oob,
                         companion::CompanionMessagesNotifier &notifier, connection::Connection &conn,
                         system::SystemServices &sys);
    ~DefaultConfiguration() override;
    void OnConstructed() override;

    Dictionary Data() const override { return overlay ? overlayConfig : publicConfig; }
    // 0 until the backend has sent a configuration.
    int32_t Version() const { return version; }
    std::vector<std::string> Labels() const override { return labels; }
    OptionalText ConfigFingerprint() const override { return configFingerprint; }
    bool ConfigSourceReady() const override { return configFingerprint != CONFIG_FINGERPRINT_NOT_DETERMINED; }
    bool ConfigSourceBridgeEnabled() const override;
    Dictionary Overlay() const override { return overlay; }
    // A new overlay is added to the earlier ones, which last until the next change from the backend.
    void SetOverlay(const Dictionary &overlay) override;
    void Poll(PollCallback callback, int32_t timeout = -1) override;

    Value OobBuildRequest() override;
    void OobProcessResponse(const Value &data) override;
    uint32_t PersistableVersion() const override { return 1; }
    void Recover(const std::string &key, uint32_t storedVersion, const Dictionary &data) override;
    Dictionary Persist(const std::string &key) override;
    void OnCompanionDataReceived(std::string_view messageType, const Value &data) override;

    static void Describe(TypeDescription<DefaultConfiguration> type);

protected:
    // The answer has the version under "v" and the tree under `key`.
    void ApplyFullCopy(const Dictionary &answer, std::string_view key, const ResultCallback &callback);

private:
    // What is added to the next request to the backend: nothing, the version received, a call for the whole
    // configuration, or a call for the first one. The numbers are saved, so they must not change.
    enum OobState : int32_t { OOB_IDLE, OOB_ACK, OOB_REQUEST_FULL, OOB_BOOTSTRAP };

    void StartFromDescriptor();
    void ApplyDelta(const Dictionary &answer, const ResultCallback &callback);
    void Accept(int32_t newVersion, const Dictionary &tree, ConfigChangedArgs change);
    void SetConfig(const Dictionary &tree);
    void ApplyOverlay();
    void SetLabels(const Value &list);
    void SetFingerprint(OptionalText fingerprint);
    void Save();

    environment::Environment &env;
    persist::Persistence &persistence;
    oob::OOBManager &oob;
    companion::CompanionMessagesNotifier &notifier;
    connection::Connection &conn;
    system::SystemServices &sys;
    std::shared_ptr<persist::PersistenceHandle> handle;
    std::unique_ptr<filter::PollingCallInIntervalFilter> pollRateLimitDynamicFilter;

    int32_t version = 0;
    // The tree that the backend's deltas are applied to. Readers get copies, so that they can't change it.
    Dictionary config = nullptr;
    Dictionary publicConfig = nullptr;
    Dictionary overlay = nullptr;
    Dictionary overlayConfig = nullptr;
    std::vector<std::string> labels;
    OptionalText configFingerprint{CONFIG_FINGERPRINT_NOT_DETERMINED};

    OobState oobState = OOB_IDLE;
    bool disableUpdates = false;
    int64_t lastBootstrapRequestTime = -1;
    int64_t bspRetryTime = DEFAULT_BSP_RETRY;
};

// For the web, where the first configuration comes with the server's bootstrap answer.
class WebConfiguration final : public DefaultConfiguration, public bootstrap::Bootstrappable {
public:
    using DefaultConfiguration::DefaultConfiguration;

    std::string_view BootstrapKey() const override { return OOB_KEY; }
    // Returns an empty dictionary and not null, since only services with a request get an answer.
    Dictionary BootstrapRequest() override { return {}; }
    void OnBootstrap(const Dictionary &answer) override { ApplyFullCopy(answer, "d", nullptr); }

    static void Describe(TypeDescription<WebConfiguration> type);
};

}
