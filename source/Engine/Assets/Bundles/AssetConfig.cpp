/*
 * Reads the asset configuration from a dictionary and gives access to the current one. Current
 * looks the configuration up anew on each call, and falls back to a shared default object if there
 * is no cache of roots or no such root in it.
 */
#include "Engine/Assets/Bundles/AssetConfig.h"

#include "Engine/Services/Configuration/ConfigRootCache.h"
#include "Engine/Services/Services.h"

namespace Norvex {

namespace {

constexpr size_t bundleHashLength = 32;

std::string TextOrEmpty(const Value *value) { return value && value->IsText() ? std::string(value->AsText()) : ""; }

std::vector<std::string> GuidsIn(const Value *list) {
    std::vector<std::string> guids;
    // Anything but a list gives no entries. An element that can't be converted becomes an empty
    // text, so the positions are kept.
    for (const Value &guid : list && list->IsList() ? list->AsList() : List())
        guids.push_back(TryConvert<std::string>(guid).value_or(""));
    return guids;
}

}

const AssetConfig &AssetConfig::Current() {
    static const AssetConfig defaults;
    const ConfigRootCache *roots = Services::Container().ResolveOpt<ConfigRootCache>();
    const AssetConfig *root = roots ? roots->TryGet<AssetConfig>() : nullptr;
    return root ? *root : defaults;
}

void AssetConfig::FromObject(const Value &value) {
    // Comes before the early return, so even an empty value drops this override, while the other
    // fields keep their values.
    OverrideAssetManifestBundleManifest.reset();
    if (!value.IsDictionary() || value.AsDictionary().IsEmpty())
        return;
    const ConfigReader reader(value);
    reader.Read("defaultPixelsPerUnit", defaultPixelsPerUnit)
        .Read("downloadStartInterval", downloadStartInterval)
        .Read("maxSimultaneousDownloads", maxSimultaneousDownloads);
    // A missing key keeps the former address; a key whose value is not text clears it.
    if (const Value *address = reader.Find("mobileCDNOverride"))
        mobileCDNOverride = TextOrEmpty(address);

    // Rebuilt on each read, so without "b" the list ends up empty.
    OverrideBundleManifests.clear();
    const Value *versions = reader.Find("b");
    // "b" maps names to hashes, and "h" holds a list of GUIDs under the same name.
    for (const auto &[name, hash] : versions && versions->IsDictionary() ? versions->AsDictionary() : Dictionary())
        OverrideBundleManifests.push_back({std::string(name), TextOrEmpty(&hash), AssetBundleBehavior::DownloadOnDemand,
                                           0, GuidsIn(reader.Section("h").Find(name))});

    // A text of 40 characters gives hashStart 8: characters 0 to 6 are the name, 7 is a separator
    // that is dropped, and the last 32 are the hash. The size check also keeps hashStart - 1 from
    // wrapping around.
    if (const std::string both = TextOrEmpty(reader.Find("mo")); both.size() > bundleHashLength) {
        const size_t hashStart = both.size() - bundleHashLength;
        OverrideAssetManifestBundleManifest = BundleManifest{both.substr(0, hashStart - 1), both.substr(hashStart)};
    }
}

void AssetConfig::Describe(TypeDescription<AssetConfig> type) { type.Mark(ConfigRootAttribute{"asset"}); }
DESCRIBED_TYPE(AssetConfig, "Norvex.AssetConfig")
DESCRIBED_TYPE(ConfigRootHandler<AssetConfig>, "Norvex.AssetConfigHandler")

}
