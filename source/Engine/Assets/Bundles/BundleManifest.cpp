/*
 * Makes, merges and describes the entries of a manifest; the field and enum names given here are
 * those that a manifest file uses.
 */
#include "Engine/Assets/Bundles/BundleManifest.h"

#include "Foundation/Bytes.h"
#include "Foundation/Describe.h"

namespace Norvex {

DESCRIBED_ENUM(AssetBundleBehavior, "Norvex.AssetBundleBehavior", {"BuiltIn", AssetBundleBehavior::BuiltIn},
               {"DownloadAutomatically", AssetBundleBehavior::DownloadAutomatically},
               {"DownloadOnDemand", AssetBundleBehavior::DownloadOnDemand})

BundleManifest BundleManifest::FromBundleNameWithGeneratedHash(const std::string &name) {
    // MD5 has 16 bytes, so the text has the 32 digits of a FileHash. The same name gives the same
    // hash each time.
    return {name, ToHex(Md5(name)), AssetBundleBehavior::DownloadOnDemand};
}

void BundleManifest::OverrideContents(const BundleManifest &other) {
    // Copied even if they have default values: 0 in the other entry clears the dependencies here,
    // whereas an empty hash or guid list leaves the present one.
    Dependencies = other.Dependencies;
    Behavior = other.Behavior;
    if (!other.FileHash.empty())
        FileHash = other.FileHash;
    if (!other.AssetGuids.empty())
        AssetGuids = other.AssetGuids;
}

void BundleManifest::Describe(TypeDescription<BundleManifest> type) {
    type.Field<&BundleManifest::Name>("Name")
        .Field<&BundleManifest::Dependencies>("Dependencies")
        .Field<&BundleManifest::AssetGuids>("AssetGuids")
        .Field<&BundleManifest::FileHash>("FileHash")
        .Field<&BundleManifest::Behavior>("Behavior");
}

}
