#pragma once

#include "MatchGame/Board/DropWaypoint.h"
#include "MatchGame/Presentation/Views/BlockView.h"

// How the view of a block falls.
namespace MatchGame {

class DropSyncManager;

// Called during one fall, with the view that falls at that moment: a block may change its view on the way.
class IDropListener {
public:
    virtual ~IDropListener() = default;

    // Called before the first movement.
    virtual void OnStarted(BlockView &view) = 0;
    // Called when the view enters and leaves a portal. The waypoint has both portals' keys.
    virtual void OnPortalIn(BlockView &view, const DropWaypoint &waypoint) = 0;
    virtual void OnPortalOut(BlockView &view) = 0;
    // isLast is true if no further fall is waiting.
    virtual void OnLanded(BlockView &view, bool isLast) = 0;
};

struct DropRequest {
    // The way of the fall. Each waypoint's position must be filled in already.
    std::vector<DropWaypoint> waypoints;
    // In the board's units and seconds.
    float gravity = 0;
    float terminal = 0;
    std::unique_ptr<IDropListener> listener;
    // For blocks that fall cell by cell, in step with the blocks ahead; null for any other fall.
    Ref<DropSyncManager> syncManager;
};

// A fall that accelerates up to a terminal speed. In the board's units and seconds.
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
    // The part of the distance that is covered, from 0 to 1.
    float Ratio() const { return distance > 0 ? DistanceAt(time) / distance : 1; }
};

// Lets a block's view fall. When the block changes its view on the way, the fall goes on with the new one.
class IDropper {
public:
    virtual ~IDropper() = default;

    // Goes on with this view instead of the one before.
    virtual void Attach(BlockView &view) = 0;
    // Lets go of the view. The fall waits until another view is attached.
    virtual void Detach() = 0;
    virtual void Drop(DropRequest request) = 0;
};

// The base of droppers, which moves the view along its waypoints in every frame.
class AbstractDropper : public IDropper, public Target {
public:
    void Attach(BlockView &newView) override;
    void Detach() override;

protected:
    // Starts a fall. The view moves from the next update on.
    void Start(DropRequest request, float initialSpeed);
    // Returns the length to use for the way to a waypoint inside a spawner. `measured` is its real length.
    virtual float DistanceInSpawner(const DropWaypoint &waypoint, float measured) const { return measured; }
    // Called when the distances have been measured.
    virtual void OnStarted() {}
    virtual void OnMoved(const DropWaypoint &towards) {}
    // Called when the view has reached the last waypoint. Overrides must call the listener.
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

    // The initial speed of a fall that waits for a view, since its distances can't be measured without a view;
    // otherwise nullopt.
    std::optional<float> waitingSpeed;
    bool hasMoved = false;
    // How many waypoints the view has reached, including the one that it is moving to.
    size_t reached = 0;
};

// One fall at a time, each from rest and independent of other blocks. A new fall replaces the current one.
class Dropper final : public AbstractDropper {
public:
    void Drop(DropRequest request) override { Start(std::move(request), 0); }

private:
    void OnLanded(IDropListener &listener) override { listener.OnLanded(*view, true); }
};

}
