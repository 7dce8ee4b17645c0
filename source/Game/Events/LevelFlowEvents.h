#pragma once

#include "Foundation/Signal.h"
#include "Game/Events/FlowEvent.h"

// Events on the way to a level, through it and back. What the match-three engine itself knows of a level's life is in
// MatchGame/Levels/LevelEvents.h.
namespace Tarrowby {

// The player wants to play. The level is always the highest that is open, whatever Level says.
struct PlayLevel : FlowEvent<PlayLevel> {
    int32_t Level = 0;
};
struct LoadLevel : FlowEvent<LoadLevel> {};
struct EnteringLevel : FlowEvent<EnteringLevel> {};
struct RestartLevel : FlowEvent<RestartLevel> {};
struct ExitingLevel : FlowEvent<ExitingLevel> {};
// Play goes on after an interruption. The board first resolves what is due, then the callback is called.
struct ReEnterGame : FlowEvent<ReEnterGame> {
    Action Callback;
};
// Asks the board to play its entrance. When that is over, the flow's trigger "Completed" is set.
struct ShowGameEntrance : FlowEvent<ShowGameEntrance> {};
struct ShowGameTutorials : FlowEvent<ShowGameTutorials> {};

// In a level of several boards: one is done, and the next one comes.
struct BoardComplete : FlowEvent<BoardComplete> {};
struct AdvanceNextBoard : FlowEvent<AdvanceNextBoard> {};

struct WinLevel : FlowEvent<WinLevel> {};
struct WinLevelWithStars : FlowEvent<WinLevelWithStars> {
    int32_t Stars = 0;
};
struct LoseLevelFlow : FlowEvent<LoseLevelFlow> {};
// Asks to turn the moves that are left after a win into effects on the board. The callback is called when that is over.
struct PostWinLevelFlow : FlowEvent<PostWinLevelFlow> {
    Action Callback;
};
// The player has tapped to skip the rest of the show after a win.
struct TapToSkip : FlowEvent<TapToSkip> {
    bool Active = false;
};
struct SkipLevelWinFlow : FlowEvent<SkipLevelWinFlow> {};

// The banner with the game's name, which celebrates a win, is showing.
struct TarrowbyBanner : FlowEvent<TarrowbyBanner> {};

// An advert is to come before the next level.
struct PlayPreLevelInterstitial : FlowEvent<PlayPreLevelInterstitial> {};
struct HeartConsumedOnLevelStart : FlowEvent<HeartConsumedOnLevelStart> {};
struct StartInGameBanners : FlowEvent<StartInGameBanners> {};

enum class LevelEndType : int32_t { Win, Lose, Quit };

// A debug tool has changed the unlocked level.
struct DebugLevelChange : FlowEvent<DebugLevelChange> {
    int32_t level = 0;
};

}
