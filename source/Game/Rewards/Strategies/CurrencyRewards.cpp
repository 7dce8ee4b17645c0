#include "Game/Rewards/Strategies/CurrencyRewards.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

DESCRIBED_TYPE(CoinsReward, "Tarrowby.CoinsReward")
DESCRIBED_TYPE(DailySpinsReward, "Tarrowby.DailySpinsReward")
DESCRIBED_TYPE(PrizeShopTicketsReward, "Tarrowby.PrizeShopTicketsReward")
DESCRIBED_TYPE(BiscaneClimbGoldenKeysReward, "Tarrowby.BiscaneClimbGoldenKeysReward")
DESCRIBED_STRATEGY(PetRechargeReward, AnnouncedReward)
DESCRIBED_STRATEGY(GoldMedalReward, AnnouncedReward)

}
