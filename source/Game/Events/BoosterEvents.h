#pragma once

#include "BoardPowers/PowerEvents.h"
#include "Foundation/Signal.h"
#include "Game/Events/FlowEvent.h"

#include <optional>
#include <string>

namespace MatchGame {
class BoardController;
class MorphBlock;
}

// Events about boosters and powers, before a level and in it.
namespace Tarrowby {

// The events of a booster that is used in a level, from the tap on its button to the end of its turn.
struct BoosterInputEnableEvent : FlowEvent<BoosterInputEnableEvent> {
    std::string BoosterId;
};
struct BoosterUseCanceledEvent : FlowEvent<BoosterUseCanceledEvent> {
    std::string BoosterId;
};
struct BoosterUseStartEvent : FlowEvent<BoosterUseStartEvent> {
    std::string BoosterId;
};
struct BoosterUseCompletedEvent : FlowEvent<BoosterUseCompletedEvent> {
    std::string BoosterId;
};
struct OvenMittFirstTileSelected : FlowEvent<OvenMittFirstTileSelected> {};
struct OvenMittSecondTileSelected : FlowEvent<OvenMittSecondTileSelected> {};

// This booster would help now; an empty name means that none would.
struct BoosterSuggested : FlowEvent<BoosterSuggested> {
    std::string BoosterId;
};
struct BoosterCancelSuggestion : FlowEvent<BoosterCancelSuggestion> {};

// The player has used a booster, a life or the like.
struct PowerUpEvent : FlowEvent<PowerUpEvent>,
                      Tells<PowerUpEvent, Norvex::IItemBalanceEvent, Norvex::IItemQuantityEvent> {
    std::string ItemID;
    std::optional<std::string> LegacyItemID;
    // The context, such as Boosters::INGAME_BOOSTERS.
    std::string TypeCD;
    std::string Currency;
    int32_t ItemQuantity = 0;
};
// A booster costs nothing until the player leaves the level.
struct EnableUnlimitedBooster : FlowEvent<EnableUnlimitedBooster> {
    std::string boosterName;
    Action onComplete;
};

// The player has pressed a booster's button in the popup before a level, whatever came of that.
struct PreGameBoosterSelected : FlowEvent<PreGameBoosterSelected> {
    std::string BoosterId;
};
// Sent to place a booster on the board, such as one that the player chose before the level.
struct AddBoosterToBoard : FlowEvent<AddBoosterToBoard> {
    // The booster's name in BoardBoosterController::Config, which assigns one of the board's inputs to it.
    std::string BoosterName;
    std::string BoosterConst;
    // Gets each block's change before it is shown. The change is shown when resumeCommand is called.
    Delegate<void(MatchGame::MorphBlock &command, MatchGame::BoardController &board, const Action &resumeCommand)>
        OnReplaceBlock;
    Action OnComplete;
    int32_t Rank = 0;
    int32_t Count = 1;
};
struct PreGameBoosterUseStartEvent : FlowEvent<PreGameBoosterUseStartEvent, BoosterUseStartEvent> {
    int32_t Quantity = 0;
};
struct PreGameBoostersFlowComplete : FlowEvent<PreGameBoostersFlowComplete> {};

// A power has blocked the player's input on the board, or has made it valid again.
struct PowerChangeInputEvent : FlowEvent<PowerChangeInputEvent> {
    bool isValid = false;
};
using BoardPowers::PowerActivatedEvent;
using BoardPowers::PowerFinishedEvent;
using BoardPowers::PowerReadyEvent;
// Sent instead of the event for the end of a turn, when a power has acted.
struct ResolveEndReplacement : FlowEvent<ResolveEndReplacement> {};

struct AllBoostersAdded : FlowEvent<AllBoostersAdded> {};
struct PurchaseBoosterFromPopup : FlowEvent<PurchaseBoosterFromPopup> {
    std::string BoosterName;
};

// The number that a boost adds to a reward has flown to its place.
struct BoostARewardDooberAnimCompleted : FlowEvent<BoostARewardDooberAnimCompleted> {
    int32_t StartValue = 0;
    int32_t EndValue = 0;
    int32_t Amount = 0;
};
struct BoostARewardPreGameTweenEvent : FlowEvent<BoostARewardPreGameTweenEvent> {};

}
