#pragma once

#include "Game/Store/Purchases/PurchaseContexts.h"

#include "Engine/Rewards/RewardModel.h"

namespace Tarrowby {

struct UnawaitedItemGranted;

class OfferPurchaseContext : public StoredPurchaseContext, public IStoreTitledPurchaseContext {
public:
    std::string StoreTitleKey() const override { return storeTitleKey; }
    PurchaseNote Note() const override;

    std::string storeTitleKey;
    std::string OfferId;
};

// The purchase of an offer that also gives each teammate something.
class TeamOfferPurchaseContext final : public OfferPurchaseContext {
public:
    PurchaseNote Note() const override;

    std::shared_ptr<Norvex::RewardModel> TeamReward;
};

struct OfferPurchases {
    // Called after a purchase for money, wherever and whenever it was paid: counts how often the offer was bought, and
    // sends teammates their gift.
    static void OnGranted(IPurchaseContextWithItem &context);
    static void OnGranted(const PurchaseNote &note);
    static void OnGrantedLate(UnawaitedItemGranted &event);
    // Sends the gifts that are still waiting. Those that can't be sent, such as without a connection, wait for the next
    // visit to the map.
    static void SendWaitingTeamGifts();

    // For testers: whether the buyer gets the gift too, and needs no teammate.
    static bool DebugSendTeamGiftToSelf;
};

}
