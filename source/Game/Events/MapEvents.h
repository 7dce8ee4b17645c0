#pragma once

#include "Game/Events/FlowEvent.h"

#include <string>

// What the map of the islands is asked to do, and what has changed about it.
namespace Tarrowby {

struct JumpToEpisode : FlowEvent<JumpToEpisode> {};
struct RequestPreLevelPopup : FlowEvent<RequestPreLevelPopup> {};
struct RequestIslandCanvasScrollToPage : FlowEvent<RequestIslandCanvasScrollToPage> {
    std::string PageId;
};

struct LoadWorld : FlowEvent<LoadWorld> {
    // Of the island that the player is on.
    int32_t Id = 0;
};
struct MaxEpisodesChanged : FlowEvent<MaxEpisodesChanged> {};

}
