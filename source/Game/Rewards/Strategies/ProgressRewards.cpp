#include "Game/Rewards/Strategies/ProgressRewards.h"

#include "Foundation/Describe.h"
#include "Game/Rewards/Strategies/ClientRewardStrategy.h"

namespace Tarrowby {

DESCRIBED_STRATEGY(WinStreakProgressReward, AwaitedReward)
DESCRIBED_STRATEGY(RainbowRunTrackerCurrentScoreReward, AwaitedReward)
DESCRIBED_STRATEGY(RainbowRunTrackerHighScoreReward, AwaitedReward)
DESCRIBED_STRATEGY(RestoreProgressReward, AwaitedReward)
DESCRIBED_STRATEGY(DailyRewardAdminSetStreakValueReward, AwaitedReward)
DESCRIBED_STRATEGY(DailyRewardKeepStreakReward, AwaitedReward)
DESCRIBED_STRATEGY(PetTokenProgressReward, AwaitedReward)

}
