#include "Engine/Assets/Bundles/AssetBundleSettings.h"

#include "Foundation/Describe.h"

namespace Norvex {

void AssetBundleSettings::OnSaving() { std::ranges::stable_sort(PerBundleSettings, {}, &SettingsWrapper::BundleName); }

void AssetBundleSettings::SettingsWrapper::Describe(TypeDescription<SettingsWrapper> type) {
    type.Field<&SettingsWrapper::BundleName>("BundleName").Field<&SettingsWrapper::Behavior>("Behavior");
}

void AssetBundleSettings::Describe(TypeDescription<AssetBundleSettings> type) {
    type.Base<DataAsset>()
        .Field<&AssetBundleSettings::BuildTarget>("BuildTarget")
        .Field<&AssetBundleSettings::DefaultBehavior>("DefaultBehavior")
        .Field<&AssetBundleSettings::PerBundleSettings>("PerBundleSettings");
}
DESCRIBED_TYPE(AssetBundleSettings, "Norvex.AssetBundleSettings")

}
