/*
 * Keeps the bundles under two structures: `entries` holds them in order of addition, and
 * `placeByName` gives each name its index there. GenerateBundleNames fills both from the file's
 * list, and later lookups add built-in entries for directories of the content on first request. An
 * override puts a new object in the old one's place and records the former version, from which
 * RevertBundleOverridden restores it. Whatever changes `entries` wholesale must also reset the
 * index, the listing marks and the override records.
 */
#include "Engine/Assets/Bundles/AssetManifest.h"

#include "Foundation/Describe.h"
#include "Hostside/Scene/ContentLoader.h"

namespace Norvex {

// Cuts at the last slash, so "snow/deep/flake" gives "snow/deep", and "flake" gives TopBundle. The
// result points into the argument and must not outlive it.
std::string_view AssetManifest::DirectoryOf(std::string_view assetGuid) {
    const size_t slash = assetGuid.rfind('/');
    return slash == assetGuid.npos ? TopBundle : assetGuid.substr(0, slash);
}

BundleEntry AssetManifest::GetBundleWithName(std::string_view name) {
    if (const BundleEntry known = Find(name))
        return known;
    // A name that is neither an entry nor a directory adds nothing, so a failed search leaves the
    // manifest unchanged.
    const bool isDirectory = name == TopBundle || ContentLoader::Current().HasBundle(name);
    return isDirectory ? AddDirectory(name) : nullptr;
}

BundleEntry AssetManifest::ListBundle(std::string_view name) {
    const BundleEntry entry = GetBundleWithName(name);
    // OverwriteBundle keeps the guids, so a bundle that was listed once need not be listed again
    // after an override.
    if (!entry || !listed.emplace(name).second)
        return entry;
    std::vector<std::string> assets = ContentLoader::Current().Identifiers(name == TopBundle ? "" : name);
    // Drops assets of nested directories: "snow/deep/flake" belongs to "snow/deep", not to "snow".
    std::erase_if(assets, [&](const std::string &asset) { return DirectoryOf(asset) != name; });
    // Puts all assets of the directory first, each only once. Assets from other directories follow.
    std::vector<std::string> &guids = Find(name)->AssetGuids;
    // The binary search needs `assets` in sorted order, which the filter above preserves.
    std::erase_if(guids, [&](const std::string &guid) { return std::ranges::binary_search(assets, guid); });
    guids.insert(guids.begin(), std::move_iterator(assets.begin()), std::move_iterator(assets.end()));
    return entry;
}

BundleEntry AssetManifest::ListAsset(std::string_view assetGuid) {
    return ContentLoader::Current().HasAsset(assetGuid) ? AddToDirectory(assetGuid) : nullptr;
}

void AssetManifest::OverwriteBundle(BundleManifest entry) {
    if (const BundleEntry old = GetBundleWithName(entry.Name)) {
        entry.Dependencies = old->Dependencies;
        entry.AssetGuids = old->AssetGuids;
        // Entries are equal if name and hash match. An override that changes only the behavior is
        // therefore stored, but leaves no record to revert to.
        if (entry != *old)
            OverriddenBundles.push_back({old->Name, old->FileHash, old->Behavior});
    }
    Store(std::move(entry));
}

void AssetManifest::UpdateManifest(const std::vector<BundleManifest> &overrides) {
    for (const BundleManifest &entry : overrides)
        OverwriteBundle(entry);
}

void AssetManifest::RevertBundleOverridden(std::string_view name) {
    const auto record = FindOverridden(name);
    if (record == OverriddenBundles.end())
        return;
    // Changes the shared entry in place, so those who hold this BundleEntry see the old version
    // return. OverwriteBundle, in contrast, leaves earlier holders with the object they have.
    const std::shared_ptr<BundleManifest> entry = Find(name);
    entry->FileHash = record->Hash;
    entry->Behavior = record->Behavior;
    OverriddenBundles.erase(record);
}

void AssetManifest::Clear() {
    BundleManifests.clear();
    GenerateBundleNames();
}

void AssetManifest::SortBundleManifestsEditor() {
    // The stable sort keeps entries of the same name in their order, and the last of them wins
    // when Store replaces the earlier ones.
    std::ranges::stable_sort(BundleManifests, {}, &BundleManifest::Name);
    GenerateBundleNames();
}

void AssetManifest::GenerateBundleNames() {
    entries.clear();
    placeByName.clear();
    listed.clear();
    // Each record relies on an entry of its name, as FindOverridden dereferences it, so the
    // records must go together with the entries.
    OverriddenBundles.clear();
    for (const BundleManifest &entry : BundleManifests)
        Store(entry);
}

std::shared_ptr<BundleManifest> AssetManifest::Find(std::string_view name) const {
    const auto place = placeByName.find(name);
    return place != placeByName.end() ? entries[place->second] : nullptr;
}

void AssetManifest::Store(BundleManifest entry) {
    // A new name gets the index that the next element will have: with two entries stored, it gets
    // 2, and emplace_back then fills that place. A known name keeps its index, so the order stays
    // the same.
    const auto [place, isNew] = placeByName.emplace(entry.Name, entries.size());
    (isNew ? entries.emplace_back() : entries[place->second]) = std::make_shared<BundleManifest>(std::move(entry));
}

std::shared_ptr<BundleManifest> AssetManifest::AddDirectory(std::string_view name) {
    Store({std::string(name)});
    return Find(name);
}

BundleEntry AssetManifest::AddToDirectory(std::string_view assetGuid) {
    const std::string_view name = DirectoryOf(assetGuid);
    const auto known = Find(name), entry = known ? known : AddDirectory(name);
    entry->AssetGuids.emplace_back(assetGuid);
    return entry;
}

std::vector<AssetManifest::AssetBundle>::const_iterator AssetManifest::FindOverridden(std::string_view name) const {
    return std::ranges::find_if(OverriddenBundles, [&](const AssetBundle &record) {
        // A record of the version that is now in use doesn't count, since going back to it would
        // change nothing.
        return record.Name == name && record.Hash != Find(name)->FileHash;
    });
}

void AssetManifest::Describe(TypeDescription<AssetManifest> type) {
    using Self = AssetManifest;
    // Only the name map and the file's list are described; OnLoaded derives the rest from them.
    type.Base<DataAsset>().Field<&Self::nameMap>("AssetBundleNameMap").Fields<&Self::BundleManifests>();
}
DESCRIBED_TYPE(AssetManifest, "Norvex.AssetManifest")

}
