/*
 * Moves an airship or another object along a sampled route. The base class keeps the distance
 * travelled, and Travel places the follower and then advances that distance; the derived classes
 * decide what is placed and what happens at the end of a lap. StartMovement runs a routine that
 * calls the virtual Move once a frame, while single steps go through their own path. Laps and
 * steps rely on the length and segment count that MeasureRoute copies from the route.
 */
#include "Game/Map/Routes/RouteFollowers.h"

#include "Engine/Services/Yielders.h"
#include "Foundation/Describe.h"
#include "Foundation/Random.h"
#include "Hostside/Drawing/Camera.h"
#include "Hostside/Frames/FrameTime.h"
#include "Hostside/Scene/Transform.h"
#include "Hostside/Window/Screen.h"

namespace Pallisk::EditorTools {

// Both values are copies: a later change to the route doesn't reach them until the next call.
void RouteFollower::MeasureRoute() {
    m_fullLenght = Spline2D->GetLenght();
    m_dotsCount = Spline2D->path.SegmentCount();
}

void RouteFollower::ShowAirshipIfUsed() {
    if (m_defaultAirshipSceneObject)
        m_defaultAirshipSceneObject->SetActive(UseDefaultAirshipSceneObject);
}

void RouteFollower::Place() {
    // Looping lets the distance grow past the end of the route. The offset is added in world
    // directions and does not turn with the route.
    PlaceAt(Spline2D->GetPointByDistance(m_dist, true, Space::World) + AirshipMovementData->Offset);
}

void RouteFollower::SetDistance(float distance) {
    m_dist = distance;
    // The fraction isn't wrapped: distance 15 on a route of length 10 gives 1.5.
    Progress = m_fullLenght > 0 ? distance / m_fullLenght : 0;
}

void RouteFollower::Travel() {
    // Placing comes first, so the first frame shows the starting point, and m_dist is then already
    // one frame ahead of the object.
    Place();
    SetDistance(m_dist + AirshipMovementData->Speed * FrameTime::Delta());
}

void RouteFollower::StartMovement() {
    // Ends an earlier routine, as two at once would move the follower twice a frame. It also
    // clears m_canMove, so the flag must be set after it.
    StopMovement();
    m_canMove = true;
    m_movementRoutine = KeepMoving();
    StartRoutine(m_movementRoutine);
}

void RouteFollower::StopMovement() {
    m_canMove = false;
    m_movementRoutine.Stop();
}

Routine RouteFollower::KeepMoving() {
    while (m_canMove) {
        Move();
        co_await Norvex::Yielders::YieldNull();
    }
}

bool RouteFollower::PrepareStep() {
    // A step may be asked for before any measurement; the check of the segment count below then
    // guards the division by it.
    if (HasRoute() && m_fullLenght == 0)
        MeasureRoute();
    return HasRoute() && m_dotsCount > 0;
}

void RouteFollower::MoveOneStepForward() {
    if (PrepareStep())
        StartRoutine(StepForward());
}

Routine RouteFollower::StepForward() {
    // With length 12, four segments and CurrentPoint 1, the target is 6.
    const float target = m_fullLenght / float(m_dotsCount) * float(CurrentPoint + 1);
    while (HasRoute() && m_dist <= target) {
        Travel();
        co_await Norvex::Yielders::YieldNull();
    }
    // The last frame usually overshoots, so the distance is set back to the exact end of the step.
    SetDistance(target);
    ++CurrentPoint;
}

void RouteFollower::MoveOneStepBackward() {
    if (!PrepareStep())
        return;
    // With length 12 and four segments, CurrentPoint 3 becomes 2 and the distance 6. There is no
    // travel, so Place has to show the result at once.
    SetDistance(m_fullLenght / float(m_dotsCount) * float(--CurrentPoint));
    Place();
}

// --- Laps ---

void FollowPath::OnStart() {
    ShowAirshipIfUsed();
    if (!HasRoute())
        return;
    // Runs before the measurement on purpose of order: the object is put on the route, and as the
    // length is still 0, Move resets the distance to 0.
    Move();
    MeasureRoute();
    for (const EasySplinePath2D::AnchorData &anchor : Spline2D->GetAnchorDatas(Space::World)) {
        // Buttons are numbered without gaps in path order: Button, Dot, Button gives the keys 0
        // and 1.
        if (anchor.Type == SplinePath2D::AnchorType::Button)
            m_buttonsPositions.emplace(m_buttonsPositions.size(), anchor.Position.XY());
    }
}

void FollowPath::PlaceAt(const Vector3 &position) { GetTransform()->SetPosition(position); }

void FollowPath::Move() {
    if (!HasRoute())
        return;
    Travel();
    // With four segments, CurrentPoint goes from 0 to 1 at Progress 0.25 and from 1 to 2 at 0.5,
    // by at most one a frame.
    if (Progress * float(m_dotsCount) - 1 >= float(CurrentPoint))
        ++CurrentPoint;
    // Begins a new lap at the end of the route, and also while the route's length has not been measured and is 0.
    if (m_dist >= m_fullLenght) {
        m_dist = 0;
        CurrentPoint = 0;
    }
}

void DynamicPath::OnStart() {
    if (const Camera *camera = Camera::Main())
        stageDimensions = camera->ScreenToWorldPoint({float(Screen::Width()), float(Screen::Height())});
    // The screen corner must be known before this, as it bounds the random points, and the base
    // class must measure after it, to include them.
    if (HasRoute())
        AddPoints();
    FollowPath::OnStart();
}

void DynamicPath::Move() {
    FollowPath::Move();
    if (HasRoute() && m_dist >= lenght - offset)
        AddPoints();
}

void DynamicPath::AddPoints() {
    const auto within = [](float reach) { return SharedRandom().NextFloat(-reach, reach); };
    // Read before the additions, so it marks where the new part begins. If a route of 10 grows to
    // 25, the next addition comes at 10 - offset and the one after that at 25 - offset.
    lenght = Spline2D->GetLenght();
    for (int i = 0; i < 2; ++i)
        Spline2D->AddSegment({within(stageDimensions.x), within(stageDimensions.y)}, SplinePath2D::AnchorType::Dot);
    // AddSegment samples only with autoUpdate, so this makes sure that the new segments are
    // sampled.
    Spline2D->SetUp();
}

// --- The airship ---

void AirshipMovementController::OnStart() {
    using enum SplinePath2D::AnchorType;
    ShowAirshipIfUsed();
    if (m_debugPointer)
        m_debugPointer->SetActive(UseDebugPointerSceneObject);
    if (!Spline2D)
        return;
    MeasureRoute();
    for (const EasySplinePath2D::AnchorData &anchor : Spline2D->GetAnchorDatas(Space::World)) {
        if (IncludeDotsPositions || anchor.Type == Button || anchor.Type == LandingPad)
            m_positions.emplace(m_positions.size(), anchor.Position.XY());
    }
    // The check also keeps operator[] from inserting an entry for an unknown number.
    if (m_positions.contains(CurrentPoint))
        PlaceAt(m_positions[CurrentPoint]);
}

void AirshipMovementController::PlaceAt(const Vector3 &position) {
    // Moves the two referenced objects, not the object that carries this component; either may be
    // absent.
    for (const SceneObject *object : {m_defaultAirshipSceneObject.Get(), m_debugPointer.Get()}) {
        if (object)
            object->GetTransform()->SetPosition(position);
    }
}

void AirshipMovementController::Move() {
    if (!HasRoute())
        return;
    if (m_fullLenght == 0)
        MeasureRoute();
    // The distance is not reset after a lap, since Place wraps it. Only CurrentPoint returns to 0,
    // once it passes the last stored position.
    Travel();
    if (CurrentPoint >= std::ssize(m_positions))
        CurrentPoint = 0;
}

void RouteFollower::Describe(TypeDescription<RouteFollower> type) {
    using Self = RouteFollower;
    type.Base<Component>()
        .Fields<&Self::m_defaultAirshipSceneObject, &Self::Spline2D, &Self::AirshipMovementData>()
        .State<&Self::m_dist>("m_dist")
        .Fields<&Self::UseDefaultAirshipSceneObject, &Self::Progress, &Self::CurrentPoint>()
        .Methods<&Self::StartMovement, &Self::StopMovement, &Self::MoveOneStepForward, &Self::MoveOneStepBackward>();
}

void FollowPath::Describe(TypeDescription<FollowPath> type) { type.Base<RouteFollower>(); }

void DynamicPath::Describe(TypeDescription<DynamicPath> type) {
    type.Base<FollowPath>()
        .State<&DynamicPath::stageDimensions>("stageDimensions")
        .State<&DynamicPath::lenght>("lenght")
        .Fields<&DynamicPath::offset>();
}

void AirshipMovementController::Describe(TypeDescription<AirshipMovementController> type) {
    type.Base<RouteFollower>()
        .Fields<&AirshipMovementController::m_debugPointer, &AirshipMovementController::UseDebugPointerSceneObject,
                &AirshipMovementController::IncludeDotsPositions>();
}

DESCRIBED_TYPE(RouteFollower, "Pallisk.EditorTools.RouteFollower")
DESCRIBED_TYPE(FollowPath, "Pallisk.EditorTools.FollowPath")
DESCRIBED_TYPE(DynamicPath, "Pallisk.EditorTools.DynamicPath")
DESCRIBED_TYPE(AirshipMovementController, "Pallisk.EditorTools.AirshipMovementController")

}
