#pragma once

#include "Engine/Utilities/Comparison.h"
#include "Engine/Utilities/Validators.h"

// The conditions that tutorials name. They don't hold if the thing that they ask about is missing.
namespace Tarrowby {

// Valid if a level number of the player's passes the configured comparison, such as "unlocked level at least 20". Never
// valid outside the main map.
class LevelTutorialValidator final : public Norvex::AssetValidator {
public:
    // CurrentAndUnlockedLevelPlayed compares the level that is played, but fails if that isn't the newest one.
    enum class LevelType : int32_t { CurrentLevelPlayed, UnlockedLevel, CurrentAndUnlockedLevelPlayed };
    using Operator = Norvex::ComparisonOperator;

    int32_t GetLevel() const { return level; }
    bool IsValid() override;
    static void Describe(TypeDescription<LevelTutorialValidator> type);

private:
    bool Compare(int32_t value) const { return Norvex::Compare(value, op, level); }

    int32_t level = 0;
    LevelType type = LevelType::CurrentLevelPlayed;
    Operator op = Operator::Equals;
    // The names of the level files that the tutorial fits; without any it fits all.
    std::vector<std::string> validLevelBundles;
};

class BoosterLockedTutorialValidator final : public Norvex::AssetValidator {
public:
    bool IsValid() override;
    static void Describe(TypeDescription<BoosterLockedTutorialValidator> type);

private:
    std::string boosterName;
    bool isLocked = false;
};

// Valid if one of these achievements is active. With allEventsMustBeRunning, the configuration must have all of them
// switched on instead.
class AchievementEventIsRunningValidator final : public Norvex::AssetValidator {
public:
    bool IsValid() override;
    static void Describe(TypeDescription<AchievementEventIsRunningValidator> type);

private:
    std::vector<std::string> achievementEventID;
    bool allEventsMustBeRunning = false;
};

// Valid if one of the listed live events runs. With allEventsMustBeRunning, all must run, and the list holds the names
// of their classes instead of their ids.
class TimeboxEventIsRunningValidator final : public Norvex::AssetValidator {
public:
    bool IsValid() override;
    static void Describe(TypeDescription<TimeboxEventIsRunningValidator> type);

private:
    std::vector<std::string> timeboxEventID;
    bool allEventsMustBeRunning = false;
};

// Valid if the pet's power is on the board.
class ActiveAvatarPowersTutorialValidator final : public Norvex::AssetValidator {
public:
    bool IsValid() override;
    static void Describe(TypeDescription<ActiveAvatarPowersTutorialValidator> type);

private:
    Ref<DataAsset> petDefinition;
};

class BoostARewardTutorialValidator final : public Norvex::AssetValidator {
public:
    bool IsValid() override;
    static void Describe(TypeDescription<BoostARewardTutorialValidator> type);
};

}
