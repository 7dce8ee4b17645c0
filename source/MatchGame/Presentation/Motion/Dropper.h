#pragma once

#include "MatchGame/Board/DropWaypoint.h"
#include "MatchGame/Presentation/Views/BlockView.h"

// How a block's view falls.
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

// Lets a block's view fall. A drop can pass to another view on its way, when the block changes its look.
class IDropper {
public:
    virtual ~IDropper() = default;

    // In place of the view before.
    virtual void Attach(BlockView &view) = 0;
    // A drop waits until there is a view again.
    virtual void Detach() = 0;
    virtual void Drop(DropRequest request) = 0;
};

// What all droppers share: they move their view along one way, frame by frame.
class AbstractDropper : public IDropper, public Target {
public:
    void Attach(BlockView &newView) override;
    void Detach() override;

protected:
    // From the next update on.
    void Start(DropRequest request, float initialSpeed);
    // How long the part of the way counts that leads to a waypoint inside a spawner.
    virtual float DistanceInSpawner(const DropWaypoint &waypoint, float measured) const { return measured; }
    // The way has been measured.
    virtual void OnStarted() {}
    virtual void OnMoved(const DropWaypoint &towards) {}
    // The view stands on the last waypoint; the listener is still to be told.
    virtual void OnLanded(IDropListener &listener) = 0;

    Ref<BlockView> view;
    bool isDropping = false;
    DropRequest current;
    FallMotion motion;

private:
    void Listen(bool listens);
    void MeasureWay();
    void OnUpdate(float deltaTime);
    void Move();
    void Follow(const DropWaypoint &waypoint, float partLeft);
    void Land();

    // Of a fall that has not been measured yet, for lack of a view.
    std::optional<float> waitingSpeed;
    bool hasMoved = false;
    // How many waypoints it has come to.
    size_t reached = 0;
};

// One fall at a time, each from rest and in step with nobody. A new one takes the place of one that is under way.
class Dropper final : public AbstractDropper {
public:
    void Drop(DropRequest request) override { Start(std::move(request), 0); }

private:
    void OnLanded(IDropListener &listener) override { listener.OnLanded(*view, true); }
};

}
