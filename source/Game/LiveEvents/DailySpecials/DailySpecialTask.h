#pragma once

#include "Engine/Rewards/RewardModel.h"
#include "Foundation/Signal.h"

namespace Tarrowby {

// How the rewards of a task lie in the event's state: their quantities by their keys. They come back without any data.
struct RewardListJsonConverter {
    static Dictionary Write(const Norvex::RewardModels &rewards);
    static Norvex::RewardModels Read(const Dictionary &stored);
};

// One task of the day: so much of one score, for its own rewards.
class DailySpecialTask final : public Target {
public:
    enum class TaskState : int32_t { InProgress, Completed, RewardClaimed };

    // Also the coordinator that counts for it, and the key of its picture.
    std::string ScoreType;
    std::string Difficulty;
    int32_t Goal = 0;
    int32_t Progress = 0;
    std::string DescriptionKey;
    Norvex::RewardModels Rewards;
    // Its place among those of the day.
    int32_t Id = 0;
    bool RewardClaimed = false;
    Signal<DailySpecialTask, DailySpecialTask &> OnScoreUpdate;

    bool IsComplete() const { return Progress >= Goal; }
    bool HasMadeNoProgress() const { return Progress < 1; }
    TaskState CurrentState() const {
        return !IsComplete() ? TaskState::InProgress : RewardClaimed ? TaskState::RewardClaimed : TaskState::Completed;
    }
    // From 0 to 1.
    float Fraction() const { return IsComplete() ? 1 : float(Progress) / float(Goal); }
    // What tells its rewards from those of the other tasks.
    std::string GetRewardIDs() const { return ScoreType + Difficulty; }

    // For its coordinator.
    void OnScoreUpdateCallback(int32_t updatedScore);

    // As the event's state has it. What can't be read there is an Error.
    Dictionary ToDictionary() const;
    Dictionary RewardsToDictionary() const { return RewardListJsonConverter::Write(Rewards); }
    static std::shared_ptr<DailySpecialTask> FromDictionary(const Dictionary &stored);
};
using DailySpecialTaskPtr = std::shared_ptr<DailySpecialTask>;

}
