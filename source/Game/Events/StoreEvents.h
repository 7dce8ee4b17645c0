#pragma once

#include "Foundation/Signal.h"
#include "Game/Events/FlowEvent.h"

#include <memory>
#include <string>
#include <vector>

namespace Norvex {
struct RewardModel;
}

// Events about the player's coins and the store.
namespace Tarrowby {

struct CoinBalanceChanged : FlowEvent<CoinBalanceChanged> {
    int32_t PreviousBalance = 0;
    int32_t CurrentBalance = 0;
};
// Asks the game's flow for the store. Configuration/Constants/StoreConstants.h lists the types and entry points.
struct RequestStoreOpen : FlowEvent<RequestStoreOpen> {
    std::string Type;
    std::string EntryPoint;
    std::string TargetSectionId;
    // What the player needs. For coins this is the whole price, not only what he lacks.
    std::shared_ptr<Norvex::RewardModel> TargetReward;
    // Called when the player is back from the store.
    std::vector<Action> CompleteActions;
};
// Sent by the offer of more moves. DesperateBuyStoreBehavior handles it, and opens an offer of coins, or else the
// store.
struct DesperateBuyRequestStoreOpen : FlowEvent<DesperateBuyRequestStoreOpen, RequestStoreOpen> {
    // Called after a purchase whose rewards were granted.
    Action PurchaseAndRewardsSuccess;
    // Whether the store opens without a tap.
    bool ForcedPopup = false;
};

// The player can't pay. TargetReward is the currency that he lacks, and how much of it; it may be null.
struct InsufficientFundsEvent : FlowEvent<InsufficientFundsEvent> {
    std::shared_ptr<Norvex::RewardModel> TargetReward;
};
// Sent after a purchase if the store was opened for a certain reward. Tells whether the player has bought enough of it.
struct TargetRewardBoughtEvent : FlowEvent<TargetRewardBoughtEvent> {
    bool TargetRewardBought = false;
};

struct StoreContentComplete : FlowEvent<StoreContentComplete> {};
struct StoreVideoAdWatched : FlowEvent<StoreVideoAdWatched> {};
struct RequestConnectToStorePopup : FlowEvent<RequestConnectToStorePopup> {};
struct LivesFullPopupClosedEvent : FlowEvent<LivesFullPopupClosedEvent> {};

}
