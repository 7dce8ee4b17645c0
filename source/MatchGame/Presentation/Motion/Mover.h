#pragma once

#include "Engine/Services/IUpdateReceiver.h"
#include "Foundation/Curve.h"
#include "Hostside/Scene/Transform.h"

namespace MatchGame {

// Slides something to a point in a given time, at its own depth: evenly and straight, unless designers give curves over
// the time from 0 to 1. A copy has the curves, and stands still.
class Mover final : public Target {
public:
    enum class State { Stop, Move };

    AnimationCurve xOffsetCurve;
    AnimationCurve yOffsetCurve;
    // The time is multiplied by it.
    AnimationCurve timeScaleCurve;

    Mover() = default;
    Mover(const Mover &prototype) : Target() { *this = prototype; }
    Mover &operator=(const Mover &prototype);

    // It arrives with the first call of the updater after the time is over. A slide that is under way ends untold; its
    // updater must still be there then.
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
    // None while it stands still.
    Norvex::IUpdater *updater = nullptr;
};

}
