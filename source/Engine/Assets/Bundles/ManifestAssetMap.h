#pragma once

#include "Engine/Assets/Bundles/AssetManifest.h"

namespace Norvex {

// Finds the bundle of an asset. That is the first in the manifest to list it, unless this is a directory inside a
// downloaded bundle, which stands in for all that lies below it.
class ManifestAssetMap {
public:
    // The manifest must last until the next call.
    void Initialize(AssetManifest &manifest);

    // None, after an error in the log, for what is unknown.
    BundleEntry GetBundleManifestByBundleName(std::string_view name);
    BundleEntry GetBundleManifestByAssetGuid(std::string_view guid);
    // The same in silence.
    BundleEntry TryGetBundleManifestByBundleName(std::string_view name);
    BundleEntry TryGetGetBundleManifestByAssetGuid(std::string_view guid);
    bool ContainsAssetGuid(std::string_view guid) { return TryGetGetBundleManifestByAssetGuid(guid) != nullptr; }

private:
    BundleEntry EnclosingDownload(const BundleEntry &entry) const;

    AssetManifest *manifest = nullptr;
    // The few assets that are listed elsewhere than in their own directory, with the name of the bundle.
    std::map<std::string, std::string, std::less<>> movedAssets;
};

}
