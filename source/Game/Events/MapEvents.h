#pragma once

#include "Game/Events/FlowEvent.h"

#include <string>

// Requests to the map of the islands, and events about changes of the map.
namespace Tarrowby {

// The map is changing to this page.
struct JumpToEpisode : FlowEvent<JumpToEpisode> {
    int32_t episodeId = 0;
};
// Asks for the popup before a level, which opens once the map waits for the player. The level is always the highest
// that is open, whatever Level says.
struct RequestPreLevelPopup : FlowEvent<RequestPreLevelPopup> {
    int32_t Level = 0;
};
struct CancelRequestPreLevelPopup : FlowEvent<CancelRequestPreLevelPopup> {};
struct RequestIslandCanvasScrollToPage : FlowEvent<RequestIslandCanvasScrollToPage> {
    std::string PageId;
};

struct LoadWorld : FlowEvent<LoadWorld> {
    // The id of the island that the player is on.
    int32_t Id = 0;
};
struct MaxEpisodesChanged : FlowEvent<MaxEpisodesChanged> {};

// The type is a WorldType.
struct WorldTypeChanged : FlowEvent<WorldTypeChanged> {
    int32_t Type = 0;
};
struct IslandLayoutLoadEvent : FlowEvent<IslandLayoutLoadEvent> {
    bool VignetteEnabled = false;
    bool PanZoomEnabled = false;
};
// The map's page has been chosen anew: the newest island, unless another page was asked for.
struct PaginationCurrentRefreshed : FlowEvent<PaginationCurrentRefreshed> {
    int32_t Current = 0;
};
struct LevelButtonClicked : FlowEvent<LevelButtonClicked> {
    int32_t levelId = -1;
};

// Asks the airship to fly on after a win, once the map is back. SkipAirShipFlow tells that it won't fly.
struct RequestAirShipFlow : FlowEvent<RequestAirShipFlow> {};
struct SkipAirShipFlow : FlowEvent<SkipAirShipFlow> {};
// The airship's flight, or the unlocking of an island, is over.
struct IslandFlowComplete : FlowEvent<IslandFlowComplete> {};
// The progress of a live event has changed, so what shows it on the map has to update.
struct MapProgressionRefresh : FlowEvent<MapProgressionRefresh> {};
struct NewAirshipAddedEvent : FlowEvent<NewAirshipAddedEvent> {};

struct CheckMapBadges : FlowEvent<CheckMapBadges> {};
struct UpdateBadgeManagerEvent : FlowEvent<UpdateBadgeManagerEvent> {};
// A badge has hidden itself, as its event ended before its time.
struct StandardizedBadgeSelfDeactivated : FlowEvent<StandardizedBadgeSelfDeactivated> {};

// Requests to scroll to a page of the map's screen.
struct ScrollToHomeEvent : FlowEvent<ScrollToHomeEvent> {};
struct ScrollToStoreEvent : FlowEvent<ScrollToStoreEvent> {};
struct MapHudNavButtonTeamsBindEvent : FlowEvent<MapHudNavButtonTeamsBindEvent> {};
struct MapHudNavDragTowardContext : FlowEvent<MapHudNavDragTowardContext> {
    int32_t Context = 0;
};

}
