/*
 * Holds one process-wide set of reward sources, so features that take the address of the same
 * member get the same source.
 */
#include "Game/Rewards/RewardSources.h"

#include "Foundation/Describe.h"
#include "Foundation/ProcessState.h"

namespace Tarrowby {

static constinit ProcessWide<RewardSources> sharedRewardSources;

RewardSources &RewardSources::Get() { return sharedRewardSources.Get(); }

void DefaultRewardSource::Describe(TypeDescription<DefaultRewardSource> type) {
    type.Interface<Norvex::IRewardSource>();
}
DESCRIBED_TYPE(DefaultRewardSource, "Tarrowby.DefaultRewardSource")

}
