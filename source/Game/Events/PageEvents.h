#pragma once

#include "Game/Events/FlowEvent.h"

// Events about the pages of the main screen, of which the map is one.
namespace Tarrowby {

// The key for going back was pressed: from another page it leads to the map.
struct ReturnToMapPage : FlowEvent<ReturnToMapPage> {
    // Stays false if the map is in view already.
    bool HasReturned = false;
};

// Makes a page, which is otherwise made when the player first goes there. Send this before another event that the page
// has to hear.
struct MakeMapPage : FlowEvent<MakeMapPage> {
    // For a popup that leads to a page: while it is open, the page is loaded without holding up a frame.
    static void LoadAhead(std::string pageId);

    // One of IslandCanvasLayoutConfig::HudLayoutPages.
    std::string PageId;
    bool OnlyLoads = false;
};

}
