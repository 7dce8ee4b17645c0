#pragma once

#include "Game/Events/FlowEvent.h"
#include "Game/Events/TaskFields.h"

#include <map>
#include <optional>
#include <string>

// Events about what the player gets and loses besides coins.
namespace Tarrowby {

// The number of hearts changes. If hearts are lost, this is sent before the wallet changes.
struct HeartsChangedEvent : FlowEvent<HeartsChangedEvent> {
    int32_t current = 0;
    int32_t previous = 0;
};

// For analytics: a reward was granted.
struct RewardReceivedEvent : FlowEvent<RewardReceivedEvent>,
                             Tells<RewardReceivedEvent, Norvex::IBundleIDEvent, Norvex::IAmountEvent,
                                   Norvex::IItemBalanceEvent, Norvex::IItemQuantityEvent> {
    // How many coins or the like the player got; mostly 0 for other rewards.
    int32_t Amount = 0;
    std::string ItemID;
    std::string Currency;
    std::string BundleID;
    int32_t ItemQuantity = 0;
};

struct TBRewardReceivedEvent : FlowEvent<TBRewardReceivedEvent, RewardReceivedEvent>,
                               Tells<TBRewardReceivedEvent, IDurationEvent, IPrefixItemIDEvent, IImmediateEvent,
                                     Norvex::ISourceEvent, Norvex::IDataEvent> {
    void Reset() override { ResetAllBut(&TBRewardReceivedEvent::Data); }

    std::optional<std::string> LegacyItemID;
    std::string Prefix;
    std::map<std::string, std::string> Data;
    std::optional<int64_t> Duration;
    std::string Source;
    bool IsImmediate = false;
};

// For analytics: the player has bought something for coins.
struct GameItemBuyEvent : FlowEvent<GameItemBuyEvent>,
                          Tells<GameItemBuyEvent, Norvex::IAmountEvent, Norvex::IItemBalanceEvent,
                                Norvex::IBundleIDEvent, Norvex::IItemQuantityEvent> {
    std::string Currency;
    int32_t Amount = 0;
    std::string ItemID;
    std::string BundleID;
    int32_t ItemQuantity = 0;
};

// A GameItemBuyEvent with the game's own details.
struct TBGameItemBuyEvent : FlowEvent<TBGameItemBuyEvent, GameItemBuyEvent>,
                            Tells<TBGameItemBuyEvent, IDurationEvent, IPrefixItemIDEvent, IImmediateEvent, IPlacementID,
                                  Norvex::ISourceEvent, Norvex::IDataEvent> {
    std::optional<std::string> LegacyItemID;
    std::string Prefix;
    std::optional<int64_t> Duration;
    // Whether it was bought to go on with a level that was lost.
    bool IsKeepPlaying = false;
    std::string Source;
    std::string PlacementID;
    std::map<std::string, std::string> Data;
    bool IsImmediate = false;
};

// Has analytics report the player's balance.
struct GameBalanceEvent : FlowEvent<GameBalanceEvent> {};

}
