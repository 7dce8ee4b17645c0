#pragma once

#include "Engine/Rewards/RewardModel.h"
#include "GemSdk/GemRecord.h"

// The data that designers define for the daily tasks. Members without a default value are required.
namespace Tarrowby {

// A kind of task. Its goal is a random number from Min to Max, multiplied by RequiredScoreMultiple and by the scale of
// the difficulty.
struct DailySpecialTaskPrototype {
    std::string ScoreType;
    int32_t Max = 0;
    int32_t Min = 0;
    int32_t RequiredScoreMultiple = 0;
    // The key of a text that has a plural form. Its argument is the goal.
    std::string DescriptionKey;
    // If empty, the rewards of the difficulty are used.
    Norvex::RewardModels Rewards;
    // If empty, all difficulties except "special" are allowed.
    std::vector<std::string> AllowedDifficulties;

    static void Describe(TypeDescription<DailySpecialTaskPrototype> type);
};

struct DifficultySetting {
    // "easy", "medium", "hard" or "special".
    std::string Difficulty;
    int32_t Quantity = 0;
    float Scale = 1;

    static void Describe(TypeDescription<DifficultySetting> type);
};

// The tasks for players with a similar number of wins a day.
struct DailySpecialsBucketModel {
    using RewardOptions = Kelvane::GemSdk::OrderedMap<Norvex::RewardModels>;

    std::vector<DifficultySetting> DifficultySettings;
    RewardOptions RewardsEasy;
    RewardOptions RewardsMedium;
    RewardOptions RewardsHard;
    // If empty, RewardsHard is used.
    RewardOptions RewardsSpecial;
    std::vector<DailySpecialTaskPrototype> ScoreTypes;

    static void Describe(TypeDescription<DailySpecialsBucketModel> type);
};

struct DailySpecialGemCustomData {
    DailySpecialGemCustomData() = default;
    // Throws a FormatError if members are missing or have the wrong type.
    explicit DailySpecialGemCustomData(const Dictionary &data);

    // The buckets of tasks. Only their order counts, not their names.
    Kelvane::GemSdk::OrderedMap<DailySpecialsBucketModel> BucketsDict;
    // For each bucket, the highest number of wins a day for which it is used.
    std::vector<int32_t> BucketSeperationLevelWinCaps;
    // True shows a single reward in the task's row, without a popup.
    bool UseMinorRewardFlow = false;
    // The time before the popup may open by itself again, in milliseconds: usually, and while something can be claimed.
    int64_t MaxMEPCoolDownDefaultMS = 3'600'000;
    int64_t MaxMEPCoolDownCompleteMS = 600'000;

    static void Describe(TypeDescription<DailySpecialGemCustomData> type);
};

}
