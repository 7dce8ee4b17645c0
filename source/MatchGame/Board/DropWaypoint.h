#pragma once

#include "Foundation/Geometry.h"

namespace MatchGame {

// One point on the path along which a falling block is shown. The rules' path finder creates it, and the board's view
// fills in its position.
struct DropWaypoint {
    Vector2Int gridKey;
    // Added to gridKey, in cells. At a portal, this is one step in the portal's direction.
    Vector2Int offset;
    int32_t z = 0;
    // The block jumps to this point, as at the exit of a portal.
    bool snap = false;
    // Whether the block enters a portal here. portalInlet and portalOutlet are the keys of the portal's two blocks.
    bool inlet = false;
    int32_t portalInlet = 0;
    int32_t portalOutlet = 0;
    // Whether this is the first point behind a portal.
    bool outlet = false;
    bool hold = false;
    bool fallThrough = false;
    bool inSpawner = false;
    uint32_t inSpawnerDepth = 0;
    uint32_t step = 0;

    Vector2 position;
    float zPosition = 0;
    Vector2 direction;
    float distance = 0;
    // The distance from the previous point to this one, as a share of the whole path.
    float ratio = 0;
};

}
