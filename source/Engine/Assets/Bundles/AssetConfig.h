#pragma once

#include "Engine/Assets/Bundles/BundleManifest.h"
#include "Engine/Services/Configuration/ConfigRoot.h"

namespace Norvex {

// The root "asset" of the live configuration: how bundles are downloaded, and which replace the app's own.
//
//     "b": {"title": HASH}                  versions to download, also of bundles that the app does not have
//     "h": {"snow": ["snow/flake"]}         the assets of bundles that the app does not have
//     "mo": "manifest_override_" + HASH     a bundle that holds a whole AssetManifest
class AssetConfig : public AbstractConfigRoot {
public:
    // Returns the current live configuration's settings for assets, or the defaults if it has none.
    static const AssetConfig &Current();

    int32_t defaultPixelsPerUnit = 0;
    // If not empty, replaces the environment's cdnURL.
    std::string mobileCDNOverride;
    // The shortest time between the starts of two downloads, in seconds.
    float downloadStartInterval = 0;
    int32_t maxSimultaneousDownloads = 4;
    std::vector<BundleManifest> OverrideBundleManifests;
    std::optional<BundleManifest> OverrideAssetManifestBundleManifest;

    bool HasOverriddenBundleManifests() const { return !OverrideBundleManifests.empty(); }
    void FromObject(const Value &value) override;

    static void Describe(TypeDescription<AssetConfig> type);
};

}
