#pragma once

#include "Engine/Services/IGameEvent.h"
#include "Foundation/Object.h"
#include "Foundation/Signal.h"
#include "Foundation/Types.h"

#include <string>
#include <vector>

namespace Hostside {
class Transform;
}

namespace MatchGame {
class BoardController;
class MorphBlock;
}

namespace Norvex {
class View;
}

// What the parts of the game tell each other. Those of the level's life that the match-three engine knows stand in
// MatchGame/Levels/LevelEvents.h.
namespace Tarrowby {

// The game's flow, which designers write, can send each of them by its name ("Tarrowby.PlayLevel"): list new ones in
// the source file too.
template <typename Self>
struct FlowEvent : Norvex::GameEvent<Self> {
    static void Describe(TypeDescription<Self> type) { type.template Interface<Norvex::IGameEvent>(); }
};

// --- The way to a level, through it and back ---

// Sets a trigger of the flow's state machine.
struct StateMachineTrigger : FlowEvent<StateMachineTrigger> {
    std::string Trigger;
};
struct EnterGameControllerState : FlowEvent<EnterGameControllerState> {
    std::string StateName;
};
struct GameControllerReady : FlowEvent<GameControllerReady> {};
// The player wants to play: the highest level that is open, unless it is another one.
struct PlayLevel : FlowEvent<PlayLevel> {
    int32_t Level = 0;
};
struct LoadLevel : FlowEvent<LoadLevel> {};
struct EnteringLevel : FlowEvent<EnteringLevel> {};
struct RestartLevel : FlowEvent<RestartLevel> {};
struct ExitingLevel : FlowEvent<ExitingLevel> {};
// Play goes on after an interruption, once the board has resolved a turn for it: then comes the callback.
struct ReEnterGame : FlowEvent<ReEnterGame> {
    Action Callback;
};
// The board may play its entrance. "Completed" says that it is over.
struct ShowGameEntrance : FlowEvent<ShowGameEntrance> {};

struct WinLevel : FlowEvent<WinLevel> {};
struct WinLevelWithStars : FlowEvent<WinLevelWithStars> {
    int32_t Stars = 0;
};
struct LoseLevelFlow : FlowEvent<LoseLevelFlow> {};
// The moves that are left go onto the board. The callback comes when that is over.
struct PostWinLevelFlow : FlowEvent<PostWinLevelFlow> {
    Action Callback;
};
struct SkipLevelWinFlow : FlowEvent<SkipLevelWinFlow> {};

// --- Moves, score and what is collected ---

// The player gets more moves.
struct AddMoves : FlowEvent<AddMoves> {
    enum class AddMovesContext { PreGame, DesperateBuy, CoinFlip };

    int32_t Value = 0;
    AddMovesContext Context = AddMovesContext::PreGame;
};
// A move has left five more.
struct LastFiveMovesTriggered : FlowEvent<LastFiveMovesTriggered> {};
// One of the moves that were left flies to the board.
struct ConsumeMovesTriggered : FlowEvent<ConsumeMovesTriggered> {};

struct DesperateBuyPurchaseFlowStartEvent : FlowEvent<DesperateBuyPurchaseFlowStartEvent> {};
struct DesperateBuyPurchaseFlowCompleteEvent : FlowEvent<DesperateBuyPurchaseFlowCompleteEvent> {};
struct DesperateBuyKeepPlaying : FlowEvent<DesperateBuyKeepPlaying> {
    bool IsVideo = false;
    int32_t Tier = 0;
};

struct IncrementScoreEvent : FlowEvent<IncrementScoreEvent> {
    int32_t Value = 0;
};
// The same for what is shown.
struct IncrementScoreUIEvent : FlowEvent<IncrementScoreUIEvent> {
    int32_t Value = 0;
};
// From here on the level's score stays as it is set.
struct ForceScoreEvent : FlowEvent<ForceScoreEvent> {
    int32_t Value = 0;
};
// More stars than before. There is a place for each star, from which the doober may fly.
struct StarCountChanged : FlowEvent<StarCountChanged> {
    int32_t OldValue = 0;
    int32_t NewValue = 0;
    std::vector<Ref<Hostside::Transform>> Transforms;
    Ref<Norvex::View> Doober;
};
struct InLevelCollection : FlowEvent<InLevelCollection> {
    int32_t Count = 0;
};

struct BoardStatsUpdated : FlowEvent<BoardStatsUpdated> {};
struct BoardStatsSaved : FlowEvent<BoardStatsSaved> {
    bool wonLevel = false;
    bool levelingUp = false;
};

// --- Boosters ---

// The boosters of a level, from the tap on its button to the end of its turn.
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

// Some of the player's stock have been used.
struct PowerUpEvent : FlowEvent<PowerUpEvent> {
    std::string ItemID;
    // The context: see Boosters.
    std::string TypeCD;
    int32_t ItemQuantity = 0;
};
// A booster is free until the level is left.
struct EnableUnlimitedBooster : FlowEvent<EnableUnlimitedBooster> {
    std::string boosterName;
    Action onComplete;
};

// One that was chosen before the level lands on the board.
struct AddBoosterToBoard : FlowEvent<AddBoosterToBoard> {
    // Says which input of the board it feeds.
    std::string BoosterName;
    std::string BoosterConst;
    // Gets each block's change before it is shown. It is shown when the last argument is called.
    Delegate<void(MatchGame::MorphBlock &command, MatchGame::BoardController &board, const Action &resumeCommand)>
        OnReplaceBlock;
    Action OnComplete;
    int32_t Rank = 0;
    int32_t Count = 1;
};
struct PreGameBoostersFlowComplete : FlowEvent<PreGameBoostersFlowComplete> {};

// A power takes the board for itself, or gives it back.
struct PowerChangeInputEvent : FlowEvent<PowerChangeInputEvent> {
    bool isValid = false;
};

// --- The shop ---

struct CoinBalanceChanged : FlowEvent<CoinBalanceChanged> {
    int32_t PreviousBalance = 0;
    int32_t CurrentBalance = 0;
};
struct RequestStoreOpen : FlowEvent<RequestStoreOpen> {
    std::string EntryPoint;
};

}
