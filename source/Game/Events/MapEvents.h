#pragma once

#include "Game/Events/FlowEvent.h"

#include <string>

// What the map of the islands is asked to do.
namespace Tarrowby {

struct JumpToEpisode : FlowEvent<JumpToEpisode> {};
struct RequestPreLevelPopup : FlowEvent<RequestPreLevelPopup> {};
struct RequestIslandCanvasScrollToPage : FlowEvent<RequestIslandCanvasScrollToPage> {
    std::string PageId;
};

}
