/*
 * Holds the asset paths, name parts and size limits by which levels and maps are sorted into
 * download bundles, along with the bit flags for choosing what to distribute; there is no logic
 * here.
 */
#pragma once

#include <cstdint>
#include <string_view>

namespace LevelEditor {

// How levels and maps are spread over the bundles that players download.
struct WendalEpisodeDistributionUtil {
    // The two base paths end in a slash and can take a name directly; the two staging folders
    // further down have none and need one in between.
    static constexpr std::string_view GAME_BASE_LEVELS_PATH = "Assets/AssetBundles/Levels/";
    static constexpr std::string_view GAME_BASE_MAPS_PATH = "Assets/AssetBundles/Maps/";
    static constexpr std::string_view ASSET_EXTENSION = ".asset";
    static constexpr std::string_view BUNDLE_FOLDER_MAINLINE = "Mainline";
    static constexpr std::string_view BUNDLE_FOLDER_SIDELINE = "Sideline";
    static constexpr std::string_view BUNDLE_FOLDER_ALTERNATE = "Alternate";
    static constexpr std::string_view MASTER_LEVELS_MAINLINE_FOLDER =
        "Assets/Data/PexlarProjectWorkspace/Staging/MasterLevels/MainlineContent";
    static constexpr std::string_view MASTER_LEVELS_SIDECONTENT_FOLDER =
        "Assets/Data/PexlarProjectWorkspace/Staging/MasterLevels/SideContent";
    static constexpr char ALT_LEVEL_DELIMITER = '-';
    // How many levels share a bundle.
    static constexpr int32_t MAINLINE_LEVEL_BUCKET_SIZE = 500;
    static constexpr int32_t MAP_BUNDLE_AUTOLOAD_START = 11;
    static constexpr int32_t MAX_DISTRIBUTION_PASSES = 3;

    // What to distribute, as bits.
    enum DistributeMode : int32_t { MapsOnly = 1, BaseOnly = 2, AltOnly = 4, BaseAndAlt = BaseOnly | AltOnly };
};

}
