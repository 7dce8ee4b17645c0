#pragma once

#include "Engine/Assets/TextAsset.h"
#include "Engine/Services/Configuration/LocalConfigOverrideHelper.h"
#include "LevelEditor/LiveOps/PexlarDeviceGroupMarking.h"
#include "LevelEditor/MoveAI/MoveAISettings.h"
#include "MatchGame/Mechanics/Areas/BlockRemapping.h"

#include <set>

namespace LevelEditor {

// A pet, by its name, or the one that is suggested for the level.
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

// What the game's tuning does to levels. It's named like the class of its adapter.
struct TuningAdaptorInfo final : EnablableItemInfo {
    using EnablableItemInfo::EnablableItemInfo;

    int32_t strength = 100;
    static void Describe(TypeDescription<TuningAdaptorInfo> type);
};

// Where the levels of a test are looked for.
struct SearchableFolderInfo final : EnablableItemInfo {
    using EnablableItemInfo::EnablableItemInfo;

    std::string searchStr;
    std::string ignorePattern;
    static void Describe(TypeDescription<SearchableFolderInfo> type);
};

// A part of the game's configuration that is another one during the test.
struct ConfigOverrideInfo final : IEnablableItem {
    Ref<Norvex::TextAsset> configOverride;
    // The path in the configuration; that of the file's name without one.
    std::string configKey;
    Norvex::LocalConfigOverrideHelper::FileFormat fileFormat = Norvex::LocalConfigOverrideHelper::FileFormat::Config;
    bool enabled = true;

    std::string ConfigKey() const { return configKey.empty() ? ConfigFileName() : configKey; }
    std::string ConfigFileName() const;
    // Below the project's folder.
    std::string ConfigPath() const;
    bool Enabled() const override { return enabled; }
    std::string ItemId() const override { return ConfigKey(); }

    static void Describe(TypeDescription<ConfigOverrideInfo> type);
};

// One of the cases that a test plays its levels in: with what help, what tuning and what configuration.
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
    // As if the player had bought them when his own were used up.
    int32_t extraMovesDB = 0;
    // The game has it off: its levels are made for their own colours, and with the four of this hardly anybody loses.
    // So the scenarios in its content switch it off.
    bool useRuntimeColorGenerator = true;
    PexlarDeviceGroupMarking deviceGroupMarking;
    std::vector<PreGameBoosterInfo> pregameBoosters;
    std::vector<PowersInfo> powers;
    std::vector<TuningAdaptorInfo> tuningAdaptors;
    MatchGame::BlockRemapGroup blockRemapping;
    std::vector<ConfigOverrideInfo> configOverrides;

    // The names of what the device's group really gets.
    struct AllowedItems {
        std::set<std::string> modsAllowed;
        std::set<std::string> abTestsAllowed;
    };

    // A line for each pet, booster or tuning that is on, and that the game doesn't have.
    std::vector<std::string> UnknownHelp() const;
    SessionScenario Clone() const { return *this; }
    // What is on, a line for each group. Given what is allowed, it also says which modifications and tests are.
    std::string ToString(const AllowedItems *validateTavro = nullptr) const;

    static void Describe(TypeDescription<SessionScenario> type);
};

}
