/*
 * Moves UI targets along curves, either as an endless loop around a pose at rest or as one flight
 * to a destination. All state of a motion is kept in the MotionData of its object, so the
 * modifiers stay const while they drive several targets. A flight is a coroutine that runs Depart
 * once, Fly on each frame and Land at the end, then waits for trail and particles and may reset
 * the target. While it runs, tweenInProgress keeps the loop from writing to the same target.
 */
#include "Engine/UI/Motion/MotionModifiers.h"

#include "Foundation/Describe.h"
#include "Hostside/Drawing/LineRenderer.h"
#include "Hostside/Drawing/ParticleSystem.h"
#include "Hostside/Frames/FrameTime.h"
#include "Hostside/Scene/Instantiate.h"

namespace Norvex {

// Angles are kept as plain degrees until here, so that curve values can simply be added to them.
static Quaternion AboutZ(float degrees) { return Quaternion::Euler(0, 0, degrees); }

// The co_return makes this a coroutine that ends at once, so a modifier without a flight can be
// started like the others.
Routine MotionModifier::TweenMotionObjects(std::shared_ptr<MotionObject>, Ref<MaterialVariable>, MotionTweenEvents,
                                           Ref<Component>) const {
    co_return;
}

// The curve's value goes to the material as it is and is not added to a start value. Without a
// variable, a material or a curve of at least two keys, the material is left alone.
void MotionModifier::DriveMaterial(const MotionData &data, const MaterialVariable *matVar, float time) const {
    if (matVar && data.material && MotionCurves::IsSet(motionCurves->materialCurve))
        data.material->SetFloat(matVar->matParam, motionCurves->materialCurve.Evaluate(time));
}

bool MotionModifier::DrivesParticles(const MotionData &data) const {
    return data.particleSystem && MotionCurves::IsSet(motionCurves->particleCurve);
}

// The caller passes the base rate, since a loop starts from the rate at rest and a flight from the
// rate at its departure. With a base of 5 and a maximum of 20, a curve value of 0.5 gives 15, and
// 1.3 is clamped to give 25.
void MotionModifier::DriveParticles(const MotionData &data, float baseRate, float time) const {
    if (DrivesParticles(data))
        data.particleSystem->Main().rate =
            baseRate + particleContinuousRateMax * Math::Clamp01(motionCurves->particleCurve.Evaluate(time));
}

// --- Loops ---

void MotionLoop::ApplyModification(MotionObject &motionObject, const MaterialVariable *matVar) const {
    MotionData &data = motionObject.data;
    data.loopTimer += FrameTime::Delta();
    // The excess is dropped, so each round starts exactly at 0. With a modTime of 2, a timer of
    // 2.01 becomes 0 and not 0.01.
    if (data.loopTimer > modTime)
        data.loopTimer = 0;
    const float time = data.loopTimer / modTime;
    const Norvex::MotionCurves &curves = *motionCurves;
    data.loopPos = data.startLocalPosition.XY() + curves.OffsetAt(time);
    data.loopRot = AboutZ(data.startRotation + curves.rotationCurve.Evaluate(time));
    // The scale curve is added here, while Fly multiplies by it. A scale of 1 at rest and a curve
    // value of 0.2 give 1.2.
    data.loopScale = data.startScale + Vector3::One * curves.scaleCurve.Evaluate(time);
    // During a flight only the stored pose advances. The loop thus keeps its rhythm and takes over
    // again at the current point of its round.
    if (data.tweenInProgress || !motionObject.target)
        return;

    // Each channel is written only if its curve is set, so an unused one is not forced back to the
    // pose at rest. A position needs both the x and the y curve.
    if (curves.Moves())
        motionObject.target->SetLocalPosition(data.loopPos);
    if (curves.IsSet(curves.rotationCurve))
        motionObject.target->SetRotation(data.loopRot);
    if (curves.IsSet(curves.scaleCurve))
        motionObject.target->SetLocalScale(data.loopScale);
    DriveMaterial(data, matVar, time);
    DriveParticles(data, data.startParticleEmiss, time);
}

// --- Tweens ---

static void InvokeAfter(const EventList &event, float delay, const Ref<Component> &controller) {
    // Without a delay the event runs within this call and needs no controller. A delayed event
    // runs as a routine of its own, so the flight does not wait for it; if there is no controller,
    // it is dropped.
    if (delay <= 0)
        event.Invoke();
    else if (controller)
        controller->StartRoutine(MotionTweenObject::DelayEvent(event, delay));
}

static void SpawnParticlesAt(const ParticleSystem *model, Transform *place) {
    if (!model || !place)
        return;
    ParticleSystem &particles = *Instantiate(model, place);
    // Position and rotation are set after the copy is made, so the effect appears upright at the
    // place, however the template or the place is turned.
    particles.GetTransform()->SetPosition(place->Position());
    particles.GetTransform()->SetRotation(Quaternion::Identity);
    MotionTweenObject::SelfDestructParticles(particles);
}

// The event is taken by value because the coroutine outlives the call that started it; a reference
// could dangle after the wait.
Routine MotionTweenObject::DelayEvent(EventList tweenEvent, float delay) {
    co_await WaitForSeconds(delay);
    tweenEvent.Invoke();
}

void MotionTweenObject::SelfDestructParticles(ParticleSystem &particleSystem) {
    Destroy(particleSystem.Host(), particleSystem.Main().duration);
}

// Marks an object as flying until the flight has ended or is cancelled.
struct MotionFlight {
    // The guard lives in the coroutine's frame, so its destructor runs on each co_return and also
    // when the frame is destroyed during a wait. If the flag stayed set, the loop would never move
    // the target again.
    explicit MotionFlight(MotionData &data) : data(data) { data.tweenInProgress = true; }
    ~MotionFlight() { data.tweenInProgress = false; }
    // A copy would clear the flag when it is destroyed, while the flight is still going on.
    MotionFlight(const MotionFlight &) = delete;
    MotionFlight &operator=(const MotionFlight &) = delete;

    MotionData &data;
};

Routine MotionTweenObject::TweenMotionObjects(std::shared_ptr<MotionObject> motionObject, Ref<MaterialVariable> matVar,
                                              MotionTweenEvents events, Ref<Component> controller) const {
    // The coroutine owns a share of the object, so this reference stays valid across all waits,
    // even if the other owners let go.
    MotionObject &object = *motionObject;
    MotionData &data = object.data;
    // Comes before the check of the target, so the start event is raised even for an object that
    // has none.
    InvokeAfter(events.tweenStartEvent, startEventDelay, controller);
    if (!object.target)
        co_return;
    // The flag stays set until the coroutine ends, which includes the waits for the trail, the
    // particles and the reset.
    const MotionFlight flight(data);
    Depart(object, matVar.Get());
    // Time is added before the first Fly, and the last pass reaches or exceeds 1. With a modTime
    // of 1 and frames of 0.4, the times are 0.4, 0.8 and 1.2; the last is clamped to 1 unless
    // tweenCurve handles it. A modTime of 0 skips the loop, so it never becomes the divisor.
    for (float elapsed = 0; elapsed < modTime;) {
        elapsed += FrameTime::Delta();
        const float time = elapsed / modTime;
        Fly(object, matVar.Get(), tweenCurve ? tweenCurve->curve.Evaluate(time) : Math::Clamp01(time));
        co_await NextFrame();
        // The target may have gone during the wait. The flight then ends without a landing, an end
        // event or final particles.
        if (!object.target)
            co_return;
    }
    Land(object, matVar.Get());
    InvokeAfter(events.tweenEndEvent, endEventDelay, controller);
    SpawnParticlesAt(LandingParticles(data), object.destination.Get());

    // The trail stays enabled for as long as its points live, so that its tail can run out instead
    // of vanishing at once.
    const Ref<TrailRenderer> trail = TrailOf(data);
    const float trailTime = trail ? trail->Time() : 0;
    if (trail)
        co_await WaitForSeconds(trailTime);
    // Checked again, since the trail may have been destroyed during the wait.
    if (trail) {
        trail->SetEnabled(false);
        trail->SetWidthMultiplier(data.startTrailWidth);
    }
    // The wait for the trail counts towards the particles' duration: with a duration of 3 and a
    // trail time of 1, 2 seconds remain.
    if (DrivesParticles(data))
        co_await WaitForSeconds(data.particleSystem->Main().duration - trailTime);
    if (resetTween) {
        co_await WaitForSeconds(tweenResetDelay);
        ResetTweenImmediate(object, matVar.Get());
    }
}

// Returns null if trails are switched off, so callers need to test only the pointer.
TrailRenderer *MotionTweenObject::TrailOf(const MotionData &data) const {
    return useTrailRenderers ? data.trailRenderer.Get() : nullptr;
}

void MotionTweenObject::Depart(MotionObject &object, const MaterialVariable *matVar) const {
    MotionData &data = object.data;
    // These are the values at departure, which may differ from the pose at rest, such as when a
    // loop has moved the target. The position is in world space, as Fly needs it.
    data.tweenStartPosition = object.target->Position();
    data.tweenStartRotation = object.target->EulerAngles().z;
    data.tweenStartScale = object.target->LocalScale();
    if (data.particleSystem)
        data.tweenStartParticleEmiss = data.particleSystem->Main().rate.max;
    if (matVar && data.material)
        data.tweenStartMatVal = data.material->GetFloat(matVar->matParam);
    if (TrailRenderer *trail = TrailOf(data)) {
        trail->SetEnabled(true);
        // Has to be read before the first Fly, which scales the width. The coroutine restores this
        // value once the trail has run out.
        data.startTrailWidth = trail->WidthMultiplier();
    }
    SpawnParticlesAt(particlesStart.Get(), object.target.Get());
}

void MotionTweenObject::Fly(MotionObject &object, const MaterialVariable *matVar, float progress) const {
    const Norvex::MotionCurves &curves = *motionCurves;
    const MotionData &data = object.data;
    Transform &target = *object.target;
    // The destination is read on each frame, so the flight follows it if it moves. From (0, 0) to
    // (10, 0), a progress of 0.5 and an offset of (0, 2) give (5, 2). Without both position curves
    // the target stays where it is.
    if (curves.Moves() && object.destination)
        target.SetPosition(Math::Lerp(data.tweenStartPosition, object.destination->Position(), progress) +
                           Vector3(curves.OffsetAt(progress)));
    if (curves.IsSet(curves.rotationCurve))
        target.SetRotation(AboutZ(data.tweenStartRotation + curves.rotationCurve.Evaluate(progress)));
    // The curve is a factor on the scale at departure: a scale of 2 and a curve value of 0.5 give
    // 1.
    if (curves.IsSet(curves.scaleCurve))
        target.SetLocalScale(data.tweenStartScale * curves.scaleCurve.Evaluate(progress));
    DriveMaterial(data, matVar, progress);
    DriveParticles(data, data.tweenStartParticleEmiss, progress);
    // Keeps the trail in proportion to the target's x scale. If the scale falls from 2 to 1, a
    // width of 0.4 becomes 0.2. A start scale of 0 is left out, as it would be the divisor.
    if (TrailRenderer *trail = TrailOf(data); trail && data.tweenStartScale.x != 0)
        trail->SetWidthMultiplier(data.startTrailWidth * target.LocalScale().x / data.tweenStartScale.x);
}

// Sets the end values of the curves as absolute rotation and scale, without the values at
// departure. The position is left as the last Fly set it.
void MotionTweenObject::Land(MotionObject &object, const MaterialVariable *matVar) const {
    const Norvex::MotionCurves &curves = *motionCurves;
    if (curves.IsSet(curves.rotationCurve))
        object.target->SetRotation(AboutZ(curves.rotationCurve.Evaluate(1)));
    if (curves.IsSet(curves.scaleCurve))
        object.target->SetLocalScale(Vector3::One * curves.scaleCurve.Evaluate(1));
    // Stops the emission at landing; ResetTweenImmediate brings back the rate at rest.
    if (DrivesParticles(object.data))
        object.data.particleSystem->Main().rate = 0;
    DriveMaterial(object.data, matVar, 1);
}

const ParticleSystem *MotionTweenObject::LandingParticles(const MotionData &data) const {
    // In a group of 3, the last target has the index 2. If particlesFinal is not set, particlesEnd
    // takes its place.
    if (data.index == data.groupCount - 1)
        return particlesFinal ? particlesFinal.Get() : particlesEnd.Get();
    // Without offsetTimers all targets land together, and only the last one shows an effect.
    if (!offsetTimers)
        return nullptr;
    return particlesEnd ? particlesEnd.Get() : particlesFinal.Get();
}

// Goes back to the pose at rest, not to the one that Depart recorded, and touches only channels
// that the curves could have changed. The position is local, so it still fits if the parent has
// moved meanwhile.
void MotionTweenObject::ResetTweenImmediate(MotionObject &motionObject, const MaterialVariable *matVar) const {
    if (!motionObject.target)
        return;
    const Norvex::MotionCurves &curves = *motionCurves;
    MotionData &data = motionObject.data;
    if (curves.Moves())
        motionObject.target->SetLocalPosition(data.startLocalPosition);
    if (curves.IsSet(curves.rotationCurve))
        motionObject.target->SetRotation(AboutZ(data.startRotation));
    if (curves.IsSet(curves.scaleCurve))
        motionObject.target->SetLocalScale(data.startScale);
    if (matVar && data.material && curves.IsSet(curves.materialCurve))
        data.material->SetFloat(matVar->matParam, matVar->startValue);
    if (data.particleSystem)
        data.particleSystem->Main().rate = data.startParticleEmiss;
    // Needed for direct calls, where no MotionFlight ends that would clear the flag.
    data.tweenInProgress = false;
}

void MotionTweenEvents::Describe(TypeDescription<MotionTweenEvents> type) {
    type.Fields<&MotionTweenEvents::tweenStartEvent, &MotionTweenEvents::tweenEndEvent>();
}
void MotionModifier::Describe(TypeDescription<MotionModifier> type) {
    type.Base<DataAsset>()
        .Fields<&MotionModifier::modTime, &MotionModifier::motionCurves, &MotionModifier::offsetTimers,
                &MotionModifier::particleContinuousRateMax, &MotionModifier::tweenDelayOffset,
                &MotionModifier::tweenResetDelay>();
}
// A loop has no settings of its own; all it uses comes from MotionModifier.
void MotionLoop::Describe(TypeDescription<MotionLoop> type) { type.Base<MotionModifier>(); }
void MotionTweenObject::Describe(TypeDescription<MotionTweenObject> type) {
    using Self = MotionTweenObject;
    type.Base<MotionModifier>()
        .Fields<&Self::tweenCurve, &Self::useTrailRenderers, &Self::resetTween, &Self::particlesStart,
                &Self::particlesEnd, &Self::particlesFinal, &Self::startEventDelay, &Self::endEventDelay>();
}

DESCRIBED_TYPE(MotionModifier, "Norvex.MotionModifier")
DESCRIBED_TYPE(MotionLoop, "Norvex.MotionLoop")
DESCRIBED_TYPE(MotionTweenObject, "Norvex.MotionTweenObject")

}
