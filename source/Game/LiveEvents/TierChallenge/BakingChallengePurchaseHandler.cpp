/*
 * Makes a coin purchase handler for ITierChallengeOptInQuestModel from the general template, and
 * describes it by name.
 */
#include "Game/LiveEvents/TierChallenge/ITierChallengeModels.h"
#include "Game/Store/Purchases/FeaturePurchaseHandlers.h"

namespace Tarrowby {

using BakingChallengePurchaseHandler = FeatureCoinPurchaseHandler<ITierChallengeOptInQuestModel>;
DESCRIBED_TYPE(BakingChallengePurchaseHandler, "Tarrowby.BakingChallengePurchaseHandler")

}
