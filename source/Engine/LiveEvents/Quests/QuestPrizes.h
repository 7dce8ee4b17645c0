#pragma once

#include "Engine/LiveEvents/Quests/AbstractQuestModel.h"
#include "Engine/Rewards/IRewardService.h"

namespace Norvex {

// All that a quest gives the player goes through here. The name tells a prize from the others of the same run, such as
// "task-3": what another device of the player has paid under it isn't paid again. Without a source it is the quest.
void PayPrize(AbstractQuestModel &quest, std::string_view name, const RewardModels &rewards,
              IRewardSource *source = nullptr, int32_t seed = IRewardService::UNSEEDED);

}
