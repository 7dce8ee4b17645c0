/*
 * Describes the events that lead to a level, through it and back to the map. Each entry pairs a
 * type from the header with a text name, so a renamed struct needs its string looked at too, as
 * the compiler doesn't compare the two.
 */
#include "Game/Events/LevelFlowEvents.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

// PlayLevel, WinLevelWithStars and DebugLevelChange carry a number that starts at 0, and TapToSkip
// a flag that starts false. ReEnterGame and PostWinLevelFlow carry a callback.
DESCRIBED_TYPE(PlayLevel, "Tarrowby.PlayLevel")
DESCRIBED_TYPE(LoadLevel, "Tarrowby.LoadLevel")
DESCRIBED_TYPE(EnteringLevel, "Tarrowby.EnteringLevel")
DESCRIBED_TYPE(RestartLevel, "Tarrowby.RestartLevel")
DESCRIBED_TYPE(ExitingLevel, "Tarrowby.ExitingLevel")
DESCRIBED_TYPE(ReEnterGame, "Tarrowby.ReEnterGame")
DESCRIBED_TYPE(ShowGameEntrance, "Tarrowby.ShowGameEntrance")
DESCRIBED_TYPE(ShowGameTutorials, "Tarrowby.ShowGameTutorials")
DESCRIBED_TYPE(BoardComplete, "Tarrowby.BoardComplete")
DESCRIBED_TYPE(AdvanceNextBoard, "Tarrowby.AdvanceNextBoard")
DESCRIBED_TYPE(WinLevel, "Tarrowby.WinLevel")
DESCRIBED_TYPE(WinLevelWithStars, "Tarrowby.WinLevelWithStars")
DESCRIBED_TYPE(LoseLevelFlow, "Tarrowby.LoseLevelFlow")
DESCRIBED_TYPE(PostWinLevelFlow, "Tarrowby.PostWinLevelFlow")
DESCRIBED_TYPE(TapToSkip, "Tarrowby.TapToSkip")
DESCRIBED_TYPE(SkipLevelWinFlow, "Tarrowby.SkipLevelWinFlow")
DESCRIBED_TYPE(TarrowbyBanner, "Tarrowby.TarrowbyBanner")
DESCRIBED_TYPE(PlayPreLevelInterstitial, "Tarrowby.PlayPreLevelInterstitial")
DESCRIBED_TYPE(HeartConsumedOnLevelStart, "Tarrowby.HeartConsumedOnLevelStart")
DESCRIBED_TYPE(StartInGameBanners, "Tarrowby.StartInGameBanners")
DESCRIBED_TYPE(DebugLevelChange, "Tarrowby.DebugLevelChange")

}
