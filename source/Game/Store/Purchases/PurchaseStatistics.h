#pragma once

#include "Engine/Rewards/RewardModel.h"

namespace Norvex {
class IPurchaseContext;
}

namespace Tarrowby {

class HardStoreItem;

// Adds purchases to the player's statistics. `rewards` is what he was given for his money.
struct PurchaseStatistics {
    // The context may be null.
    static void Collect(const HardStoreItem &item, const Norvex::RewardModels &rewards,
                        const Norvex::IPurchaseContext *context);
    // For purchases on the web. Their price isn't added to the dollars that the player has spent in all, or in the
    // level.
    static void CollectFromWeb(const HardStoreItem &item, const Norvex::RewardModels &rewards);

    // Counts what is spent while a level is played. The cost is in coins; 0 for another currency.
    static void CountCoinsInLevel(int32_t cost);
};

}
