#include "Engine/Assets/Bundles/ManifestAssetMap.h"

#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"

namespace Norvex {

static BundleEntry ReportIfUnknown(BundleEntry entry, std::string_view kind, std::string_view key) {
    if (!entry)
        Services::GetLogger<ManifestAssetMap>().Error("Unable to locate requested {0}: {1}", kind, key);
    return entry;
}

void ManifestAssetMap::Initialize(AssetManifest &newManifest) {
    manifest = &newManifest;
    assetMap.clear();
    for (const BundleEntry &entry : manifest->Bundles())
        for (const std::string &guid : entry->AssetGuids)
            assetMap.emplace(guid, entry->Name);
}

BundleEntry ManifestAssetMap::GetBundleManifestByBundleName(std::string_view name) {
    return ReportIfUnknown(TryGetBundleManifestByBundleName(name), "bundle", name);
}

BundleEntry ManifestAssetMap::GetBundleManifestByAssetGuid(std::string_view guid) {
    return ReportIfUnknown(TryGetGetBundleManifestByAssetGuid(guid), "asset", guid);
}

BundleEntry ManifestAssetMap::TryGetBundleManifestByBundleName(std::string_view name) {
    return manifest->HasBundle(name) ? manifest->GetBundleWithName(name) : manifest->ListBundle(name);
}

BundleEntry ManifestAssetMap::TryGetGetBundleManifestByAssetGuid(std::string_view identifier) {
    const std::string_view guid = identifier.substr(0, identifier.find('#'));
    if (const auto known = assetMap.find(guid); known != assetMap.end())
        return EnclosingDownload(manifest->GetBundleWithName(known->second));
    const BundleEntry entry = manifest->ListAsset(guid);
    if (!entry)
        return nullptr;
    assetMap.emplace(guid, entry->Name);
    return EnclosingDownload(entry);
}

BundleEntry ManifestAssetMap::EnclosingDownload(const BundleEntry &entry) const {
    for (std::string_view name = entry->Name;; name = name.substr(0, name.rfind('/'))) {
        if (const BundleEntry outer = manifest->GetBundleWithName(name); outer && !outer->IsBuiltIn())
            return outer;
        if (name.find('/') == name.npos)
            return entry;
    }
}

}
