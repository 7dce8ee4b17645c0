/*
 * Keeps one function per item id and at most one default, and looks up the item's own first.
 */
#include "GemSdk/RewardClaimProvider.h"

#include "CommonSdk/Logging/LoggerManager.h"

namespace Kelvane::GemSdk {

static CommonSdk::Logger &LogOfRewards() {
    static CommonSdk::Logger &log = CommonSdk::LoggerManager::GetLogger("Kelvane.GemSdk.RewardClaimProvider");
    return log;
}

const GemRewardApplier *RewardClaimProvider::GetRewardApplier(const std::string &itemId) const {
    if (const auto own = awarders.find(itemId); own != awarders.end())
        return &own->second;
    // The pointer leads into this object. Adding other functions keeps it valid and replacing this
    // one changes what it points at, but removing it leaves the pointer dangling.
    return forAllOthers ? &*forAllOthers : nullptr;
}

void RewardClaimProvider::AddRewardApplier(const std::string &itemId, const GemRewardApplier &applier) {
    if (awarders.contains(itemId))
        LogOfRewards().Warn("Attempt to register multiple awarders for item {0}", itemId);
    awarders.insert_or_assign(itemId, applier);
}

void RewardClaimProvider::AddRewardApplier(const GemRewardApplier &applier) {
    if (forAllOthers)
        LogOfRewards().Warn("Attempt to register multiple default awarders");
    forAllOthers = applier;
}

}
