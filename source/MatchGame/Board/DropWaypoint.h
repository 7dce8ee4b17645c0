#pragma once

#include "Foundation/Geometry.h"

namespace MatchGame {

// One point of the way along which a falling block is shown. The rules' path finder makes them, and the board's view
// fills in where they lie.
struct DropWaypoint {
    Vector2Int gridKey;
    // Added to the cell: a portal's direction at a portal.
    Vector2Int offset;
    int32_t z = 0;
    // The block is put here without travelling: the exit of a portal.
    bool snap = false;
    // The block enters the portal between the two blocks with these keys.
    bool inlet = false;
    int32_t portalInlet = 0;
    int32_t portalOutlet = 0;
    // The first point behind a portal.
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
    // This part's share of the whole way.
    float ratio = 0;
};

}
