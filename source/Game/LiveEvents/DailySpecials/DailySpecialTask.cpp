/*
 * Tracks how far a task has come and converts it to and from the form in which it is saved. New
 * scores enter through OnScoreUpdateCallback, which informs listeners only of real changes.
 * ToDictionary and FromDictionary have to agree on their keys.
 */
#include "Game/LiveEvents/DailySpecials/DailySpecialTask.h"

#include "Foundation/Conversion.h"

#include <algorithm>

namespace Tarrowby {

using namespace Norvex;

Dictionary RewardListJsonConverter::Write(const RewardModels &rewards) {
    const Dictionary stored;
    for (const RewardModel &reward : rewards) {
        // A key that comes up for the first time has a null slot and counts as 0. Rewards with the
        // same key are added up: 50 and 20 are stored as 70 and read back as a single reward.
        Value &quantity = stored.Slot(reward.Key);
        quantity = (quantity.IsNull() ? 0 : Convert<int32_t>(quantity)) + reward.Quantity;
    }
    return stored;
}

RewardModels RewardListJsonConverter::Read(const Dictionary &stored) {
    RewardModels rewards;
    for (const auto &[key, quantity] : stored)
        rewards.emplace_back(std::string(key), Convert<int32_t>(quantity), Dictionary());
    return rewards;
}

void DailySpecialTask::OnScoreUpdateCallback(int32_t updatedScore) {
    // With a goal of 10, a score of 12 is kept as 10, and a later 15 raises no signal. A lower
    // score is accepted, so progress can also fall.
    const int32_t reached = std::min(updatedScore, Goal);
    if (std::exchange(Progress, reached) != reached)
        OnScoreUpdate.Raise(*this);
}

Dictionary DailySpecialTask::ToDictionary() const {
    return {{"scoreType", ScoreType},
            {"difficulty", Difficulty},
            {"goal", Goal},
            {"progress", Progress},
            {"rewards", RewardsToDictionary()},
            {"id", Id},
            {"descriptionKey", DescriptionKey},
            {"rewardClaimed", RewardClaimed}};
}

DailySpecialTaskPtr DailySpecialTask::FromDictionary(const Dictionary &stored) {
    const auto task = std::make_shared<DailySpecialTask>();
    // The member's own type decides what the stored value is converted to. Progress is set
    // directly in this way, so loading a task raises no OnScoreUpdate.
    const auto read = [&](std::string_view name, auto &member) {
        member = Convert<std::remove_reference_t<decltype(member)>>(stored[name]);
    };
    read("scoreType", task->ScoreType);
    read("difficulty", task->Difficulty);
    read("goal", task->Goal);
    read("progress", task->Progress);
    read("id", task->Id);
    read("descriptionKey", task->DescriptionKey);
    read("rewardClaimed", task->RewardClaimed);
    task->Rewards = RewardListJsonConverter::Read(stored["rewards"].AsDictionary());
    return task;
}

}
