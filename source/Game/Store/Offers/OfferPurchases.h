#pragma once

#include "Game/Store/Purchases/PurchaseContexts.h"

#include "Engine/Rewards/RewardModel.h"

namespace Tarrowby {

class OfferPurchaseContext : public StoredPurchaseContext, public IStoreTitledPurchaseContext {
public:
    std::string StoreTitleKey() const override { return storeTitleKey; }

    std::string storeTitleKey;
    std::string OfferId;
};

// Each teammate gets something too.
class TeamOfferPurchaseContext final : public OfferPurchaseContext {
public:
    std::shared_ptr<Norvex::RewardModel> TeamReward;
};

struct OfferPurchases {
    // What follows from a purchase for money, wherever it was paid: offers are counted, and teammates get their gift.
    static void OnGranted(IPurchaseContextWithItem &context);

    // For testers: the buyer gets the gift too, and needs no teammate.
    static bool DebugSendTeamGiftToSelf;
};

}
