#pragma once

#include "Game/Map/Routes/EasySplinePath2D.h"
#include "Game/Map/Routes/MapLayoutData.h"

#include <map>

// What moves an airship along a route, so that designers can see its flight.
namespace Pallisk::EditorTools {

// Stands still until it is started or stepped. A step is the route's length divided by the number of its segments.
class RouteFollower : public Component {
public:
    Ref<EasySplinePath2D> Spline2D;
    Ref<MapLayoutAirshipData> AirshipMovementData;
    bool UseDefaultAirshipSceneObject = false;
    // How much of the route the follower has covered: as a fraction, and in steps.
    float Progress = 0;
    int32_t CurrentPoint = 0;

    void StartMovement();
    void StopMovement();
    // Travels a step forward, or jumps a step back.
    void MoveOneStepForward();
    void MoveOneStepBackward();
    // Travels for one frame.
    virtual void Move() = 0;

    static void Describe(TypeDescription<RouteFollower> type);

protected:
    bool HasRoute() const { return Spline2D && AirshipMovementData; }
    void MeasureRoute();
    void ShowAirshipIfUsed();
    // Puts the follower at the distance reached, then adds the distance of this frame.
    void Travel();
    // In world coordinates.
    virtual void PlaceAt(const Vector3 &position) = 0;

    Ref<SceneObject> m_defaultAirshipSceneObject;
    float m_dist = 0;
    float m_fullLenght = 0;
    int32_t m_dotsCount = 0;

private:
    Routine KeepMoving();
    Routine StepForward();
    bool PrepareStep();
    void Place();
    void SetDistance(float distance);

    Routine m_movementRoutine;
    bool m_canMove = false;
};

// Carries its own object round the route, lap after lap.
class FollowPath : public RouteFollower {
public:
    void Move() override;
    // The positions of the buttons in world coordinates, by the buttons' numbers.
    const std::map<int32_t, Vector2> &ButtonsPositions() const { return m_buttonsPositions; }

    static void Describe(TypeDescription<FollowPath> type);

protected:
    void OnStart() override;
    void PlaceAt(const Vector3 &position) override;

private:
    std::map<int32_t, Vector2> m_buttonsPositions;
};

// Adds random anchors within the screen to its route whenever it comes near those that it added last.
class DynamicPath final : public FollowPath {
public:
    void Move() override;

    static void Describe(TypeDescription<DynamicPath> type);

protected:
    void OnStart() override;

private:
    void AddPoints();

    // The upper right corner of the screen, in world coordinates.
    Vector3 stageDimensions;
    // The length of the route before the last addition. When the follower is within `offset` of that point, more is
    // added.
    float lenght = 0;
    float offset = 1;
};

// Moves the airship, lap after lap, and a pointer that marks its place. Each lap adds 1 to Progress.
class AirshipMovementController final : public RouteFollower {
public:
    bool UseDebugPointerSceneObject = false;
    // Whether all anchors of the route count as positions on the way, not only buttons and landing pads.
    bool IncludeDotsPositions = false;

    void Move() override;

    static void Describe(TypeDescription<AirshipMovementController> type);

protected:
    void OnStart() override;
    void PlaceAt(const Vector3 &position) override;

private:
    Ref<SceneObject> m_debugPointer;
    std::map<int32_t, Vector2> m_positions;
};

}
