/*
 * Copies out of the source, at the time of the grant, which rewards were replaced and whether a
 * payout table is paying, since the source can forget both afterwards.
 */
#include "Engine/Rewards/RewardFlowData.h"

#include "Engine/Services/EngineEvents.h"

namespace Norvex {

RewardFlowData::RewardFlowData(const RewardGrantedEvent &event) : RewardFlowData(event.Reward, event.Source) {}

RewardFlowData::RewardFlowData(std::shared_ptr<RewardModel> reward, IRewardSource *source)
    : Reward(std::move(reward)), Source(source) {
    if (!Reward || !source || !source->OptionalSourceData)
        return;
    originalRewards = source->OptionalSourceData->GetFallbacks(Reward->Key);
    isDrawn = source->OptionalSourceData->CurrentPayoutKey() != nullptr;
}

}
