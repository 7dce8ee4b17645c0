/*
 * Pays a quest's prize through PaidOnce, under the quest's id and the prize's name, so a repeated
 * name counts as the same prize.
 */
#include "Engine/LiveEvents/Quests/QuestPrizes.h"

#include "Engine/Rewards/PaidOnce.h"
#include "Engine/Services/Services.h"

namespace Norvex {

void PayPrize(AbstractQuestModel &quest, std::string_view name, const RewardModels &rewards, IRewardSource *source,
              int32_t seed) {
    PaidOnce::PayQuest(quest.Id(), name, [&] {
        ServiceRef<IRewardService>()->ApplyAll(rewards, source ? source : quest.RewardSource(), seed);
    });
}

}
