#pragma once

#include "Foundation/Types.h"

#include <memory>
#include <string>
#include <vector>

namespace Norvex {

enum class AssetBundleBehavior : int32_t {
    BuiltIn,
    // Downloaded by itself once the app is initialised.
    DownloadAutomatically,
    DownloadOnDemand
};

// The manifest's entry for one bundle.
struct BundleManifest {
    std::string Name;
    // The version: 32 hexadecimal digits.
    std::string FileHash = {};
    AssetBundleBehavior Behavior = AssetBundleBehavior::BuiltIn;
    // The bundles that this one needs, directly or through others, as bits of the AssetBundleNameMap.
    uint64_t Dependencies = 0;
    std::vector<std::string> AssetGuids = {};

    // Makes an entry for a bundle that no manifest lists: its hash is the MD5 of its name.
    static BundleManifest FromBundleNameWithGeneratedHash(const std::string &name);
    // Copies everything but the name from the other entry; the hash and the guids only if that entry has them.
    void OverrideContents(const BundleManifest &other);
    bool IsBuiltIn() const { return Behavior == AssetBundleBehavior::BuiltIn; }
    bool operator==(const BundleManifest &other) const { return Name == other.Name && FileHash == other.FileHash; }

    static void Describe(TypeDescription<BundleManifest> type);
};

// What a search for a bundle returns; null if there is no such bundle.
using BundleEntry = std::shared_ptr<const BundleManifest>;

}
