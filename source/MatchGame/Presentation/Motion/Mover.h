#pragma once

#include "Engine/Services/IUpdateReceiver.h"
#include "Foundation/Curve.h"
#include "Hostside/Scene/Transform.h"

namespace MatchGame {

// Slides something to a point in a given time, and keeps its depth. The motion is even and straight, unless designers
// set curves over the time from 0 to 1. A copy has the curves, but doesn't move.
class Mover final : public Target {
public:
    enum class State { Stop, Move };

    AnimationCurve xOffsetCurve;
    AnimationCurve yOffsetCurve;
    // The pace: after the share t of the time, from 0 to 1, t * timeScaleCurve(t) of the way is covered.
    AnimationCurve timeScaleCurve;

    Mover() = default;
    Mover(const Mover &prototype) : Target() { *this = prototype; }
    Mover &operator=(const Mover &prototype);

    // Starts a slide, which ends with the first update after the time is over. An earlier slide that is still running
    // stops without its callback; its updater must still exist then.
    void Move(const Component &component, const Vector2 &to, float seconds, Norvex::IUpdater &frames,
              Action whenArrived = {});
    State CurrentState() const { return updater ? State::Move : State::Stop; }

    static void Describe(TypeDescription<Mover> type);

private:
    void Step(float deltaTime);
    void Place(const Vector2 &position) const;
    void Stop();

    Ref<Transform> transform;
    Vector3 origin;
    Vector2 destination;
    float duration = 0;
    float normalizedTime = 0;
    Action onComplete;
    // Null while nothing moves.
    Norvex::IUpdater *updater = nullptr;
};

}
