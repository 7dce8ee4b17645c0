/*
 * Moves a subject from an origin to a destination over time and raises events at the start, on
 * each step and at completion. Activate stores the run's data, lets the tween prepare itself
 * through OnActivated and makes a first step of no length. Step then turns the passed seconds into
 * a progress from 0 to 1 and hands it to Set, in which the kinds of tween differ: they follow a
 * line with bends from curves, the path of an ease, or a cubic curve. Callbacks can change the
 * tween while Step runs, which dictates the order there.
 */
#include "Engine/UI/Motion/Tween.h"

#include "Engine/UI/Layout/CameraService.h"
#include "Engine/Utilities/SceneExtensions.h"
#include "Foundation/Describe.h"
#include "Hostside/Animation/AnimationLoop.h"

namespace Norvex {

namespace {

// In degrees. The limit holds for each step and not for each second, so the speed of a turn
// depends on the frame rate.
constexpr float MaxTurnPerStep = 22.5f;

// Returns the factor for one axis of a flight's bend. Wherever the flight starts, a bias of 1 bends it towards the
// middle of the screen, and -1 away from it; 0 keeps the bend as it is.
float BendFactor(int32_t bias, float viewportPlace) {
    // With a bias of 1, a start at 0.8 gives -1 and a start at 0.2 gives 1. A start at exactly 0.5
    // counts as the lower half.
    return bias == 0 ? 1.0f : static_cast<float>(viewportPlace > 0.5f ? -bias : bias);
}

}

// --- Common to all tweens ---

void Tween::Activate(Transform &newSubject, const Vector3 &from, const Vector3 &to, TweenEvents newEvents) {
    subject = &newSubject;
    origin = from;
    destination = to;
    events = std::move(newEvents);
    // Resetting all progress lets the same tween be activated again.
    startDelayTime = endDelayTime = normalizedTime = 0;
    isActive = true;
    // Must come before the first step, since Set relies on what is prepared here. Without delays
    // and with a duration of 0, that step already completes the tween, so onComplete can run
    // inside Activate.
    OnActivated();
    Step(0);
}

void Tween::Step(float deltaTime) {
    if (!isActive)
        return;
    if (IsWaitingToStart()) {
        startDelayTime += deltaTime;
        if (IsWaitingToStart())
            return;
        // Only the time beyond the delay counts for the motion. With a delay of 0.5, a step from
        // 0.48 to 0.53 leaves 0.03, so the start does not depend on the frame rate.
        deltaTime = startDelayTime - startDelay;
    }
    if (normalizedTime < 1) {
        // A duration of 0 jumps to the end and avoids the division.
        normalizedTime = duration > 0 ? normalizedTime + deltaTime / duration : 1;
        // Snaps to exactly 1, so that a rounding error does not cost a further step and the last
        // Set gets the true end.
        if (normalizedTime > 1 - closeEnough)
            normalizedTime = 1;
        // The event is taken out before it is called, so later steps find it empty and it runs
        // once for each activation.
        std::exchange(events.onStart, {})();
        // A copy, since the callback may replace the events.
        const Action onStep = events.onStep;
        onStep();
        // onStep has run before the subject is moved, and the subject may be gone by now.
        if (subject)
            Set(normalizedTime);
    }
    // The subject is still moving, or a callback has stopped the tween.
    if (normalizedTime < 1 || !isActive)
        return;
    // The end delay begins in the same step that reaches the end, so with an endDelay of 0 the
    // tween completes at once.
    if (endDelayTime < endDelay)
        endDelayTime += deltaTime;
    if (endDelayTime < endDelay)
        return;
    // Cleared before the callback, which may activate this tween again; clearing it afterwards
    // would stop the new run.
    isActive = false;
    // Moved out first, since the callback may destroy this tween.
    const Action onComplete = std::exchange(events.onComplete, {});
    onComplete();
}

void Tween::Place(const Vector3 &position) const {
    if (localSpace)
        subject->SetLocalPosition(position);
    else
        subject->SetPosition(position);
}

void Tween::TurnTowards(const Vector3 &axis, const Vector3 &direction) const {
    // A subject that does not move gives no direction to turn to, so it keeps its rotation.
    if (direction == Vector3::Zero)
        return;
    const Quaternion now = subject->LocalRotation();
    // This is the turn from where the axis points now to the wanted direction. Only a part of up
    // to MaxTurnPerStep is applied on top of the current rotation, so a turn of 90 degrees takes
    // four steps.
    const Quaternion turn = Quaternion::FromToRotation(now * axis, direction);
    subject->SetLocalRotation(Math::RotateTowards(Quaternion::Identity, turn, MaxTurnPerStep) * now);
}

void Tween::Describe(TypeDescription<Tween> type) {
    // Only settings are listed; the subject, the two ends and the timers belong to a single run
    // and are set by Activate.
    type.Fields<&Tween::startDelay, &Tween::endDelay, &Tween::duration, &Tween::localSpace>();
}

// --- Curves ---

Vector3 TweenCurves::Bend(const Tween &tween, float time) const {
    // In local space, the bend of each axis grows with the distance along the other one, so an arc
    // keeps its shape on longer ways. For a way of (300, 100), xCurve is multiplied by 100 and
    // yCurve by 300. In world space the curve values are used directly as units. The z curve is
    // never scaled, only negated.
    const Vector3 way = tween.localSpace ? tween.destination - tween.origin : Vector3::One;
    return {std::abs(way.y) * xCurve.Evaluate(time), std::abs(way.x) * yCurve.Evaluate(time), -zCurve.Evaluate(time)};
}

// A curve without keys leaves its channel alone. Otherwise the value replaces the scale on all
// axes, or the whole rotation, with x and y set to 0.
void TweenCurves::Animate(Transform &subject, float time) const {
    if (scaleCurve.HasKeys())
        subject.SetLocalScale(Vector3::One * scaleCurve.Evaluate(time));
    if (zRotationCurve.HasKeys())
        subject.SetLocalEulerAngles({0, 0, zRotationCurve.Evaluate(time)});
}

void Curve::Describe(TypeDescription<Curve> type) { type.Fields<&Curve::weight, &Curve::animationCurve>(); }

void TweenCurves::Describe(TypeDescription<TweenCurves> type) {
    using Self = TweenCurves;
    type.Fields<&Self::xCurve, &Self::yCurve, &Self::zCurve, &Self::zRotationCurve, &Self::scaleCurve>();
}

// --- Eases ---

FloatEaseDefinition::Ease CurveDefinition::CreateEase(const Tween &) const {
    // The lambda holds its own copy of the curve, so it does not depend on this definition later
    // on.
    return [curve = prototype](const Tween &, float time) { return curve.Evaluate(time); };
}

void CurveDefinition::Describe(TypeDescription<CurveDefinition> type) {
    type.Base<FloatEaseDefinition>().Fields<&CurveDefinition::prototype>();
}
DESCRIBED_TYPE(FloatEaseDefinition, "Norvex.FloatEaseDefinition")
DESCRIBED_TYPE(CurveDefinition, "Norvex.CurveDefinition")

Vector3EaseDefinition::Ease BounceTrajectoryDefinition::CreateEase(const Tween &tween) const {
    // Without a camera there is no upper limit, and the minimum below picks the height above the
    // ends.
    float top = Math::Infinity;
    if (const Camera *camera = ICameraService::Main()) {
        // Both upper corners are compared, since one is higher than the other if the camera is
        // tilted.
        const Vector3 left = camera->ViewportToWorldPoint({0, 1, camera->FarClip()});
        const Vector3 right = camera->ViewportToWorldPoint({1, 1, camera->FarClip()});
        const Vector3 &higher = right.y > left.y ? right : left;
        // In local space the ends of the flight are relative to the parent, so the top of the
        // screen must be converted to match.
        const Transform *parent = tween.localSpace ? tween.subject->Parent() : nullptr;
        top = parent ? parent->InverseTransformPoint(higher).y : higher.y;
    }
    // The apex lies three blocks above the higher end, but at least one block below the top of the
    // view. With blocks of 1 and ends at 0 and 2, it is 5 under a top of 10, and 3 under a top of
    // 4.
    const float apex = std::min(top - blockSize, 3 * blockSize + std::max(tween.origin.y, tween.destination.y));
    // A parabola that reaches the apex after half of the time.
    return [apex, isFlat = zeroOutZ](const Tween &flight, float time) {
        const float from = flight.origin.y;
        const float to = flight.destination.y;
        Vector3 place = Math::LerpUnclamped(flight.origin, flight.destination, time);
        // Passes through both ends as well: from 0 to 2 with an apex of 5, the height is 0 at time
        // 0, 5 at 0.5 and 2 at 1.
        place.y = from + time * (4 * apex - 3 * from - to) + time * time * 2 * (from - 2 * apex + to);
        if (isFlat)
            place.z = 0;
        return place;
    };
}

void BounceTrajectoryDefinition::Describe(TypeDescription<BounceTrajectoryDefinition> type) {
    type.Base<Vector3EaseDefinition>()
        .Fields<&BounceTrajectoryDefinition::blockSize, &BounceTrajectoryDefinition::zeroOutZ>();
}
DESCRIBED_TYPE(Vector3EaseDefinition, "Norvex.Vector3EaseDefinition")
DESCRIBED_TYPE(BounceTrajectoryDefinition, "Norvex.BounceTrajectoryDefinition")

// --- Tweens along curves ---

Camera *PlaneTween::Camera() {
    // Looked up on first use, and again if the camera held so far has gone.
    if (!camera)
        camera = ICameraService::Main();
    return camera.Get();
}

// Passing null makes the next call of Camera() fall back to the main camera.
void PlaneTween::SetCamera(Hostside::Camera *newCamera) { camera = newCamera; }

void PlaneTween::OnActivated() {
    // Applies the start of the curves at once, since they also count during the start delay.
    curves.Animate(*subject, 0);
    // Made anew for each activation, since an ease may depend on this run's ends and on the
    // current view. If it is null, Set uses the straight line.
    positionEase = positionEaseDefinition ? positionEaseDefinition->CreateEase(*this) : nullptr;
    if ((xCurveCenterBias == 0 && yCurveCenterBias == 0) || !Camera())
        return;
    // A local origin must be converted to world space before its place on the screen can be
    // judged.
    const Transform *parent = localSpace ? subject->Parent() : nullptr;
    const Vector3 start = camera->WorldToViewportPoint(parent ? parent->TransformPoint(origin) : origin);
    bendFactors = {BendFactor(xCurveCenterBias, start.x), BendFactor(yCurveCenterBias, start.y), 1};
}

void PlaneTween::Set(float normalizedTime) {
    // The bent time drives scale, rotation, path and bend alike, so they stay in step with each
    // other.
    const float time = timeCurve.HasKeys() ? timeCurve.Evaluate(normalizedTime) : normalizedTime;
    curves.Animate(*subject, time);
    const Vector3 way = positionEase ? positionEase(*this, time) : StraightPlace(time);
    Place(way + curves.Bend(*this, time) * bendFactors);
    if (!confineSubjectToCamera || !Camera())
        return;
    // Comes after Place, as it corrects the finished position. A place of 1.2 across the screen is
    // pulled back to 1, its edge, while the depth stays the same.
    const Vector3 seen = camera->WorldToViewportPoint(subject->Position());
    subject->SetPosition(camera->ViewportToWorldPoint({Math::Clamp01(seen.x), Math::Clamp01(seen.y), seen.z}));
}

void PlaneTween::Describe(TypeDescription<PlaneTween> type) {
    type.Base<Tween>()
        .Fields<&PlaneTween::curves, &PlaneTween::timeCurve, &PlaneTween::xCurveCenterBias,
                &PlaneTween::yCurveCenterBias, &PlaneTween::positionEaseDefinition, &PlaneTween::confineSubjectToCamera,
                &PlaneTween::camera>();
}

// --- Other tweens ---

void OrientedPlaneTween::Set(float normalizedTime) {
    // Chosen on each step, so a change of orientation during the flight switches the curves at
    // once.
    const TweenCurves &curves = SceneExtensions::IsLandscape(orientation) ? landscapeCurves : portraitCurves;
    curves.Animate(*subject, normalizedTime);
    Place(StraightPlace(normalizedTime) + curves.Bend(*this, normalizedTime));
}

void OrientedPlaneTween::Describe(TypeDescription<OrientedPlaneTween> type) {
    type.Base<Tween>().Fields<&OrientedPlaneTween::portraitCurves, &OrientedPlaneTween::landscapeCurves>();
}

void PoseTween::Set(float normalizedTime) {
    curves.Animate(*subject, normalizedTime);
    const Vector3 place = StraightPlace(normalizedTime) + curves.Bend(*this, normalizedTime);
    // Must come before Place, as it compares the old position with the new one. The direction runs
    // from the new place to the old, so the forward axis points against the movement.
    TurnTowards(Vector3::Forward, (PlaceOf(*subject) - place).Normalized());
    Place(place);
}

void PoseTween::Describe(TypeDescription<PoseTween> type) { type.Base<Tween>().Fields<&PoseTween::curves>(); }

void CurveTween::Set(float normalizedTime) {
    const float t = normalizedTime;
    const float left = 1 - t;
    // A cubic Bézier curve. Its two inner control points are offsets from the origin: an origin of
    // (2, 0, 0) and a pointTwo of (0, 3, 0) give the control point (2, 3, 0). At a time of 0.5 the
    // four weights are 1/8, 3/8, 3/8 and 1/8.
    const Vector3 place = origin * (left * left * left) + (origin + pointTwo) * (3 * left * left * t) +
                          (origin + pointThree) * (3 * left * t * t) + destination * (t * t * t);
    // Here the up axis points along the movement, and again the old position is needed, so this
    // comes before Place.
    if (rotateTowardsDirection)
        TurnTowards(Vector3::Up, (place - PlaceOf(*subject)).Normalized());
    Place(place);
}

void CurveTween::Describe(TypeDescription<CurveTween> type) {
    type.Base<Tween>().Fields<&CurveTween::pointTwo, &CurveTween::pointThree, &CurveTween::rotateTowardsDirection>();
}

void TweenDefinition::Describe(TypeDescription<TweenDefinition> type) { type.Base<DataAsset>(); }
DESCRIBED_TYPE(TweenDefinition, "Norvex.TweenDefinition")
DESCRIBED_TYPE(PlaneTweenDefinition, "Norvex.PlaneTweenDefinition")
DESCRIBED_TYPE(OrientedPlaneTweenDefinition, "Norvex.OrientedPlaneTweenDefinition")
DESCRIBED_TYPE(PoseTweenDefinition, "Norvex.PoseTweenDefinition")
DESCRIBED_TYPE(CurveTweenDefinition, "Norvex.CurveTweenDefinition")

}
