#pragma once

#include "MatchGame/Presentation/Motion/Dropper.h"
#include "MatchGame/Presentation/Views/BoardView.h"

#include <deque>

namespace MatchGame {

class BoardController;

// The dropper that block views use: falls wait for each other. A fall that is requested during another one begins in
// the frame after it, with the speed that the other one had at its end.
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
    // Whether the listener's OnLanded is running.
    bool isLanding = false;
    // The cell that the view is leaving, if it falls in step with others.
    std::optional<Vector2Int> cell;
};

// Keeps blocks that fall cell by cell in step: a block that catches up with the one leaving the cell ahead takes over
// its motion.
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
