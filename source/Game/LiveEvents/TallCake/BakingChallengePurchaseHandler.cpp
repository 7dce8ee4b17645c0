/*
 * Registers the shared coin purchase handler for the tier challenge by binding its template to
 * TierChallengePurchaseContext.
 */
#include "Game/LiveEvents/TallCake/TierChallengeQuestModels.h"
#include "Game/Store/Purchases/FeaturePurchaseHandlers.h"

namespace Tarrowby {

using BakingChallengePurchaseHandler = FeatureCoinPurchaseHandler<TierChallengePurchaseContext>;
DESCRIBED_TYPE(BakingChallengePurchaseHandler, "Tarrowby.BakingChallengePurchaseHandler")

}
