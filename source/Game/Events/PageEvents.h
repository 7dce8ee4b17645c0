#pragma once

#include "Game/Events/FlowEvent.h"

// What the pages beside the map are asked.
namespace Tarrowby {

// The key for going back was pressed: from another page it leads to the map.
struct ReturnToMapPage : FlowEvent<ReturnToMapPage> {
    // Not where the map is in view already.
    bool HasReturned = false;
};

// Pages are made when the player first goes there. Who tells one of them something before that has it made with this.
struct MakeMapPage : FlowEvent<MakeMapPage> {
    // For a popup that leads to a page: while it is open, the page is loaded without holding up a frame.
    static void LoadAhead(std::string pageId);

    // One of IslandCanvasLayoutConfig::HudLayoutPages.
    std::string PageId;
    bool OnlyLoads = false;
};

}
