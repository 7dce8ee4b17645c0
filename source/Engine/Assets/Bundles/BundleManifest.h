#pragma once

#include "Foundation/Types.h"

#include <memory>
#include <string>
#include <vector>

namespace Norvex {

enum class AssetBundleBehavior : int32_t {
    BuiltIn,
    // Unasked, once the app is initialised.
    DownloadAutomatically,
    DownloadOnDemand
};

// What the manifest says of one bundle.
struct BundleManifest {
    std::string Name;
    // The version: 32 hexadecimal digits.
    std::string FileHash = {};
    AssetBundleBehavior Behavior = AssetBundleBehavior::BuiltIn;
    // The bundles that it needs, directly or through others, as bits of the AssetBundleNameMap.
    uint64_t Dependencies = 0;
    std::vector<std::string> AssetGuids = {};

    // For a bundle that no manifest lists: its hash is the MD5 of its name.
    static BundleManifest FromBundleNameWithGeneratedHash(const std::string &name);
    // A hash and guids that the other lacks stay.
    void OverrideContents(const BundleManifest &other);
    bool IsBuiltIn() const { return Behavior == AssetBundleBehavior::BuiltIn; }
    // The same version of the same bundle.
    bool operator==(const BundleManifest &other) const { return Name == other.Name && FileHash == other.FileHash; }

    static void Describe(TypeDescription<BundleManifest> type);
};

// None where the manifest has no such bundle.
using BundleEntry = std::shared_ptr<const BundleManifest>;

}
