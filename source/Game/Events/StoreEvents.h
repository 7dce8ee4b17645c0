#pragma once

#include "Foundation/Signal.h"
#include "Game/Events/FlowEvent.h"

#include <memory>
#include <string>
#include <vector>

namespace Norvex {
struct RewardModel;
}

// The player's coins, and the store.
namespace Tarrowby {

struct CoinBalanceChanged : FlowEvent<CoinBalanceChanged> {
    int32_t PreviousBalance = 0;
    int32_t CurrentBalance = 0;
};
// Asks the game's flow for the store. The names stand in Configuration/Constants/StoreConstants.h.
struct RequestStoreOpen : FlowEvent<RequestStoreOpen> {
    std::string Type;
    std::string EntryPoint;
    std::string TargetSectionId;
    // What the player needs. For coins this is the whole price, as those that he has count.
    std::shared_ptr<Norvex::RewardModel> TargetReward;
    // Run when the player is back from the store.
    std::vector<Action> CompleteActions;
};
// The same from the offer of more moves, for which the flow has a state of its own.
struct DesperateBuyRequestStoreOpen : FlowEvent<DesperateBuyRequestStoreOpen, RequestStoreOpen> {
    // After a purchase whose rewards were granted.
    Action PurchaseAndRewardsSuccess;
    // Nobody has tapped.
    bool ForcedPopup = false;
};

// The player cannot pay for this.
struct InsufficientFundsEvent : FlowEvent<InsufficientFundsEvent> {
    std::shared_ptr<Norvex::RewardModel> TargetReward;
};
// Whether he has bought it in the store.
struct TargetRewardBoughtEvent : FlowEvent<TargetRewardBoughtEvent> {
    bool TargetRewardBought = false;
};

struct StoreContentComplete : FlowEvent<StoreContentComplete> {};
struct StoreVideoAdWatched : FlowEvent<StoreVideoAdWatched> {};
struct RequestConnectToStorePopup : FlowEvent<RequestConnectToStorePopup> {};
struct LivesFullPopupClosedEvent : FlowEvent<LivesFullPopupClosedEvent> {};

}
