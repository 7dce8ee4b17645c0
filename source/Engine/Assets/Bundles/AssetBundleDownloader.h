#pragma once

#include "Engine/Assets/Bundles/DownloadAssetBundleOperation.h"

namespace Norvex {

// Makes the address of a bundle on the content network, from the cdnURL of the environment or of the configuration: {0}
// is the platform and the app's version, {1} the bundle's name, {2} its hash.
class AssetBundlePathBuilder {
public:
    virtual ~AssetBundlePathBuilder() = default;
    // Returns an empty text, after an error in the log, if the cdnURL is malformed.
    virtual std::string CreateBundleURL(const BundleManifest &entry) const;
};

// Downloads bundles: the most urgent first, a few at a time, and at most one start in a frame. The screen stays awake
// until all are done.
class AssetBundleDownloader : public Target, private RoutineOwner {
public:
    using Operation = DownloadAssetBundleOperation;
    // The priority of bundles that the player waits for.
    static constexpr int32_t Immediate = std::numeric_limits<int32_t>::max();

    // Reads the limits from the configuration; later changes have no effect.
    AssetBundleDownloader();

    // Joins a running or waiting download of the same version, and raises its priority if need be.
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
