#pragma once

#include "Engine/Assets/Bundles/DownloadAssetBundleOperation.h"

namespace Norvex {

// Makes the address of a bundle on the content network, from the environment's cdnURL or the configuration's: {0} is
// the platform and the app's version, {1} the bundle's name, {2} its hash.
class AssetBundlePathBuilder {
public:
    virtual ~AssetBundlePathBuilder() = default;
    // Empty, after an error in the log, where the template is broken.
    virtual std::string CreateBundleURL(const BundleManifest &entry) const;
};

// The queue of downloads: the most urgent first, a few at a time, and one start in a frame. The screen stays awake
// while it works.
class AssetBundleDownloader : public Target, private RoutineOwner {
public:
    using Operation = DownloadAssetBundleOperation;
    // For what a player waits for.
    static constexpr int32_t Immediate = std::numeric_limits<int32_t>::max();

    // It keeps the limits that the configuration has now.
    AssetBundleDownloader();

    // Joins a download of the same version, and raises its priority if need be.
    std::shared_ptr<Operation> Download(const BundleManifest &entry, Operation::Callback callback,
                                        int32_t priority = 0);
    std::shared_ptr<Operation> DownloadImmediately(const BundleManifest &entry, Operation::Callback callback) {
        return Download(entry, std::move(callback), Immediate);
    }
    void CancelDownload(const BundleManifest &entry);
    std::string GetDownloadUrlForBundle(const BundleManifest &entry) const {
        return assetBundlePathBuilder.CreateBundleURL(entry);
    }

private:
    std::shared_ptr<Operation> Find(const BundleManifest &entry) const;
    Routine DownloadMonitor();
    void StartNextDownload(float &lastStartTime);
    void UpdateOperations();

    const AssetBundlePathBuilder assetBundlePathBuilder;
    const size_t maxSimultaneousDownloads;
    const float intervalBetweenDownloads;
    std::vector<std::shared_ptr<Operation>> active;
    std::vector<std::shared_ptr<Operation>> pending;
    Routine monitor;
};

}
