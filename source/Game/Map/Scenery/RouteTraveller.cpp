/*
 * Moves an object round a closed lap on the path found above it. OnStart measures the lap and sets
 * the starting point, then each update advances `distance` and has Go place and turn the object.
 * PointAt serves both the position and the look ahead, and also covers the gap between the path's
 * end and its start.
 */
#include "Game/Map/Scenery/RouteTraveller.h"

#include "Foundation/Describe.h"
#include "Hostside/Frames/FrameTime.h"
#include "Hostside/Scene/Transform.h"

namespace Tarrowby {

using Pallisk::EditorTools::Space;

static constexpr float secondsToTurnRound = 0.5f;

void RouteTraveller::OnStart() {
    route = GetComponentInParent<Pallisk::EditorTools::EasySplinePath2D>();
    // Past this check the lap is longer than 0, which the wrapping by Repeat relies on.
    if (!route || route->GetLenght() <= 0)
        return SetEnabled(false);
    // Closes the lap: the measured length ends a little before the start, so the rest of the way is added.
    lap = route->GetLenght() + Math::Distance(route->GetPointByPercent(1, false, Space::Local),
                                              route->GetPointByPercent(0, false, Space::Local));
    distance = start * lap;
    // Go overwrites the local scale, so the original is kept to multiply from.
    scale = GetTransform()->LocalScale();
    Go(1);
}

void RouteTraveller::OnUpdate() {
    if (!route)
        return;
    // With a lap of 40, a step of 0.3 from 39.9 leads to 0.2.
    distance = Math::Repeat(distance + speed * FrameTime::Delta(), lap);
    Go(FrameTime::Delta() / secondsToTurnRound);
}

Vector2 RouteTraveller::PointAt(float along) const {
    const Vector2 point = route->GetPointByDistance(along, false, Space::Local);
    if (along <= route->GetLenght())
        return point;
    // With a length of 38 and a lap of 40, 39 lies half-way between the last point and the first.
    return Math::Lerp(point, route->GetPointByPercent(0, false, Space::Local),
                      Math::InverseLerp(route->GetLenght(), lap, along));
}

void RouteTraveller::Go(float turn) {
    const Vector2 point = PointAt(distance);
    GetTransform()->SetLocalPosition(point);
    if (!facesItsWay)
        return;
    const bool leadsLeft = PointAt(Math::Repeat(distance + route->spacing, lap)).x < point.x;
    // `facing` spans 2, from -1 to 1, hence the doubling. A frame of 0.1 seconds gives a turn of
    // 0.2 and moves it by 0.4, so five such frames turn it round.
    facing = Math::MoveTowards(facing, leadsLeft ? -1.0f : 1.0f, 2 * turn);
    GetTransform()->SetLocalScale({scale.x * facing, scale.y, scale.z});
}

void RouteTraveller::Describe(TypeDescription<RouteTraveller> type) {
    type.Base<Component>().Fields<&RouteTraveller::speed, &RouteTraveller::start, &RouteTraveller::facesItsWay>();
}

DESCRIBED_TYPE(RouteTraveller, "Tarrowby.RouteTraveller")

}
