#pragma once

#include "Engine/Rewards/RewardModel.h"
#include "GemSdk/GemRecord.h"

// What the definition of the daily tasks says. Members that have no default have to be there.
namespace Tarrowby {

// A kind of task. Its goal is a number from min to max times the multiple, times the scale of the difficulty.
struct DailySpecialTaskPrototype {
    std::string ScoreType;
    int32_t Max = 0;
    int32_t Min = 0;
    int32_t RequiredScoreMultiple = 0;
    // A text with a plural; its argument is the goal.
    std::string DescriptionKey;
    // Without any, those of the difficulty are drawn from.
    Norvex::RewardModels Rewards;
    // Without any, all but "special".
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

// The tasks for players who win about as often.
struct DailySpecialsBucketModel {
    using RewardOptions = Kelvane::GemSdk::OrderedMap<Norvex::RewardModels>;

    std::vector<DifficultySetting> DifficultySettings;
    RewardOptions RewardsEasy;
    RewardOptions RewardsMedium;
    RewardOptions RewardsHard;
    // Without any, the hard ones serve.
    RewardOptions RewardsSpecial;
    std::vector<DailySpecialTaskPrototype> ScoreTypes;

    static void Describe(TypeDescription<DailySpecialsBucketModel> type);
};

struct DailySpecialGemCustomData {
    DailySpecialGemCustomData() = default;
    // What is missing, or of another kind, is a FormatError.
    explicit DailySpecialGemCustomData(const Dictionary &data);

    // Their names count for nothing.
    Kelvane::GemSdk::OrderedMap<DailySpecialsBucketModel> BucketsDict;
    // For each of them, the most wins a day that it is for.
    std::vector<int32_t> BucketSeperationLevelWinCaps;
    // A single reward is celebrated in its row, without a popup.
    bool UseMinorRewardFlow = false;
    // In milliseconds: how long the popup waits before it comes by itself again, and that while something is to be
    // claimed.
    int64_t MaxMEPCoolDownDefaultMS = 3'600'000;
    int64_t MaxMEPCoolDownCompleteMS = 600'000;

    static void Describe(TypeDescription<DailySpecialGemCustomData> type);
};

}
