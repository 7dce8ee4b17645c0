/*
 * Answers which bundle serves an asset, and keeps only the exceptions in a map. Initialize must
 * run first, since every lookup reads the manifest that it stores. A lookup by guid takes the
 * bundle named in movedAssets or else the asset's own directory, checks that it lists the asset,
 * and then climbs to an enclosing downloaded bundle.
 */
#include "Engine/Assets/Bundles/ManifestAssetMap.h"

#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"

#include <algorithm>
#include <ranges>

namespace Norvex {

static BundleEntry ReportIfUnknown(BundleEntry entry, std::string_view kind, std::string_view key) {
    if (!entry)
        Services::GetLogger<ManifestAssetMap>().Error("Unable to locate requested {0}: {1}", kind, key);
    return entry;
}

void ManifestAssetMap::Initialize(AssetManifest &newManifest) {
    manifest = &newManifest;
    movedAssets.clear();
    // Goes backwards, so that the first bundle that lists an asset counts.
    for (const BundleEntry &entry : std::views::reverse(manifest->Bundles())) {
        // If "winter/cap" is listed by "promo" and later by "winter", its own directory, the walk
        // meets "winter" first and "promo" last, so "promo" stays in the map. In the other order,
        // "winter" erases it.
        for (const std::string &guid : entry->AssetGuids) {
            if (entry->Name != AssetManifest::DirectoryOf(guid))
                movedAssets.insert_or_assign(guid, entry->Name);
            else if (!movedAssets.empty())
                movedAssets.erase(guid);
        }
    }
}

BundleEntry ManifestAssetMap::GetBundleManifestByBundleName(std::string_view name) {
    return ReportIfUnknown(TryGetBundleManifestByBundleName(name), "bundle", name);
}

BundleEntry ManifestAssetMap::GetBundleManifestByAssetGuid(std::string_view guid) {
    return ReportIfUnknown(TryGetGetBundleManifestByAssetGuid(guid), "asset", guid);
}

BundleEntry ManifestAssetMap::TryGetBundleManifestByBundleName(std::string_view name) {
    return manifest->GetBundleWithName(name);
}

BundleEntry ManifestAssetMap::TryGetGetBundleManifestByAssetGuid(std::string_view identifier) {
    // Cuts "cap#red" to "cap". Without a '#', find gives npos and the whole text stays.
    const std::string_view guid = identifier.substr(0, identifier.find('#'));
    const auto moved = movedAssets.find(guid);
    const std::string_view bundle = moved != movedAssets.end() ? moved->second : AssetManifest::DirectoryOf(guid);
    BundleEntry entry = manifest->GetBundleWithName(bundle);
    if (!entry || std::ranges::find(entry->AssetGuids, guid) == entry->AssetGuids.end())
        entry = manifest->ListAsset(guid);
    return entry ? EnclosingDownload(entry) : nullptr;
}

BundleEntry ManifestAssetMap::EnclosingDownload(const BundleEntry &entry) const {
    for (std::string_view name = entry->Name;; name = name.substr(0, name.rfind('/'))) {
        if (const BundleEntry outer = manifest->GetBundleWithName(name); outer && !outer->IsBuiltIn())
            return outer;
        // Needed before the next cut: without a slash, rfind gives npos, so the name would stay
        // the same and the loop would never end.
        if (name.find('/') == name.npos)
            return entry;
    }
}

}
