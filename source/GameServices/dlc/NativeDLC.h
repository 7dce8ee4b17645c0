#pragma once

#include "GameServices/configurationv2/ConfigResult.h"
#include "GameServices/configurationv2/ConfigurationV2.h"
#include "GameServices/di/Service.h"
#include "GameServices/dlc/DLCAdapter.h"
#include "GameServices/environment/Environment.h"
#include "GameServices/log/Logger.h"
#include "GameServices/system/SystemServices.h"
#include "Hostside/Scene/Component.h"

namespace gs::dlc {

class NativeDLC;

// Receives the messages of the platform's downloader, which calls this component's methods by name. The argument is the
// name of an event and some fields, joined by commas; the last one is the package id.
class HostsideDLCComponent final : public Component {
public:
    enum class EventContentsType : int32_t { Errors, Paths, Mixed, DlcIdOnly };

    void onDLCEventReceived(const std::string &argument) { processEvent(argument, EventContentsType::DlcIdOnly); }
    void onDLCErrorEventReceived(const std::string &argument) { processEvent(argument, EventContentsType::Errors); }
    void onDLCFileEventReceived(const std::string &argument) { processEvent(argument, EventContentsType::Paths); }
    void onDLCFileErrorEventReceived(const std::string &argument) { processEvent(argument, EventContentsType::Mixed); }

    Ref<NativeDLC> DLC;

    static void Describe(TypeDescription<HostsideDLCComponent> type);

private:
    void processEvent(const std::string &argument, EventContentsType contents) const;
};

// Fetches the live configuration before it downloads a package, since the package is described there.
class NativeDLC final : public di::Service, public DLC {
public:
    // The time-out for fetching the configuration, in milliseconds. "timeout" in the descriptor sets another.
    static constexpr int32_t DEFAULT_TIMEOUT = 5000;

    NativeDLC(system::SystemServices &system, const environment::Environment &environment,
              configurationv2::ConfigurationV2 &configuration, DLCAdapter &adapter);
    ~NativeDLC() override { Dispose(); }
    static void Describe(TypeDescription<NativeDLC> type);
    void OnConstructed() override;

    void Start(const OptionalText &dlcID, const Dictionary &manifest, int32_t priority, bool forceUpdate) override;
    OptionalText ResolvePath(const std::string &pathname, bool dlcPriority) override;
    Listing GetDirectoryListing(const std::string &directory) override;
    void SetFileDownloadPriority(const std::string &pathname, int32_t priority, const std::string &dlcId) override;
    void FetchManifest(const std::string &dlcId) override;

private:
    friend HostsideDLCComponent;

    void OnDispose() override;
    void OnBackground() { adapter.ApplicationDidEnterBackground(); }
    void StartPackage(const std::string &processedId, const Dictionary &manifest, int32_t priority, bool forceUpdate);
    void ReportPollFailure(const configurationv2::ConfigResult &result, const OptionalText &dlcID);

    void OnInitError(const DLCEventArgs &args);
    void OnManifestReady(const DLCEventArgs &args);
    void OnManifestError(const DLCEventArgs &args);
    void OnFileDownloaded(const DLCEventArgs &args);
    void OnFileError(const DLCEventArgs &args);
    void OnDLCFinished(const DLCEventArgs &args);

    system::SystemServices &system;
    const environment::Environment &environment;
    configurationv2::ConfigurationV2 &configuration;
    DLCAdapter &adapter;
    const log::DefaultLogger logger;
    int32_t pollTimeout = DEFAULT_TIMEOUT;
    Ref<SceneObject> receiver;
};

}
