#pragma once

#include "MatchGame/Presentation/Motion/Dropper.h"
#include "MatchGame/Presentation/Views/BoardView.h"

#include <deque>

namespace MatchGame {

class BoardController;

// The dropper of block views: one fall after another. A fall that was asked for before the last one ended goes on with
// its speed, from the next frame on.
class DropperV2 final : public AbstractDropper {
public:
    ~DropperV2() override;

    void Drop(DropRequest request) override;

private:
    friend class DropSyncManager;

    void StartNext(float initialSpeed);
    void LeaveCell();
    float DistanceInSpawner(const DropWaypoint &waypoint, float measured) const override;
    void OnStarted() override;
    void OnMoved(const DropWaypoint &towards) override;
    void OnLanded(IDropListener &listener) override;

    std::deque<DropRequest> waiting;
    // Its listener is being told of a landing.
    bool isLanding = false;
    // The one that it leaves, in a fall that goes in step with others.
    std::optional<Vector2Int> cell;
};

// Lets blocks that fall cell by cell do it in step: one that has closed in on the block which is leaving the cell ahead
// takes over its motion.
class DropSyncManager final : public Target {
public:
    explicit DropSyncManager(BoardController &board);

    void Enter(DropperV2 &dropper);
    void Leave(const Vector2Int &cell);
    void Sync(DropperV2 &dropper, const Vector2Int &targetCell) const;

private:
    struct Leaving {
        int count = 0;
        Ref<DropperV2> last;
    };

    Ref<BoardView> boardView;
    std::unordered_map<Vector2Int, Leaving> leavingByCell;
};

}
