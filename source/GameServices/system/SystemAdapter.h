#pragma once

#include "Foundation/Types.h"
#include "GameServices/metrics/Profiler.h"
#include "GameServices/system/DeviceInfo.h"

#include <filesystem>
#include <vector>

namespace gs::environment {
class Environment;
}
namespace gs::services {
class ClientInformation;
}

namespace gs::system {

class HostsideSystemServicesComponent;

// Answers what only the operating system knows.
class SystemAdapter {
public:
    using IdentifierCallback = Delegate<void(const OptionalText &identifier)>;

    virtual ~SystemAdapter() = default;

    // Passes the links that started the app to the component, which also gets all later ones.
    virtual void InitDeeplinks(HostsideSystemServicesComponent &component) = 0;
    // Sets identifiers that only this platform has.
    virtual void InitIdentifiers(services::ClientInformation &info, const environment::Environment &env) = 0;
    virtual void GetAdvertisingIdentifierAsync(const environment::Environment &env, DeviceInfo &device,
                                               const IdentifierCallback &callback) = 0;

    virtual OptionalText GetBundleId() const = 0;
    virtual OptionalText GetMACAddress() const = 0;
    virtual OptionalText GetVendorIdentifier() const = 0;
    virtual OptionalText GetUserId() const = 0;
    virtual OptionalText GetDeviceFamily() const = 0;
    virtual Platform GetPlatform() const = 0;
    virtual bool IsMobilePlatform() const = 0;
    virtual bool AppInstalled(std::string_view scheme) const = 0;
    virtual metrics::Profiler &GetProfiler() = 0;

    virtual bool CanStoreFiles() const = 0;
    // The size of the storage that holds the app's data, in bytes. Any thread may call this.
    virtual int64_t GetDriveTotalSize() const = 0;
    virtual int64_t GetDriveAvailableFreeSpace() const = 0;
    virtual std::vector<std::filesystem::path> AlternativePersistentDataPaths() const = 0;
};

// For use without a device: nothing is known, and no files can be stored.
class NullSystemAdapter : public SystemAdapter {
public:
    static void Describe(TypeDescription<NullSystemAdapter> type);

    void InitDeeplinks(HostsideSystemServicesComponent &) override {}
    void InitIdentifiers(services::ClientInformation &, const environment::Environment &) override {}
    void GetAdvertisingIdentifierAsync(const environment::Environment &, DeviceInfo &,
                                       const IdentifierCallback &callback) override {
        callback(std::nullopt);
    }
    OptionalText GetBundleId() const override { return {}; }
    OptionalText GetMACAddress() const override { return {}; }
    OptionalText GetVendorIdentifier() const override { return {}; }
    OptionalText GetUserId() const override { return {}; }
    OptionalText GetDeviceFamily() const override { return {}; }
    Platform GetPlatform() const override { return Platform::Undefined; }
    bool IsMobilePlatform() const override { return false; }
    bool AppInstalled(std::string_view) const override { return false; }
    metrics::Profiler &GetProfiler() override { return profiler; }
    bool CanStoreFiles() const override { return false; }
    int64_t GetDriveTotalSize() const override { return 0; }
    int64_t GetDriveAvailableFreeSpace() const override { return 0; }
    std::vector<std::filesystem::path> AlternativePersistentDataPaths() const override { return {}; }

private:
    metrics::NullProfiler profiler;
};

}
