#include "Game/LiveEvents/Bingo/IBingoModels.h"
#include "Game/Store/Purchases/FeaturePurchaseHandlers.h"

namespace Tarrowby {

using BingoChallengePurchaseHandler = FeatureCoinPurchaseHandler<IBingoChallengeQuestModel>;
DESCRIBED_TYPE(BingoChallengePurchaseHandler, "Tarrowby.BingoChallengePurchaseHandler")

}
