#pragma once

#include "Engine/Rewards/RewardModel.h"

namespace Norvex {
class IPurchaseContext;
}

namespace Tarrowby {

class HardStoreItem;

// What the player's statistics keep of a purchase for money. The rewards are those that he was given.
struct PurchaseStatistics {
    // The context may be null.
    static void Collect(const HardStoreItem &item, const Norvex::RewardModels &rewards,
                        const Norvex::IPurchaseContext *context);
    // For purchases on the web, whose dollars count neither for the lifetime nor for the level.
    static void CollectFromWeb(const HardStoreItem &item, const Norvex::RewardModels &rewards);

    // Counts what is spent while a level is played. The cost is in coins; 0 for another currency.
    static void CountCoinsInLevel(int32_t cost);
};

}
