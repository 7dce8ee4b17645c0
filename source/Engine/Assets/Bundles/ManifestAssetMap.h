#pragma once

#include "Engine/Assets/Bundles/AssetManifest.h"

namespace Norvex {

// Finds the bundle of an asset: the first in the manifest that lists the asset. But instead of a built-in bundle such
// as "winter/hats", it finds "winter" if that is a downloaded bundle.
class ManifestAssetMap {
public:
    // The manifest must live until the next call of Initialize.
    void Initialize(AssetManifest &manifest);

    // Return null, after an error in the log, for an unknown name or guid.
    BundleEntry GetBundleManifestByBundleName(std::string_view name);
    BundleEntry GetBundleManifestByAssetGuid(std::string_view guid);
    // Return null for an unknown name or guid, without an error in the log.
    BundleEntry TryGetBundleManifestByBundleName(std::string_view name);
    BundleEntry TryGetGetBundleManifestByAssetGuid(std::string_view guid);
    bool ContainsAssetGuid(std::string_view guid) { return TryGetGetBundleManifestByAssetGuid(guid) != nullptr; }

private:
    BundleEntry EnclosingDownload(const BundleEntry &entry) const;

    AssetManifest *manifest = nullptr;
    // The few assets that are listed in another bundle than that of their own directory, with the name of that bundle.
    std::map<std::string, std::string, std::less<>> movedAssets;
};

}
