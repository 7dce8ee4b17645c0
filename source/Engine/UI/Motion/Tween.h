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

// Flights as designers shape them: a collected piece leaves the board in an arc, spins, and pulses on its way to the
// counter. A Tweener flies them. Code that only moves something from here to there writes a TweenSequence.
namespace Norvex {

// What a flight tells. All but onStep are called once.
struct TweenEvents {
    Action onStart;
    Action onComplete;
    Action onStep;
};

// One flight of one transform. Designers author a prototype; each flight is a copy of it.
class Tween {
public:
    virtual ~Tween() = default;

    // In seconds. The delays lie before the start and after the arrival.
    float startDelay = 0;
    float endDelay = 0;
    float duration = 1;
    // Relative to the parent of what flies, else in the world.
    bool localSpace = true;

    // The flight under way. All of this may change meanwhile.
    Ref<Transform> subject;
    Vector3 origin;
    Vector3 destination;
    TweenEvents events;
    ScreenOrientation orientation = ScreenOrientation::Portrait;

    // Also of a flight under way, which then goes on twice.
    virtual std::shared_ptr<Tween> Clone() const = 0;

    // Without a delay it starts within this call, and without a duration it even ends there.
    void Activate(Transform &newSubject, const Vector3 &from, const Vector3 &to, TweenEvents newEvents = {});
    void Step(float deltaTime);
    // All that is left of it, now.
    void ForceComplete() { Step(startDelay + duration + endDelay + 1); }
    // Where it is, without a word.
    void Stop() { isActive = false; }

    bool IsActive() const { return isActive; }
    bool IsWaitingToStart() const { return startDelayTime < startDelay; }
    // In the space of the flight.
    Vector3 PlaceOf(const Transform &transform) const {
        return localSpace ? transform.LocalPosition() : transform.Position();
    }

    static void Describe(TypeDescription<Tween> type);

protected:
    // Before the first step.
    virtual void OnActivated() { Place(origin); }
    // Puts the subject where it belongs at a time from 0 to 1.
    virtual void Set(float normalizedTime) = 0;

    void Place(const Vector3 &position) const;
    Vector3 StraightPlace(float normalizedTime) const { return Math::Lerp(origin, destination, normalizedTime); }
    // Turns the subject a little, so that its axis comes to point in the direction.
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

// A value over the time of a flight, from 0 to 1. Without keys it is 0.
struct Curve {
    float weight = 1;
    AnimationCurve animationCurve;

    bool HasKeys() const { return !animationCurve.IsEmpty(); }
    float Evaluate(float time) const { return animationCurve.Evaluate(time) * weight; }
    static void Describe(TypeDescription<Curve> type);
};

// How a flight leaves the straight line, and what its subject does on the way.
struct TweenCurves {
    // To the side, as parts of the way along the other axis; in the world in units.
    Curve xCurve;
    Curve yCurve;
    // Towards the viewer.
    Curve zCurve;
    // In degrees.
    Curve zRotationCurve;
    Curve scaleCurve;

    Vector3 Bend(const Tween &tween, float time) const;
    void Animate(Transform &subject, float time) const;
    static void Describe(TypeDescription<TweenCurves> type);
};

// A value over the time of a flight, as an asset. Each flight gets an ease of its own, made for its ends.
template <typename T>
class EaseDefinition : public DataAsset {
public:
    using Ease = std::function<T(const Tween &tween, float normalizedTime)>;
    virtual Ease CreateEase(const Tween &tween) const = 0;
    static void Describe(TypeDescription<EaseDefinition> type) { type.template Base<DataAsset>(); }
};
using FloatEaseDefinition = EaseDefinition<float>;
// Another way than the straight one.
using Vector3EaseDefinition = EaseDefinition<Vector3>;

class CurveDefinition final : public FloatEaseDefinition {
public:
    Curve prototype;

    Ease CreateEase(const Tween &tween) const override;
    static void Describe(TypeDescription<CurveDefinition> type);
};

// A throw: up to three cells above the higher end, but not out of sight, and down again.
class BounceTrajectoryDefinition final : public Vector3EaseDefinition {
public:
    Ease CreateEase(const Tween &tween) const override;
    static void Describe(TypeDescription<BounceTrajectoryDefinition> type);

private:
    // Of a cell of the board.
    float blockSize = 1;
    bool zeroOutZ = false;
};

// The usual flight.
class PlaneTween final : public TweenOf<PlaneTween> {
public:
    TweenCurves curves;
    // Bends the time of all the others.
    Curve timeCurve;
    // 1 lets it bend towards the middle of the screen, wherever it starts, -1 away from it; 0 as it is drawn.
    int32_t xCurveCenterBias = 0;
    int32_t yCurveCenterBias = 0;
    Ref<Vector3EaseDefinition> positionEaseDefinition;
    bool confineSubjectToCamera = false;

    // The one whose screen these two mean: the main camera, unless another one is set.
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

// With curves for each way of holding the screen.
class OrientedPlaneTween final : public TweenOf<OrientedPlaneTween> {
public:
    TweenCurves portraitCurves;
    TweenCurves landscapeCurves;
    static void Describe(TypeDescription<OrientedPlaneTween> type);

protected:
    void Set(float normalizedTime) override;
};

// Turns the back of its subject to where it flies.
class PoseTween final : public TweenOf<PoseTween> {
public:
    TweenCurves curves;
    static void Describe(TypeDescription<PoseTween> type);

protected:
    void Set(float normalizedTime) override;
};

// A Bézier curve.
class CurveTween final : public TweenOf<CurveTween> {
public:
    // The two control points, seen from the origin.
    Vector3 pointTwo;
    Vector3 pointThree;
    // With the upper side of the subject ahead.
    bool rotateTowardsDirection = false;
    static void Describe(TypeDescription<CurveTween> type);

protected:
    void Set(float normalizedTime) override;
};

// A flight as an asset:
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
