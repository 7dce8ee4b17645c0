#pragma once

#include "Foundation/Asset.h"
#include "Foundation/Curve.h"
#include "Foundation/Signal.h"
#include "Hostside/Scene/Transform.h"
#include "Hostside/Window/Screen.h"

#include <functional>
#include <memory>

namespace Hostside {
class Camera;
}

// Flights that designers define: a collected piece flies to the counter in an arc, spinning and pulsing. A Tweener
// plays them. For simple movements in code, use a TweenSequence.
namespace Norvex {

// Callbacks of a Tween. All except onStep are called only once.
struct TweenEvents {
    Action onStart;
    Action onComplete;
    Action onStep;
};

// One flight of one transform. Designers define a prototype; each flight is a copy of it.
class Tween {
public:
    virtual ~Tween() = default;

    // In seconds. The delays are before the start and after the arrival.
    float startDelay = 0;
    float endDelay = 0;
    float duration = 1;
    // Whether positions are relative to the parent of the transform, not in world space.
    bool localSpace = true;

    // What moves now, and how. Callers may change this during the movement.
    Ref<Transform> subject;
    Vector3 origin;
    Vector3 destination;
    TweenEvents events;
    ScreenOrientation orientation = ScreenOrientation::Portrait;

    // Returns a copy. If this tween is active, so is the copy, and both go on from the same point.
    virtual std::shared_ptr<Tween> Clone() const = 0;

    // If there is no delay, the flight starts within this call, and if the duration is 0, too, it also ends there.
    void Activate(Transform &newSubject, const Vector3 &from, const Vector3 &to, TweenEvents newEvents = {});
    void Step(float deltaTime);
    // Plays the rest of the flight at once.
    void ForceComplete() { Step(startDelay + duration + endDelay + 1); }
    // Stops the flight where it is, without calling back.
    void Stop() { isActive = false; }

    bool IsActive() const { return isActive; }
    bool IsWaitingToStart() const { return startDelayTime < startDelay; }
    // Returns the position in the same space as `origin` and `destination`.
    Vector3 PlaceOf(const Transform &transform) const {
        return localSpace ? transform.LocalPosition() : transform.Position();
    }

    static void Describe(TypeDescription<Tween> type);

protected:
    // Called before the first step.
    virtual void OnActivated() { Place(origin); }
    // Updates the subject. The time goes from 0, the start of the flight, to 1, its end.
    virtual void Set(float normalizedTime) = 0;

    void Place(const Vector3 &position) const;
    Vector3 StraightPlace(float normalizedTime) const { return Math::Lerp(origin, destination, normalizedTime); }
    // Turns the subject by a limited angle, so that its axis gets closer to the direction.
    void TurnTowards(const Vector3 &axis, const Vector3 &direction) const;

private:
    float startDelayTime = 0;
    float endDelayTime = 0;
    float normalizedTime = 0;
    bool isActive = false;
};

template <typename T>
class TweenOf : public Tween {
public:
    std::shared_ptr<Tween> Clone() const override { return std::make_shared<T>(static_cast<const T &>(*this)); }
};

// A value that changes during a Tween, from time 0 to time 1. It is 0 if animationCurve is empty.
struct Curve {
    float weight = 1;
    AnimationCurve animationCurve;

    bool HasKeys() const { return !animationCurve.IsEmpty(); }
    float Evaluate(float time) const { return animationCurve.Evaluate(time) * weight; }
    static void Describe(TypeDescription<Curve> type);
};

// How a flight departs from the straight line, and how its subject turns and changes its size on the way.
struct TweenCurves {
    // Sideways offsets. In world space they are in units. In local space they are factors: xCurve is multiplied by the
    // vertical distance of the flight, yCurve by the horizontal distance.
    Curve xCurve;
    Curve yCurve;
    // The offset towards the viewer.
    Curve zCurve;
    // In degrees.
    Curve zRotationCurve;
    Curve scaleCurve;

    Vector3 Bend(const Tween &tween, float time) const;
    void Animate(Transform &subject, float time) const;
    static void Describe(TypeDescription<TweenCurves> type);
};

// An asset that says how a value changes during a Tween. CreateEase makes the function for one Tween, whose origin and
// destination must be set.
template <typename T>
class EaseDefinition : public DataAsset {
public:
    using Ease = std::function<T(const Tween &tween, float normalizedTime)>;
    virtual Ease CreateEase(const Tween &tween) const = 0;
    static void Describe(TypeDescription<EaseDefinition> type) { type.template Base<DataAsset>(); }
};
using FloatEaseDefinition = EaseDefinition<float>;
// The path of a flying object, such as the arc of a throw.
using Vector3EaseDefinition = EaseDefinition<Vector3>;

class CurveDefinition final : public FloatEaseDefinition {
public:
    Curve prototype;

    Ease CreateEase(const Tween &tween) const override;
    static void Describe(TypeDescription<CurveDefinition> type);
};

// The curve of a throw: up to three cells above the higher end, but within the screen, and down again.
class BounceTrajectoryDefinition final : public Vector3EaseDefinition {
public:
    Ease CreateEase(const Tween &tween) const override;
    static void Describe(TypeDescription<BounceTrajectoryDefinition> type);

private:
    // The size of a board cell.
    float blockSize = 1;
    bool zeroOutZ = false;
};

// The usual flight: from the origin to the destination along curves.
class PlaneTween final : public TweenOf<PlaneTween> {
public:
    TweenCurves curves;
    // Maps the time for all other curves.
    Curve timeCurve;
    // 1 bends the flight towards the middle of the screen, wherever it starts, -1 away from it; 0 leaves the curve as
    // it is.
    int32_t xCurveCenterBias = 0;
    int32_t yCurveCenterBias = 0;
    Ref<Vector3EaseDefinition> positionEaseDefinition;
    bool confineSubjectToCamera = false;

    // The camera to whose view xCurveCenterBias, yCurveCenterBias and confineSubjectToCamera refer; by default the main
    // camera.
    Hostside::Camera *Camera();
    void SetCamera(Hostside::Camera *newCamera);

    static void Describe(TypeDescription<PlaneTween> type);

protected:
    void OnActivated() override;
    void Set(float normalizedTime) override;

private:
    Ref<Hostside::Camera> camera;
    Vector3 bendFactors = Vector3::One;
    Vector3EaseDefinition::Ease positionEase;
};

// A flight with different curves for each screen orientation.
class OrientedPlaneTween final : public TweenOf<OrientedPlaneTween> {
public:
    TweenCurves portraitCurves;
    TweenCurves landscapeCurves;
    static void Describe(TypeDescription<OrientedPlaneTween> type);

protected:
    void Set(float normalizedTime) override;
};

// A flight in which the back of the subject points in the direction of the flight.
class PoseTween final : public TweenOf<PoseTween> {
public:
    TweenCurves curves;
    static void Describe(TypeDescription<PoseTween> type);

protected:
    void Set(float normalizedTime) override;
};

// A flight along a Bézier curve.
class CurveTween final : public TweenOf<CurveTween> {
public:
    // The two control points, relative to the start of the flight.
    Vector3 pointTwo;
    Vector3 pointThree;
    // Whether the subject's upper side points in the direction of the flight.
    bool rotateTowardsDirection = false;
    static void Describe(TypeDescription<CurveTween> type);

protected:
    void Set(float normalizedTime) override;
};

// An asset that defines a Tween:
//
//     { "type": "Norvex.PlaneTweenDefinition", "tweenPrototype": { "duration": 0.4, "curves": { "scaleCurve":
//       { "animationCurve": [...] } } } }
class TweenDefinition : public DataAsset {
public:
    virtual const Tween &Prototype() const = 0;
    float Duration() const { return Prototype().duration; }
    std::shared_ptr<Tween> CreateTween() const { return Prototype().Clone(); }
    static void Describe(TypeDescription<TweenDefinition> type);
};

template <typename T>
class TweenDefinitionOf final : public TweenDefinition {
public:
    T tweenPrototype;

    const Tween &Prototype() const override { return tweenPrototype; }
    static void Describe(TypeDescription<TweenDefinitionOf> type) {
        type.template Base<TweenDefinition>().template Field<&TweenDefinitionOf::tweenPrototype>("tweenPrototype");
    }
};
using PlaneTweenDefinition = TweenDefinitionOf<PlaneTween>;
using OrientedPlaneTweenDefinition = TweenDefinitionOf<OrientedPlaneTween>;
using PoseTweenDefinition = TweenDefinitionOf<PoseTween>;
using CurveTweenDefinition = TweenDefinitionOf<CurveTween>;

}
