#pragma once

#include "Game/EventKit/Gem/GemEventSequentialRewards.h"
#include "Game/EventKit/Gem/StandardizedTasksGemModel.h"

#include "Engine/Rewards/RewardModel.h"
#include "Foundation/Asset.h"

namespace Norvex {
class View;
}

// What designers set for treasure hunts, and what the first one remembers.
namespace Tarrowby {

enum class TreasureHuntState : int32_t {
    NotOptedIn = 0,
    // The player may start the next window.
    ActionState = 1,
    InProgress = 2,
    // These two wait for the popup to show them.
    Win = 3,
    Lose = 4
};

// The data of the event's definition.
struct TreasureHuntConfigData {
    // How long a window is, in seconds.
    int32_t ChestTimer = 0;
    int32_t StreakLossType = 0;
    int32_t StreakLossAmount = 0;
    // The last one repeats.
    int32_t NumberOfChests = 0;
    // By "tier1", "tier2" and so on. What is missing has the usual number.
    Dictionary PipsPerTier{nullptr};
    Dictionary LevelsPerPipTier{nullptr};
    // After a win that has filled a pip.
    bool AutoPopupOnWin = false;
    std::string ConfigID;

    static void Describe(TypeDescription<TreasureHuntConfigData> type);
};

// The data of each of its rewards: there is none.
struct TreasureHuntRewardData {
    static void Describe(TypeDescription<TreasureHuntRewardData>) {}
};

// The player's own data. It is read anew for each change, and stored whole.
struct TreasureHuntUserData {
    static TreasureHuntUserData Default() { return {}; }

    int32_t currentChestTierIndex = 0;
    // Levels won since the present window began, for the present chest, and in all.
    int32_t currentPipLevelsCleared = 0;
    int32_t currentChestLevelsCleared = 0;
    int32_t totalLevelsCleared = 0;
    // What an animation of the loss would rewind.
    int32_t lossProgressFrom = 0;
    int32_t lossProgressTo = 0;
    TreasureHuntState state = TreasureHuntState::NotOptedIn;
    // Of the window, in seconds since 1970. The other is that of its EarlyStart.
    int64_t goalEndTimestamp = 0;
    int64_t goalStartedAfter = 0;
    bool hasStartedEvent = false;
    // A window was started and is not won yet.
    bool isOptedIn = false;
    bool hasWonChestReward = false;
    bool showAllMapPips = false;
    bool hasSeenLossAnimation = false;

    static void Describe(TypeDescription<TreasureHuntUserData> type);
};

struct TreasureHuntSequentialScoreRewardTier
    : SequentialScoreRewardTier<TreasureHuntRewardData, TreasureHuntSequentialScoreRewardTier> {};
using TreasureHuntGemEventSequentialRewards =
    GemEventSequentialRewards<TreasureHuntRewardData, TreasureHuntSequentialScoreRewardTier>;

// The pictures of the chests, by tier, and what marks one on the map.
class TreasureHuntViewData final : public DataAsset {
public:
    Ref<Norvex::View> mapView;
    std::vector<WeakReference> boxSprites;
    std::vector<WeakReference> openBoxSprites;

    static void Describe(TypeDescription<TreasureHuntViewData> type);
};

// --- The second hunt ---

// One of its tasks. It can only be read.
class TreasureHuntV2ConfigTaskData final : public ObjectDataWrapper {
public:
    using ObjectDataWrapper::ObjectDataWrapper;

    Norvex::RewardModels Rewards() const;

protected:
    void Store(std::string_view, const std::string &, const std::function<Value()> &) override {}
};

// Its settings: their keys, and what stands for those that are missing.
class TreasureHuntV2ConfigData final : public StandardizedTasksGemModelConfigData<TreasureHuntV2ConfigTaskData> {
public:
    using StandardizedTasksGemModelConfigData::StandardizedTasksGemModelConfigData;

    template <typename T>
    struct Setting {
        std::string_view key;
        T defaultValue;
    };

    // What reminds of a loss: a share of the goal that is reached, or the levels that are left.
    enum class LossAversionTriggerMode : int32_t { None = 0, Progress = 1, Goal = 2 };

    static constexpr std::string_view LOSE_ALL = "LoseAll";
    static constexpr std::string_view LOSE_X = "LoseX";
    static constexpr std::string_view LOSE_CHEST_TIER = "LoseChestTier";
    static constexpr std::string_view END_EVENT = "EndEvent";

    static constexpr Setting<std::string_view> streakLossType{"streakLossType", LOSE_ALL};
    static constexpr Setting<int32_t> streakLossAmount{"streakLossAmount", 0};
    static constexpr Setting<bool> streakRepairEnabled{"streakRepairEnabled", true};
    static constexpr Setting<int64_t> streakRepairMinTimeLeftMs{"streakRepairMinTimeLeftMs", 3600000};
    static constexpr Setting<bool> inLevelTimerEnabled{"inLevelTimerEnabled", false};
    static constexpr Setting<int64_t> inLevelTimerMaxTimeLeftMs{"inLevelTimerMaxTimeLeftMs", -1};
    static constexpr Setting<int32_t> inLevelTimerMaxLevelsLeft{"inLevelTimerMaxLevelsLeft", -1};
    static constexpr Setting<int32_t> inLevelTimerMinTier{"inLevelTimerMinTier", -1};
    static constexpr Setting<bool> dbBannerEnabled{"dbBannerEnabled", false};
    static constexpr Setting<bool> lossAversionEnabled{"lossAversionEnabled", false};
    static constexpr Setting<double> lossAversionProgressTrigger{"lossAversionProgressTrigger", 1.0};
    static constexpr Setting<int32_t> lossAversionGoalTrigger{"lossAversionGoalTrigger", 2147483647};
    static constexpr Setting<int32_t> lossAversionTriggerMode{"lossAversionTriggerMode", 0};
};

}
