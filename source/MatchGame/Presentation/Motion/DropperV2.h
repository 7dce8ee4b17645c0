#pragma once

#include "MatchGame/Board/DropWaypoint.h"
#include "MatchGame/Presentation/Views/BoardView.h"

#include <deque>

// How a block's view falls.
namespace MatchGame {

class BoardController;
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

// A fall that gains speed up to a terminal one. In the board's units and seconds.
struct FallMotion {
    float gravity = 0;
    float terminal = 0;
    float initialSpeed = 0;
    float distance = 0;
    float duration = 0;
    float time = 0;

    FallMotion() = default;
    FallMotion(float distance, float gravity, float terminal, float speedBefore);

    float SpeedAt(float seconds) const { return std::min(initialSpeed + gravity * seconds, terminal); }
    float DistanceAt(float seconds) const;
    bool IsOver() const { return !(time < duration); }
    // How much of the way is done.
    float Ratio() const { return distance > 0 ? DistanceAt(time) / distance : 1; }
};

// Moves the view of a block along its way, one fall after another. A fall that was asked for before the last one ended
// goes on with its speed.
class DropperV2 final : public Target {
public:
    explicit DropperV2(BlockView &view) : view(&view) {}
    ~DropperV2() override;

    void Drop(DropRequest request);
    // The other view takes over, also on the way: the block changes its look.
    void Attach(BlockView &newView);

private:
    friend class DropSyncManager;

    void Start(float initialSpeed);
    void MeasureWay();
    void OnUpdate(float deltaTime);
    void Move();
    void Follow(const DropWaypoint &waypoint, float partLeft);
    void Land();

    Ref<BlockView> view;
    std::deque<DropRequest> waiting;
    bool isDropping = false;

    // The fall under way.
    DropRequest current;
    FallMotion motion;
    bool hasStarted = false;
    // How many waypoints it has come to.
    size_t reached = 0;
    // The one that it leaves.
    Vector2Int cell;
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
