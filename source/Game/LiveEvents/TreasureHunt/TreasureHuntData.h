#pragma once

#include "Game/EventKit/Gem/GemEventSequentialRewards.h"
#include "Game/EventKit/Gem/StandardizedTasksGemModel.h"

#include "Engine/Rewards/RewardModel.h"
#include "Foundation/Asset.h"

namespace Norvex {
class View;
}

// The settings of both treasure hunts, and the player's saved data of the first one.
namespace Tarrowby {

enum class TreasureHuntState : int32_t {
    NotOptedIn = 0,
    // The player may start the countdown for the next step towards a chest.
    ActionState = 1,
    InProgress = 2,
    // Win and Lose last until the popup has shown them.
    Win = 3,
    Lose = 4
};

struct TreasureHuntConfigData {
    // The seconds that the player has for each pip, a step towards a chest.
    int32_t ChestTimer = 0;
    int32_t StreakLossType = 0;
    int32_t StreakLossAmount = 0;
    // The number of different chests. After these, the last one is repeated.
    int32_t NumberOfChests = 0;
    // How many pips lead to a chest, and how many won levels to a pip, by the chest's tier: "tier1", "tier2" and so on.
    // A missing tier has the default number.
    Dictionary PipsPerTier{nullptr};
    Dictionary LevelsPerPipTier{nullptr};
    // Whether the popup opens by itself after a win that completes a step towards a chest (a pip).
    bool AutoPopupOnWin = false;
    std::string ConfigID;

    static void Describe(TypeDescription<TreasureHuntConfigData> type);
};

// Empty, since the rewards of the hunt have no further data.
struct TreasureHuntRewardData {
    static void Describe(TypeDescription<TreasureHuntRewardData>) {}
};

// The player's own data. Each change reads and saves all of it.
struct TreasureHuntUserData {
    static TreasureHuntUserData Default() { return {}; }

    int32_t currentChestTierIndex = 0;
    // Levels won for the current pip, for the current chest, and in all.
    int32_t currentPipLevelsCleared = 0;
    int32_t currentChestLevelsCleared = 0;
    int32_t totalLevelsCleared = 0;
    // The progress that an animation of the loss would rewind. No code reads it yet.
    int32_t lossProgressFrom = 0;
    int32_t lossProgressTo = 0;
    TreasureHuntState state = TreasureHuntState::NotOptedIn;
    // The end of the time for the current pip (a step towards the chest), and the earliest moment at which that time
    // can have begun. The second corrects the first if the device's clock was behind. Both in Unix seconds.
    int64_t goalEndTimestamp = 0;
    int64_t goalStartedAfter = 0;
    bool hasStartedEvent = false;
    // Whether the player has started the countdown for a pip (a step towards a chest) and hasn't won it yet.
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

// The pictures of the chests, by tier, and the view that marks a chest on the map.
class TreasureHuntViewData final : public DataAsset {
public:
    Ref<Norvex::View> mapView;
    std::vector<WeakReference> boxSprites;
    std::vector<WeakReference> openBoxSprites;

    static void Describe(TypeDescription<TreasureHuntViewData> type);
};

// --- Treasure hunt V2 ---

// The settings of one task. They can only be read.
class TreasureHuntV2ConfigTaskData final : public ObjectDataWrapper {
public:
    using ObjectDataWrapper::ObjectDataWrapper;

    Norvex::RewardModels Rewards() const;

protected:
    void Store(std::string_view, const std::string &, const std::function<Value()> &) override {}
};

// The second hunt's settings: their keys and defaults.
class TreasureHuntV2ConfigData final : public StandardizedTasksGemModelConfigData<TreasureHuntV2ConfigTaskData> {
public:
    using StandardizedTasksGemModelConfigData::StandardizedTasksGemModelConfigData;

    template <typename T>
    struct Setting {
        std::string_view key;
        T defaultValue;
    };

    // When the player is warned of a loss: always (None), from a share of the goal on (Progress), or when few levels
    // are left (Goal).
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
