#include "Game/Events/MapEvents.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

DESCRIBED_TYPE(JumpToEpisode, "Tarrowby.JumpToEpisode")
DESCRIBED_TYPE(RequestPreLevelPopup, "Tarrowby.RequestPreLevelPopup")
DESCRIBED_TYPE(RequestIslandCanvasScrollToPage, "Tarrowby.RequestIslandCanvasScrollToPage")
DESCRIBED_TYPE(LoadWorld, "Tarrowby.LoadWorld")
DESCRIBED_TYPE(MaxEpisodesChanged, "Tarrowby.MaxEpisodesChanged")

}
