#pragma once

#include "MatchGame/Presentation/BlockView.h"
#include "MatchGame/Presentation/BoardView.h"

#include <deque>
#include <unordered_map>

namespace MatchGame {

class BoardController;

// A fall that gains speed up to a terminal one. In the board's units and seconds.
struct FallMotion {
    float gravity = 0;
    float terminal = 0;
    float initialSpeed = 0;
    float distance = 0;
    float duration = 0;
    float time = 0;

    FallMotion() = default;
    FallMotion(float distance, float gravity, float terminal, float initialSpeed);

    float SpeedAt(float seconds) const { return std::min(initialSpeed + gravity * seconds, terminal); }
    float DistanceAt(float seconds) const;
    bool IsOver() const { return !(time < duration); }
    // How much of the way is done.
    float Ratio() const { return distance > 0 ? DistanceAt(time) / distance : 1; }
};

// Moves the view of a block along its way, one fall after another. A fall that was asked for before the last one ended
// goes on with its speed.
class DropperV2 final : public IDropper, public Target {
public:
    ~DropperV2() override;

    void Attach(BlockView &newView) override;
    void Detach() override;
    void Drop(DropRequest request) override;

private:
    friend class DropSyncManager;

    void Start(float initialSpeed);
    void End();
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
    bool isInPortal = false;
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
