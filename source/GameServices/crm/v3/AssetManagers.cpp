/*
 * Two ways to have campaign files at hand early: one hands the list to the DLC downloader and
 * later maps a path to the local copy, the other just requests the addresses over the network.
 */
#include "GameServices/crm/v3/AssetManagers.h"

#include "Foundation/Describe.h"
#include "Foundation/Text.h"
#include "Foundation/Uri.h"
#include "GameServices/dlc/DLC.h"
#include "GameServices/net/Network.h"

#include <algorithm>
#include <filesystem>

namespace gs::crm::v3 {

Dictionary DLCAssetManager::GenerateManifestWith(const std::vector<std::string> &files) {
    const List entries;
    for (const std::string &file : files)
        entries.Add(Dictionary{{"name", file}});
    return {{"dlc", Dictionary{{"contentUrl", ""}, {"files", entries}}}};
}

void DLCAssetManager::LoadAssets(const std::vector<std::string> &files) {
    dlc.Start("crm_v3", GenerateManifestWith(files), 1, true);
}

OptionalText DLCAssetManager::resolvePath(const OptionalText &path) {
    // Doubled slashes are merged before the lookup, so "a//b.png" is sought as "a/b.png". A null
    // path is looked up as empty text.
    const OptionalText local = dlc.ResolvePath(Replace(path.value_or(""), "//", "/"), false);
    if (!local)
        return {};
    const std::string unescaped = Uri::UnescapeDataString(*local);
    // Escaped characters may hide a "..", which would lead out of the downloader's folder.
    if (std::ranges::any_of(std::filesystem::path(unescaped), [](const auto &step) { return step == ".."; }))
        return {};
    // The result carries the unescaped path, the same text that was checked for "..".
    return "file://" + unescaped;
}

void MemoryAssetManager::LoadAssets(const std::vector<std::string> &addresses) {
    // No callback is given, so neither the answer nor a failure is handled here.
    for (const std::string &address : addresses)
        network.Load(net::NetworkRequest({.url = address, .timeout = 5000}));
}

void DLCAssetManager::Describe(TypeDescription<DLCAssetManager> type) { type.Constructor<dlc::DLC &>(); }
DESCRIBED_TYPE(DLCAssetManager, "gs.crm.v3.DLCAssetManager")
void MemoryAssetManager::Describe(TypeDescription<MemoryAssetManager> type) { type.Constructor<net::Network &>(); }
DESCRIBED_TYPE(MemoryAssetManager, "gs.crm.v3.MemoryAssetManager")

}
