#pragma once

#include "MatchGame/Board/DropWaypoint.h"
#include "MatchGame/Board/ViewTypes.h"

#include "Foundation/Target.h"

#include <memory>
#include <vector>

namespace MatchGame {

class DropSyncManager;

// Hears of one fall. The view is the one that falls at that moment: a block may change its look on the way.
class IDropListener {
public:
    virtual ~IDropListener() = default;

    // Before it first moves.
    virtual void OnStarted(BlockView &view) = 0;
    // Between the portals with the keys of the waypoint.
    virtual void OnPortalIn(BlockView &view, const DropWaypoint &waypoint) = 0;
    virtual void OnPortalOut(BlockView &view) = 0;
    // The last one when no further fall waits.
    virtual void OnLanded(BlockView &view, bool isLast) = 0;
};

struct DropRequest {
    // With their positions filled in.
    std::vector<DropWaypoint> waypoints;
    // In the board's units and seconds.
    float gravity = 0;
    float terminal = 0;
    std::unique_ptr<IDropListener> listener;
    // For blocks that fall cell by cell, in step with those before them; none for any other fall.
    Ref<DropSyncManager> syncManager;
};

// Lets a block's view fall. A drop can pass to another view on its way, when the block changes its look.
class IDropper {
public:
    virtual ~IDropper() = default;

    virtual void Attach(BlockView &view) = 0;
    virtual void Detach() = 0;
    // After those that were asked for before.
    virtual void Drop(DropRequest request) = 0;
};

}
