/*
 * Registers the coin purchase handler that works with the bingo challenge's own purchase context.
 */
#include "Game/LiveEvents/Bingo/BingoChallengeQuestModels.h"
#include "Game/Store/Purchases/FeaturePurchaseHandlers.h"

namespace Tarrowby {

using BingoChallengePurchaseHandler = FeatureCoinPurchaseHandler<BingoChallengePurchaseContext>;
DESCRIBED_TYPE(BingoChallengePurchaseHandler, "Tarrowby.BingoChallengePurchaseHandler")

}
