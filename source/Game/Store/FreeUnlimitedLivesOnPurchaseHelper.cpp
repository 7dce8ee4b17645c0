#include "Game/Store/FreeUnlimitedLivesOnPurchaseHelper.h"

#include "Game/Configuration/Economy/StoreItems.h"
#include "Game/Configuration/SmallFeatureConfig.h"
#include "Game/Player/Stats.h"
#include "Game/Player/User.h"

#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Utilities/DateTimeUtil.h"
#include "Foundation/Describe.h"
#include "Foundation/TimeLeft.h"

namespace Tarrowby {

using namespace Norvex;

int32_t FreeUnlimitedLivesOnPurchaseHelper::GetFreeUnlimitedLives(const HardStoreItem &item) const {
    const SmallFeatureConfig *root = Services::Config()->Get<SmallFeatureConfig>();
    const auto *config = root && root->freeUnlimitedLivesOnPurchase ? &*root->freeUnlimitedLivesOnPurchase : nullptr;
    if (!config || !isEnabledOverride.value_or(config->enabled) || item.Price() < config->minPrice)
        return 0;
    const PurchaseStats stats = ServiceRef<User>()->GetComponent<Stats>()->Purchase();
    const int64_t last = stats.TimestampOfLastPurchaseWithFreeUnlimitedLives(), now = DateTimeUtil::GetUnixTime();
    const int64_t opening = HardStoreItem::timeWhichAllElementsAreBound.Get().value_or(now);
    // Measures the cooldown up to the store's opening, so that it can't end while the store is open. If the last free
    // lives were given since then, none of it is over.
    return TimeSince(last, std::max(opening, std::min(last, now))) >= config->cooldown ? config->amount : 0;
}

void FreeUnlimitedLivesOnPurchaseHelper::Describe(TypeDescription<FreeUnlimitedLivesOnPurchaseHelper> type) {
    type.Constructor<>();
}
DESCRIBED_TYPE(FreeUnlimitedLivesOnPurchaseHelper, "Tarrowby.FreeUnlimitedLivesOnPurchaseHelper")

}
