#pragma once

#include "Game/Events/FlowEvent.h"

// What the pages beside the map are asked.
namespace Tarrowby {

// The key for going back was pressed: from another page it leads to the map.
struct ReturnToMapPage : FlowEvent<ReturnToMapPage> {
    // Not where the map is in view already.
    bool HasReturned = false;
};

}
