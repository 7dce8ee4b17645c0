#pragma once

// The settings with which tools make and name bundles.

#include "Engine/Assets/Bundles/BundleManifest.h"
#include "Foundation/Asset.h"
#include "Foundation/Format.h"

namespace Norvex {

// Tells tools how each bundle is to be delivered. The running game doesn't read this.
class AssetBundleSettings : public DataAsset {
public:
    struct SettingsWrapper {
        std::string BundleName;
        AssetBundleBehavior Behavior = AssetBundleBehavior::BuiltIn;
        static void Describe(TypeDescription<SettingsWrapper> type);
    };

    int32_t BuildTarget = 0;
    AssetBundleBehavior DefaultBehavior = AssetBundleBehavior::BuiltIn;
    std::vector<SettingsWrapper> PerBundleSettings;

    static void Describe(TypeDescription<AssetBundleSettings> type);

protected:
    void OnSaving() override;
};

// Marks a text field as the name of a bundle, so that editors offer the names.
struct AssetBundleSelectorAttribute {
    // Names that match this expression are not offered.
    std::string ExcludeRegEx = {};
    bool ShowClearButton = false;
};

struct LevelBundleUtil {
    static constexpr std::string_view DEFAULT_LEVEL_DEFINITION_ASSET_NAME = "levels/{0:000}";

    // Returns the name of the level's asset, which is used unless a mapping names another one.
    static std::string GetDefaultName(int32_t levelNumber) {
        return Format(DEFAULT_LEVEL_DEFINITION_ASSET_NAME, levelNumber);
    }
};

}
