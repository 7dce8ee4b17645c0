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
// Asks the game's flow for the store. The names stand in Configuration/Constants/StoreConstants.h.
struct RequestStoreOpen : FlowEvent<RequestStoreOpen> {
    std::string Type;
    std::string EntryPoint;
    std::string TargetSectionId;
    // What the player needs. For coins this is the whole price, not only what he lacks.
    std::shared_ptr<Norvex::RewardModel> TargetReward;
    // Called when the player is back from the store.
    std::vector<Action> CompleteActions;
};
// Asks for the store from the offer of more moves, for which the flow has a state of its own.
struct DesperateBuyRequestStoreOpen : FlowEvent<DesperateBuyRequestStoreOpen, RequestStoreOpen> {
    // Called after a purchase whose rewards were granted.
    Action PurchaseAndRewardsSuccess;
    // Whether the store opens without a tap.
    bool ForcedPopup = false;
};

// The player can't pay for the reward.
struct InsufficientFundsEvent : FlowEvent<InsufficientFundsEvent> {
    std::shared_ptr<Norvex::RewardModel> TargetReward;
};
// Whether the player has bought the reward in the store.
struct TargetRewardBoughtEvent : FlowEvent<TargetRewardBoughtEvent> {
    bool TargetRewardBought = false;
};

struct StoreContentComplete : FlowEvent<StoreContentComplete> {};
struct StoreVideoAdWatched : FlowEvent<StoreVideoAdWatched> {};
struct RequestConnectToStorePopup : FlowEvent<RequestConnectToStorePopup> {};
struct LivesFullPopupClosedEvent : FlowEvent<LivesFullPopupClosedEvent> {};

}
