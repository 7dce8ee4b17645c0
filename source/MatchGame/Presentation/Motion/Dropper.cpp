/*
 * Moves a block's view along waypoints, speeding up evenly until a terminal speed. Start stores
 * the request, and MeasureWay gives each waypoint its share of the whole way, at once or as soon
 * as a view is attached. From then on, every update advances the time of the motion; Move turns it
 * into a waypoint and Follow into a position. When the time is over, Land stops the updates and
 * hands the listener to the subclass.
 */
#include "MatchGame/Presentation/Motion/Dropper.h"

namespace MatchGame {

// --- The speed of a fall ---

FallMotion::FallMotion(float distance, float gravity, float terminal, float speedBefore)
    : gravity(gravity), terminal(terminal), initialSpeed(std::min(speedBefore, terminal)), distance(distance) {
    // From rest with gravity 10 and terminal speed 20, this takes 2 seconds and 20 units. A fall
    // of 5 units ends before that, after 1 second; one of 60 units takes 2 + 40 / 20 = 4 seconds.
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

// --- Droppers ---

void AbstractDropper::Attach(BlockView &newView) {
    Detach();
    view = &newView;
    // Only a fall that was started without a view is measured here. One that was already under way
    // keeps its distances and elapsed time.
    if (waitingSpeed)
        MeasureWay();
    Listen(true);
}

void AbstractDropper::Detach() {
    Listen(false);
    view = nullptr;
}

void AbstractDropper::Listen(bool listens) {
    // Subscribing needs both a view and a fall, so callers must unsubscribe before they clear
    // either of them.
    if (!view || !isDropping)
        return;
    const Norvex::IUpdater::Callback callback(this, &AbstractDropper::OnUpdate);
    listens ? view->Subscribe(callback) : view->Unsubscribe(callback);
}

void AbstractDropper::Start(DropRequest request, float initialSpeed) {
    Listen(false);
    current = std::move(request);
    isDropping = true;
    hasMoved = false;
    reached = 0;
    waitingSpeed = initialSpeed;
    if (view)
        MeasureWay();
    Listen(true);
}

void AbstractDropper::MeasureWay() {
    Vector2 from = view->GetTransform()->LocalPosition().XY();
    float distance = 0;
    for (DropWaypoint &waypoint : current.waypoints) {
        const Vector2 way = from - waypoint.position;
        // Points back to where the way began, so that Follow can add the part that is left to the
        // waypoint's position.
        waypoint.direction = way.Normalized();
        if (waypoint.snap)
            waypoint.distance = 0;
        else
            waypoint.distance = waypoint.inSpawner ? DistanceInSpawner(waypoint, way.Magnitude()) : way.Magnitude();
        distance += waypoint.distance;
        // A hold takes up time like any other distance but doesn't move the view, so the next way
        // begins at the same place.
        if (!waypoint.hold)
            from = waypoint.position;
    }
    for (DropWaypoint &waypoint : current.waypoints)
        waypoint.ratio = distance > 0 ? waypoint.distance / distance : 0;
    motion = FallMotion(distance, current.gravity, current.terminal, *std::exchange(waitingSpeed, std::nullopt));
    OnStarted();
}

void AbstractDropper::OnUpdate(float deltaTime) {
    motion.time += deltaTime;
    motion.IsOver() ? Land() : Move();
}

void AbstractDropper::Move() {
    float done = motion.Ratio();
    for (size_t i = 0; i < current.waypoints.size(); i++) {
        const DropWaypoint &waypoint = current.waypoints[i];
        if (waypoint.snap)
            continue;
        // Reports each portal once, even if a long frame passes several waypoints.
        if (i >= reached) {
            reached = i + 1;
            if (waypoint.inlet)
                current.listener->OnPortalIn(*view, waypoint);
            if (waypoint.outlet)
                current.listener->OnPortalOut(*view);
        }
        // Due to rounding, the ratios don't add up to exactly 1.
        if (done <= waypoint.ratio + 1e-4f)
            return Follow(waypoint, waypoint.ratio > 0 ? std::max(1 - done / waypoint.ratio, 0.0f) : 0);
        // With shares of 0.25 and 0.75, a ratio of 0.4 leaves 0.15 for the second waypoint, so 0.8
        // of its way is still ahead.
        done -= waypoint.ratio;
    }
}

void AbstractDropper::Follow(const DropWaypoint &waypoint, float partLeft) {
    if (waypoint.hold)
        return;
    if (!std::exchange(hasMoved, true))
        current.listener->OnStarted(*view);
    const Vector2 place = waypoint.position + waypoint.direction * (waypoint.distance * partLeft);
    view->SetLocalPosition({place, waypoint.zPosition});
    OnMoved(waypoint);
}

void AbstractDropper::Land() {
    Listen(false);
    isDropping = false;
    if (!current.waypoints.empty())
        view->SetLocalPosition({current.waypoints.back().position, current.waypoints.back().zPosition});
    // Taken out of the request first, since OnLanded may start another fall, which overwrites
    // current while the listener is still running.
    const std::unique_ptr<IDropListener> listener = std::move(current.listener);
    OnLanded(*listener);
}

}
