/*
 * Describes the fields of the bundle settings to the type system, and sorts the per-bundle list by
 * name in OnSaving.
 */
#include "Engine/Assets/Bundles/AssetBundleSettings.h"

#include "Foundation/Describe.h"

namespace Norvex {

// Entries with the same name are all kept, in their former order.
void AssetBundleSettings::OnSaving() { std::ranges::stable_sort(PerBundleSettings, {}, &SettingsWrapper::BundleName); }

void AssetBundleSettings::SettingsWrapper::Describe(TypeDescription<SettingsWrapper> type) {
    type.Fields<&SettingsWrapper::BundleName, &SettingsWrapper::Behavior>();
}

void AssetBundleSettings::Describe(TypeDescription<AssetBundleSettings> type) {
    using Self = AssetBundleSettings;
    type.Base<DataAsset>().Fields<&Self::BuildTarget, &Self::DefaultBehavior, &Self::PerBundleSettings>();
}
DESCRIBED_TYPE(AssetBundleSettings, "Norvex.AssetBundleSettings")

}
