#pragma once

#include "GameServices/metrics/HostsideProfiler.h"
#include "GameServices/system/SystemAdapter.h"
#include "Hostside/Device/AppIdentifier.h"
#include "Hostside/Device/Device.h"

namespace gs::system {

// The native side's activity that receives the links which open the app.
class IDeeplinkActivity {
public:
    virtual ~IDeeplinkActivity() = default;

    // Returns the links that arrived when nothing could receive them yet, and forgets them.
    virtual std::vector<std::string> TakeDeeplinks() = 0;
    // From now on each link goes to the scene object of this name, as the message DeeplinkCalled.
    virtual void SetGameObject(const std::string &name) = 0;
};

// The folders that the phone gives an app.
class AndroidDataPath {
public:
    enum class Paths { FilesDir, ExternalFilesDir };

    // Returns an empty path for ExternalFilesDir, which doesn't exist here.
    static std::filesystem::path GetPath(Paths dir);
};

// The SystemAdapter for phones. It gets most of its data from the engine layer.
class HostsideSystemAdapter : public SystemAdapter {
public:
    static void Describe(TypeDescription<HostsideSystemAdapter> type);
    // Must be called before the client starts. Without an activity, no links arrive.
    static void SetDeeplinkActivity(std::shared_ptr<IDeeplinkActivity> activity);

    void InitDeeplinks(HostsideSystemServicesComponent &component) override;
    void InitIdentifiers(services::ClientInformation &, const environment::Environment &) override {}
    void GetAdvertisingIdentifierAsync(const environment::Environment &env, DeviceInfo &device,
                                       const IdentifierCallback &callback) override;

    OptionalText GetBundleId() const override { return std::string(AppIdentifier::Current); }
    OptionalText GetMACAddress() const override;
    OptionalText GetVendorIdentifier() const override { return {}; }
    OptionalText GetUserId() const override;
    OptionalText GetDeviceFamily() const override { return "Android"; }
    Platform GetPlatform() const override { return Platform::Android; }
    bool IsMobilePlatform() const override;
    // This host has no other apps.
    bool AppInstalled(std::string_view) const override { return false; }
    metrics::Profiler &GetProfiler() override { return profiler; }

    bool CanStoreFiles() const override;
    int64_t GetDriveTotalSize() const override { return Device::TotalSpace(); }
    // In bytes. If the system doesn't tell, logs an error and returns 0.
    int64_t GetDriveAvailableFreeSpace() const override;
    std::vector<std::filesystem::path> AlternativePersistentDataPaths() const override;

private:
    metrics::HostsideProfiler profiler;
};

}
