/*
 * Registers the shared pass purchase handler for purchases made with the season's own context
 * type.
 */
#include "Game/LiveEvents/DailySpecials/Season/SeasonalRewardsMainQuestModel.h"
#include "Game/Store/Purchases/FeaturePurchaseHandlers.h"

namespace Tarrowby {

using SeasonPassPurchaseHandler = PassPurchaseHandler<SeasonalRewardsPurchaseContext>;
DESCRIBED_TYPE(SeasonPassPurchaseHandler, "Tarrowby.SeasonPassPurchaseHandler")

}
