#pragma once

#include "Engine/UI/Motion/MotionVariables.h"
#include "Hostside/Scene/EventList.h"
#include "Hostside/Scene/Transform.h"

namespace Hostside {
class Image;
class ParticleSystem;
class TrailRenderer;
}

// Assets that define how a MotionController moves its targets.
namespace Norvex {

// The state of the motion of one target.
struct MotionData {
    // The index of the target in its group.
    int32_t index = 0;
    int32_t groupCount = 1;

    Ref<Image> image;
    Ref<Material> material;
    Owned<Material> ownMaterial;
    Ref<TrailRenderer> trailRenderer;
    Ref<ParticleSystem> particleSystem;

    // The pose at rest. Rotations are in degrees around the z axis.
    Vector3 startPosition;
    Vector3 startLocalPosition;
    float startRotation = 0;
    Vector3 startScale = Vector3::One;
    float startParticleEmiss = 0;

    // The state of the target's MotionLoop: the seconds into the current round, and the position, rotation and scale at
    // that time. Updated even during a tween.
    float loopTimer = 0;
    Vector3 loopPos;
    Quaternion loopRot;
    Vector3 loopScale;

    bool tweenInProgress = false;
    Vector3 tweenStartPosition;
    float tweenStartRotation = 0;
    Vector3 tweenStartScale = Vector3::One;
    float tweenStartMatVal = 0;
    float tweenStartParticleEmiss = 0;
    float startTrailWidth = 0;
};

struct MotionObject {
    Ref<Transform> target;
    MotionData data;
    Ref<Transform> destination;
};

struct MotionTweenEvents {
    // Called once for each target.
    EventList tweenStartEvent;
    EventList tweenEndEvent;

    static void Describe(TypeDescription<MotionTweenEvents> type);
};

class MotionModifier : public DataAsset {
public:
    // The seconds of one round of a MotionLoop, or of a MotionTweenObject's flight to its destination.
    float ModTime() const { return modTime; }
    Norvex::MotionCurves *MotionCurves() const { return motionCurves.Get(); }
    // Whether the targets of a group move one after another.
    bool OffsetTimers() const { return offsetTimers; }
    float TweenDelayOffset() const { return tweenDelayOffset; }
    float TweenResetDelay() const { return tweenResetDelay; }

    // Advances the object's repeated motion by one frame. Only MotionLoop does this.
    virtual void ApplyModification(MotionObject &motionObject, const MaterialVariable *matVar) const {}
    // Plays one flight. Delayed events are run as routines of the controller.
    virtual Routine TweenMotionObjects(std::shared_ptr<MotionObject> motionObject, Ref<MaterialVariable> matVar,
                                       MotionTweenEvents events, Ref<Component> controller) const;
    // Restores the pose at rest.
    virtual void ResetTweenImmediate(MotionObject &motionObject, const MaterialVariable *matVar) const {}

    static void Describe(TypeDescription<MotionModifier> type);

protected:
    void DriveMaterial(const MotionData &data, const MaterialVariable *matVar, float time) const;
    void DriveParticles(const MotionData &data, float baseRate, float time) const;
    bool DrivesParticles(const MotionData &data) const;

    FloatReference modTime;
    Ref<Norvex::MotionCurves> motionCurves;
    bool offsetTimers = false;
    // Particles per second that are added to the object's own rate, multiplied by motionCurves' particleCurve (0 to 1).
    float particleContinuousRateMax = 0;
    FloatReference tweenDelayOffset;
    FloatReference tweenResetDelay;
};

// A repeated motion, whose curves are added to the pose at rest.
class MotionLoop final : public MotionModifier {
public:
    void ApplyModification(MotionObject &motionObject, const MaterialVariable *matVar) const override;

    static void Describe(TypeDescription<MotionLoop> type);
};

// A flight to the destination, even if that moves. The position curves are offsets from the straight line, in world
// units.
class MotionTweenObject final : public MotionModifier {
public:
    // Maps the time to the progress of the flight; if null, both are equal.
    CurveVariable *TweenCurve() const { return tweenCurve.Get(); }
    float StartEventDelay() const { return startEventDelay; }
    float EndEventDelay() const { return endEventDelay; }

    Routine TweenMotionObjects(std::shared_ptr<MotionObject> motionObject, Ref<MaterialVariable> matVar,
                               MotionTweenEvents events, Ref<Component> controller) const override;
    void ResetTweenImmediate(MotionObject &motionObject, const MaterialVariable *matVar) const override;

    static Routine DelayEvent(EventList tweenEvent, float delay);
    // Destroys the particle system after its duration.
    static void SelfDestructParticles(ParticleSystem &particleSystem);

    static void Describe(TypeDescription<MotionTweenObject> type);

private:
    void Depart(MotionObject &object, const MaterialVariable *matVar) const;
    void Fly(MotionObject &object, const MaterialVariable *matVar, float progress) const;
    void Land(MotionObject &object, const MaterialVariable *matVar) const;
    const ParticleSystem *LandingParticles(const MotionData &data) const;
    TrailRenderer *TrailOf(const MotionData &data) const;

    Ref<CurveVariable> tweenCurve;
    bool useTrailRenderers = false;
    // Whether the target returns to its place after the flight.
    bool resetTween = false;
    // Templates of effects for the start and the end of a flight. For the last target of a group, particlesFinal
    // replaces particlesEnd.
    Ref<ParticleSystem> particlesStart;
    Ref<ParticleSystem> particlesEnd;
    Ref<ParticleSystem> particlesFinal;
    FloatReference startEventDelay;
    FloatReference endEventDelay;
};

}
