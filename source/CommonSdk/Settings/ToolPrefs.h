#pragma once

#include "Foundation/Types.h"

#include <optional>
#include <string>
#include <vector>

// The state of the client libraries' tools: parts of CommonSdkPrefs that the game itself doesn't read. Each Load
// returns whether CommonSdkPrefs should be saved again, such as when a value is still stored under an older key.
namespace Kelvane::CommonSdk {

struct PackageManagerPrefs {
    static constexpr float MinDividerPosition = 425;

    bool Load() const;
    static void Describe(TypeDescription<PackageManagerPrefs> type);

    float dividerPosition = MinDividerPosition;
};

struct CommonSettingsDialogPrefs {
    static constexpr float SliderMargin = 150;

    bool Load() const;
    static void Describe(TypeDescription<CommonSettingsDialogPrefs> type);

    float dividerPosition = SliderMargin;
};

struct PackageCatalogRepo {
    static void Describe(TypeDescription<PackageCatalogRepo> type);

    std::string name;
    bool legacy = false;
};

struct PackageCatalogPrefs {
    // In milliseconds.
    static constexpr int32_t DefaultHttpTimeout = 300'000;

    // Fills missing values, and resets the repositories and invalid time-outs.
    void SetDefaults();
    bool Load();
    static void Describe(TypeDescription<PackageCatalogPrefs> type);

    std::optional<std::string> artifactoryUri;
    std::optional<int32_t> httpTimeout;
    std::optional<std::vector<PackageCatalogRepo>> repos;
    bool includePrereleaseVersions = false;
};

struct HostsidePackage {
    static void Describe(TypeDescription<HostsidePackage> type);

    std::string name;
    std::string version;
};

struct MorvidToolPrefs {
    bool Load();
    static void Describe(TypeDescription<MorvidToolPrefs> type);

    std::optional<std::vector<HostsidePackage>> excludedList;
    std::optional<std::vector<HostsidePackage>> matchList;
    bool useExcludeList = false;
};

}
