/*
 * Names the source of a task's rewards, so that "quest" and 3 give the id "quest_3", and passes
 * the rewards to the reward service with itself as that source.
 */
#include "Game/EventKit/Tasks/StandardizedTasks.h"

#include "Engine/Rewards/IRewardService.h"
#include "Engine/Services/Services.h"
#include "Foundation/Format.h"

namespace Tarrowby {

TaskRewardContext::TaskRewardContext(const Norvex::IRewardSource &event, std::string_view eventId, int32_t taskNumber)
    : id(Format("{0}_{1}", eventId, taskNumber)), displayName(event.DisplayName()) {}

void TaskRewardContext::Pay(const Norvex::RewardModels &rewards, int32_t seed) {
    Norvex::ServiceRef<Norvex::IRewardService>()->ApplyAll(rewards, this, seed);
}

}
