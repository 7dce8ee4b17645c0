#pragma once

#include "Engine/Rewards/RewardModel.h"
#include "Foundation/Signal.h"

namespace Tarrowby {

// Writes the rewards of a task into the event's state, as quantities by their keys, and reads them from there. Other
// data of the rewards isn't stored.
struct RewardListJsonConverter {
    static Dictionary Write(const Norvex::RewardModels &rewards);
    static Norvex::RewardModels Read(const Dictionary &stored);
};

// One task of the day: to bring one kind of score up to a goal. Each task has its own rewards.
class DailySpecialTask final : public Target {
public:
    enum class TaskState : int32_t { InProgress, Completed, RewardClaimed };

    // What the task counts. The coordinator that counts it, and its picture, are found by the same name.
    std::string ScoreType;
    std::string Difficulty;
    int32_t Goal = 0;
    int32_t Progress = 0;
    std::string DescriptionKey;
    Norvex::RewardModels Rewards;
    // The task's index among those of the day.
    int32_t Id = 0;
    bool RewardClaimed = false;
    Signal<DailySpecialTask, DailySpecialTask &> OnScoreUpdate;

    bool IsComplete() const { return Progress >= Goal; }
    bool HasMadeNoProgress() const { return Progress < 1; }
    TaskState CurrentState() const {
        return !IsComplete() ? TaskState::InProgress : RewardClaimed ? TaskState::RewardClaimed : TaskState::Completed;
    }
    float Fraction() const { return IsComplete() ? 1 : float(Progress) / float(Goal); }
    // Distinguishes the task's rewards from those of the other tasks.
    std::string GetRewardIDs() const { return ScoreType + Difficulty; }

    // Called by the progress coordinator.
    void OnScoreUpdateCallback(int32_t updatedScore);

    // The form in which the event's state stores the task. FromDictionary throws an Error for data that it can't read.
    Dictionary ToDictionary() const;
    Dictionary RewardsToDictionary() const { return RewardListJsonConverter::Write(Rewards); }
    static std::shared_ptr<DailySpecialTask> FromDictionary(const Dictionary &stored);
};
using DailySpecialTaskPtr = std::shared_ptr<DailySpecialTask>;

}
