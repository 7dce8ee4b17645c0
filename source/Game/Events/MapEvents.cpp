/*
 * Describes the requests to the island map and the news about it, from page jumps and level
 * buttons to airship flights, badges and scrolling. Each name is "Tarrowby." plus the name of the
 * type.
 */
#include "Game/Events/MapEvents.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

// The numbers in these events don't all start alike. LevelButtonClicked::levelId starts at -1, so
// an event that was never filled in can be told from one for level 0. The ids in JumpToEpisode and
// LoadWorld, and the Level in RequestPreLevelPopup, start at 0, where the two look the same.
DESCRIBED_TYPE(JumpToEpisode, "Tarrowby.JumpToEpisode")
DESCRIBED_TYPE(RequestPreLevelPopup, "Tarrowby.RequestPreLevelPopup")
DESCRIBED_TYPE(CancelRequestPreLevelPopup, "Tarrowby.CancelRequestPreLevelPopup")
DESCRIBED_TYPE(RequestIslandCanvasScrollToPage, "Tarrowby.RequestIslandCanvasScrollToPage")
DESCRIBED_TYPE(LoadWorld, "Tarrowby.LoadWorld")
DESCRIBED_TYPE(MaxEpisodesChanged, "Tarrowby.MaxEpisodesChanged")
DESCRIBED_TYPE(WorldTypeChanged, "Tarrowby.WorldTypeChanged")
DESCRIBED_TYPE(IslandLayoutLoadEvent, "Tarrowby.IslandLayoutLoadEvent")
DESCRIBED_TYPE(PaginationCurrentRefreshed, "Tarrowby.PaginationCurrentRefreshed")
DESCRIBED_TYPE(LevelButtonClicked, "Tarrowby.LevelButtonClicked")
DESCRIBED_TYPE(RequestAirShipFlow, "Tarrowby.RequestAirShipFlow")
DESCRIBED_TYPE(SkipAirShipFlow, "Tarrowby.SkipAirShipFlow")
DESCRIBED_TYPE(IslandFlowComplete, "Tarrowby.IslandFlowComplete")
DESCRIBED_TYPE(MapProgressionRefresh, "Tarrowby.MapProgressionRefresh")
DESCRIBED_TYPE(NewAirshipAddedEvent, "Tarrowby.NewAirshipAddedEvent")
DESCRIBED_TYPE(CheckMapBadges, "Tarrowby.CheckMapBadges")
DESCRIBED_TYPE(UpdateBadgeManagerEvent, "Tarrowby.UpdateBadgeManagerEvent")
DESCRIBED_TYPE(StandardizedBadgeSelfDeactivated, "Tarrowby.StandardizedBadgeSelfDeactivated")
DESCRIBED_TYPE(ScrollToHomeEvent, "Tarrowby.ScrollToHomeEvent")
DESCRIBED_TYPE(ScrollToStoreEvent, "Tarrowby.ScrollToStoreEvent")
DESCRIBED_TYPE(MapHudNavButtonTeamsBindEvent, "Tarrowby.MapHudNavButtonTeamsBindEvent")
DESCRIBED_TYPE(MapHudNavDragTowardContext, "Tarrowby.MapHudNavDragTowardContext")

}
