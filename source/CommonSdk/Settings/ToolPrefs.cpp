#include "CommonSdk/Settings/ToolPrefs.h"

#include "CommonSdk/Settings/Prefs.h"

namespace Kelvane::CommonSdk {

// Older tools have stored the key with this misspelling.
bool PackageManagerPrefs::Load() const { return KelvanePrefs::GetEntry("pacakgeManager").has_value(); }

bool CommonSettingsDialogPrefs::Load() const { return KelvanePrefs::GetEntry("commonSettingsDialog").has_value(); }

void PackageCatalogPrefs::SetDefaults() {
    if (!artifactoryUri)
        artifactoryUri = "https://kelvane.example/packages";
    if (httpTimeout && *httpTimeout <= 0)
        httpTimeout = DefaultHttpTimeout;
    repos.reset();
}

bool PackageCatalogPrefs::Load() {
    const Value older = KelvanePrefs::GetEntry("packageCatalog").value_or(Value());
    if (!older.IsNull())
        PopulateFromTree(older, *this);
    if (!repos)
        repos.emplace().push_back({"releases"});
    return !older.IsNull();
}

bool MorvidToolPrefs::Load() {
    const bool wasComplete = matchList && excludedList;
    if (!matchList)
        matchList.emplace();
    if (!excludedList)
        excludedList.emplace();
    return !wasComplete;
}

void PackageManagerPrefs::Describe(TypeDescription<PackageManagerPrefs> type) {
    type.Field<&PackageManagerPrefs::dividerPosition>("dividerPosition");
}
void CommonSettingsDialogPrefs::Describe(TypeDescription<CommonSettingsDialogPrefs> type) {
    type.Field<&CommonSettingsDialogPrefs::dividerPosition>("dividerPosition");
}
void PackageCatalogRepo::Describe(TypeDescription<PackageCatalogRepo> type) {
    type.Field<&PackageCatalogRepo::name>("name").Field<&PackageCatalogRepo::legacy>("legacy");
}
void PackageCatalogPrefs::Describe(TypeDescription<PackageCatalogPrefs> type) {
    type.Field<&PackageCatalogPrefs::artifactoryUri>("artifactoryUri")
        .Field<&PackageCatalogPrefs::httpTimeout>("httpTimeout")
        .Field<&PackageCatalogPrefs::repos>("artifactoryRepos")
        .Field<&PackageCatalogPrefs::includePrereleaseVersions>("includePrereleaseVersions");
}
void HostsidePackage::Describe(TypeDescription<HostsidePackage> type) {
    type.Field<&HostsidePackage::name>("name").Field<&HostsidePackage::version>("version");
}
void MorvidToolPrefs::Describe(TypeDescription<MorvidToolPrefs> type) {
    type.Field<&MorvidToolPrefs::excludedList>("excludedPackages")
        .Field<&MorvidToolPrefs::matchList>("matchPackages")
        .Field<&MorvidToolPrefs::useExcludeList>("useExclude");
}

}
