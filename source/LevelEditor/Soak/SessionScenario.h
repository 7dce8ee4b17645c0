#pragma once

#include "Engine/Assets/TextAsset.h"
#include "Engine/Services/Configuration/LocalConfigOverrideHelper.h"
#include "LevelEditor/LiveOps/PexlarDeviceGroupMarking.h"
#include "LevelEditor/MoveAI/MoveAISettings.h"
#include "MatchGame/Mechanics/Areas/BlockRemapping.h"

#include <set>

namespace LevelEditor {

// A pet that helps in the level: its name, or SUGGESTED_POWER for the one that the game suggests.
struct PowersInfo final : EnablableItemInfo {
    static constexpr std::string_view SUGGESTED_POWER = "<Suggested>";
    using EnablableItemInfo::EnablableItemInfo;

    int32_t tier = 0;
    static void Describe(TypeDescription<PowersInfo> type);
};

// A booster that a game begins with.
struct PreGameBoosterInfo final : EnablableItemInfo {
    using EnablableItemInfo::EnablableItemInfo;

    int32_t count = 1;
    static void Describe(TypeDescription<PreGameBoosterInfo> type);
};

// A tuning that the game applies to levels. It has the name of its adapter's class.
struct TuningAdaptorInfo final : EnablableItemInfo {
    using EnablableItemInfo::EnablableItemInfo;

    int32_t strength = 100;
    static void Describe(TypeDescription<TuningAdaptorInfo> type);
};

// A folder in which a test looks for levels.
struct SearchableFolderInfo final : EnablableItemInfo {
    using EnablableItemInfo::EnablableItemInfo;

    std::string searchStr;
    std::string ignorePattern;
    static void Describe(TypeDescription<SearchableFolderInfo> type);
};

// A file that replaces a part of the game's configuration during the test.
struct ConfigOverrideInfo final : IEnablableItem {
    Ref<Norvex::TextAsset> configOverride;
    // The path in the configuration. If it is empty, the name of the file is used.
    std::string configKey;
    Norvex::LocalConfigOverrideHelper::FileFormat fileFormat = Norvex::LocalConfigOverrideHelper::FileFormat::Config;
    bool enabled = true;

    std::string ConfigKey() const { return configKey.empty() ? ConfigFileName() : configKey; }
    std::string ConfigFileName() const;
    // The path below the project's folder.
    std::string ConfigPath() const;
    bool Enabled() const override { return enabled; }
    std::string ItemId() const override { return ConfigKey(); }

    static void Describe(TypeDescription<ConfigOverrideInfo> type);
};

// The conditions under which a test plays its levels: the boosters and pets, the tuning and the configuration.
class SessionScenario {
public:
    static constexpr std::string_view ACTIVATED_MODS = "Activated Mods", ACTIVATED_AB_TESTS = "Activated AB Tests",
                                      BLOCKED_MODS = "Blocked Mods", BLOCKED_AB_TESTS = "Blocked AB Tests", PGB = "PGB",
                                      POWERS = "Powers", TIMED_BOOSTERS = "Timed Boosters", TUNING = "Tuning",
                                      CONFIG_OVERRIDES = "ConfigOverrides";

    std::string name;
    bool enabled = true;
    std::string description;
    MoveAISettings::AIQuality aiQuality = MoveAISettings::AIQuality::UseBaseDef;
    // Extra moves, as if the player had bought them when the level's own moves were used up.
    int32_t extraMovesDB = 0;
    // Whether to choose a level's colours anew when it starts. Set this to false to play levels as the game does: with
    // the new colours, hardly any game is lost.
    bool useRuntimeColorGenerator = true;
    PexlarDeviceGroupMarking deviceGroupMarking;
    std::vector<PreGameBoosterInfo> pregameBoosters;
    std::vector<PowersInfo> powers;
    std::vector<TuningAdaptorInfo> tuningAdaptors;
    MatchGame::BlockRemapGroup blockRemapping;
    std::vector<ConfigOverrideInfo> configOverrides;

    // The names of the modifications and A/B tests that have reached the device.
    struct AllowedItems {
        std::set<std::string> modsAllowed;
        std::set<std::string> abTestsAllowed;
    };

    // Returns a line for each enabled pet, booster or tuning that the game doesn't have.
    std::vector<std::string> UnknownHelp() const;
    SessionScenario Clone() const { return *this; }
    // Lists what is enabled, with a line for each group. If validateTavro is given, also tells which modifications and
    // tests are allowed.
    std::string ToString(const AllowedItems *validateTavro = nullptr) const;

    static void Describe(TypeDescription<SessionScenario> type);
};

}
