#include "MatchGame/Presentation/Motion/DropperV2.h"

#include "MatchGame/Presentation/BoardController.h"

namespace MatchGame {

// FallMotion

FallMotion::FallMotion(float distance, float gravity, float terminal, float speedBefore)
    : gravity(gravity), terminal(terminal), initialSpeed(std::min(speedBefore, terminal)), distance(distance) {
    const float timeToTerminal = (terminal - initialSpeed) / gravity;
    const float distanceToTerminal = DistanceAt(timeToTerminal);
    if (distance < distanceToTerminal)
        duration = (std::sqrt(initialSpeed * initialSpeed + 2 * gravity * distance) - initialSpeed) / gravity;
    else
        duration = timeToTerminal + (distance - distanceToTerminal) / terminal;
}

float FallMotion::DistanceAt(float seconds) const {
    const float gaining = std::min(seconds, (terminal - initialSpeed) / gravity);
    return initialSpeed * gaining + gravity / 2 * gaining * gaining + terminal * (seconds - gaining);
}

// DropperV2

DropperV2::~DropperV2() {
    EndLife();
    if (isDropping && current.syncManager)
        current.syncManager->Leave(cell);
}

void DropperV2::Attach(BlockView &newView) {
    if (isDropping) {
        view->Unsubscribe(Delegate(this, &DropperV2::OnUpdate));
        newView.Subscribe(Delegate(this, &DropperV2::OnUpdate));
    }
    view = &newView;
}

void DropperV2::Drop(DropRequest request) {
    waiting.push_back(std::move(request));
    if (isDropping)
        return;
    isDropping = true;
    view->Subscribe(Delegate(this, &DropperV2::OnUpdate));
    Start(0);
}

void DropperV2::Start(float initialSpeed) {
    current = std::move(waiting.front());
    waiting.pop_front();
    hasStarted = false;
    reached = 0;
    if (current.syncManager)
        current.syncManager->Enter(*this);
    MeasureWay();
    float distance = 0;
    for (const DropWaypoint &waypoint : current.waypoints)
        distance += waypoint.distance;
    for (DropWaypoint &waypoint : current.waypoints)
        waypoint.ratio = distance > 0 ? waypoint.distance / distance : 0;
    motion = FallMotion(distance, current.gravity, current.terminal, initialSpeed);
}

void DropperV2::MeasureWay() {
    Vector2 from = view->GetTransform()->LocalPosition().XY();
    for (DropWaypoint &waypoint : current.waypoints) {
        const Vector2 way = from - waypoint.position;
        waypoint.direction = way.Normalized();
        if (waypoint.snap)
            waypoint.distance = 0;
        else if (!waypoint.inSpawner)
            waypoint.distance = way.Magnitude();
        else
            waypoint.distance = current.syncManager ? 1 : static_cast<float>(waypoint.inSpawnerDepth);
        if (!waypoint.hold)
            from = waypoint.position;
    }
}

void DropperV2::OnUpdate(float deltaTime) {
    motion.time += deltaTime;
    while (isDropping && motion.IsOver())
        Land();
    if (isDropping)
        Move();
}

void DropperV2::Move() {
    float done = motion.Ratio();
    for (size_t i = 0; i < current.waypoints.size(); i++) {
        const DropWaypoint &waypoint = current.waypoints[i];
        if (waypoint.snap)
            continue;
        if (i >= reached) {
            reached = i + 1;
            if (waypoint.inlet)
                current.listener->OnPortalIn(*view, waypoint);
            if (waypoint.outlet)
                current.listener->OnPortalOut(*view);
        }
        // The parts add up to a little more or less than the whole.
        if (done <= waypoint.ratio + 1e-4f)
            return Follow(waypoint, waypoint.ratio > 0 ? std::max(1 - done / waypoint.ratio, 0.0f) : 0);
        done -= waypoint.ratio;
    }
}

void DropperV2::Follow(const DropWaypoint &waypoint, float partLeft) {
    if (waypoint.hold)
        return;
    if (!std::exchange(hasStarted, true))
        current.listener->OnStarted(*view);
    const Vector2 place = waypoint.position + waypoint.direction * (waypoint.distance * partLeft);
    view->SetLocalPosition({place, waypoint.zPosition});
    if (current.syncManager)
        current.syncManager->Sync(*this, waypoint.gridKey);
}

void DropperV2::Land() {
    if (current.syncManager)
        current.syncManager->Leave(cell);
    if (!current.waypoints.empty())
        view->SetLocalPosition({current.waypoints.back().position, current.waypoints.back().zPosition});
    const std::unique_ptr<IDropListener> listener = std::move(current.listener);
    listener->OnLanded(*view, waiting.empty());
    if (waiting.empty()) {
        isDropping = false;
        view->Unsubscribe(Delegate(this, &DropperV2::OnUpdate));
        return;
    }
    // What the frame has left of its time belongs to the next fall.
    const float timeLeft = motion.time - motion.duration;
    Start(motion.SpeedAt(motion.duration));
    motion.time = timeLeft;
}

// DropSyncManager

DropSyncManager::DropSyncManager(BoardController &board) : boardView(&board.View()) {}

void DropSyncManager::Enter(DropperV2 &dropper) {
    const Vector3 &place = dropper.view->GetTransform()->LocalPosition();
    const Vector2 tile = boardView->TileSize();
    dropper.cell = {Math::RoundToInt(place.x / tile.x), Math::RoundToInt(place.y / tile.y)};
    Leaving &leaving = leavingByCell[dropper.cell];
    ++leaving.count;
    leaving.last = &dropper;
}

void DropSyncManager::Leave(const Vector2Int &cell) {
    const auto found = leavingByCell.find(cell);
    if (found != leavingByCell.end() && --found->second.count == 0)
        leavingByCell.erase(found);
}

void DropSyncManager::Sync(DropperV2 &dropper, const Vector2Int &targetCell) const {
    const auto found = leavingByCell.find(targetCell);
    const DropperV2 *ahead = found != leavingByCell.end() ? found->second.last.Get() : nullptr;
    if (!ahead || !ahead->isDropping)
        return;
    const Vector3 way = ahead->view->GetTransform()->LocalPosition() - dropper.view->GetTransform()->LocalPosition();
    // A little less than a cell, so that rounding doesn't count as closing in.
    if (way.XY().Magnitude() <= 0.9999f * boardView->TileSize().y)
        dropper.motion = ahead->motion;
}

}
