/*
 * Limits granted hearts to the room below the hard cap, and registers the currency strategies.
 */
#include "Game/Rewards/Strategies/CurrencyRewards.h"

#include "Foundation/Describe.h"
#include "Game/Player/Wallet/Hearts.h"

namespace Tarrowby {

bool HeartsReward::ApplyQuantity(int32_t count, Norvex::RewardModels &fallbackList) {
    // With room for 3, a grant of 5 adds 3. With 2 hearts above the cap, the room is -2, which
    // lowers the balance.
    if (const auto *hearts = dynamic_cast<const Hearts *>(InventoryItem()))
        count = std::min(count, hearts->HeartsRemainingUntilHardCap());
    return PurchasableReward::ApplyQuantity(count, fallbackList);
}

// The CurrencyReward template defines Describe itself, so DESCRIBED_STRATEGY would define it
// twice.
DESCRIBED_TYPE(CoinsReward, "Tarrowby.CoinsReward")
DESCRIBED_TYPE(DailySpinsReward, "Tarrowby.DailySpinsReward")
DESCRIBED_TYPE(PrizeShopTicketsReward, "Tarrowby.PrizeShopTicketsReward")
DESCRIBED_TYPE(BiscaneClimbGoldenKeysReward, "Tarrowby.BiscaneClimbGoldenKeysReward")
DESCRIBED_STRATEGY(HeartsReward, PurchasableReward)
DESCRIBED_STRATEGY(PetRechargeReward, AnnouncedReward)
DESCRIBED_STRATEGY(GoldMedalReward, AnnouncedReward)

}
