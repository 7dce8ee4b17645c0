#pragma once

#include "Engine/UI/Motion/MotionVariables.h"
#include "Hostside/Scene/EventList.h"
#include "Hostside/Scene/Transform.h"

namespace Hostside {
class Image;
class ParticleSystem;
class TrailRenderer;
}

// The assets that say how the targets of a MotionController move.
namespace Norvex {

// How it stands with one target.
struct MotionData {
    // Its place in the group.
    int32_t index = 0;
    int32_t groupCount = 1;

    Ref<Image> image;
    Ref<Material> material;
    Owned<Material> ownMaterial;
    Ref<TrailRenderer> trailRenderer;
    Ref<ParticleSystem> particleSystem;

    // At rest. Rotations are degrees about z.
    Vector3 startPosition;
    Vector3 startLocalPosition;
    float startRotation = 0;
    Vector3 startScale = Vector3::One;
    float startParticleEmiss = 0;

    // The loop goes on unseen during a flight.
    float loopTimer = 0;
    Vector3 loopPos;
    Quaternion loopRot;
    Vector3 loopScale;

    // When the flight began.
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
    // For each target.
    EventList tweenStartEvent;
    EventList tweenEndEvent;

    static void Describe(TypeDescription<MotionTweenEvents> type);
};

class MotionModifier : public DataAsset {
public:
    // Seconds of one round or one flight.
    float ModTime() const { return modTime; }
    Norvex::MotionCurves *MotionCurves() const { return motionCurves.Get(); }
    // The targets of a group take turns.
    bool OffsetTimers() const { return offsetTimers; }
    float TweenDelayOffset() const { return tweenDelayOffset; }
    float TweenResetDelay() const { return tweenResetDelay; }

    // In every frame.
    virtual void ApplyModification(MotionObject &motionObject, const MaterialVariable *matVar) const {}
    // One flight. Events that come late wait on the controller.
    virtual Routine TweenMotionObjects(std::shared_ptr<MotionObject> motionObject, Ref<MaterialVariable> matVar,
                                       MotionTweenEvents events, Ref<Component> controller) const;
    // Back to the pose at rest.
    virtual void ResetTweenImmediate(MotionObject &motionObject, const MaterialVariable *matVar) const {}

    static void Describe(TypeDescription<MotionModifier> type);

protected:
    void DriveMaterial(const MotionData &data, const MaterialVariable *matVar, float time) const;
    void DriveParticles(const MotionData &data, float baseRate, float time) const;
    bool DrivesParticles(const MotionData &data) const;

    FloatReference modTime;
    Ref<Norvex::MotionCurves> motionCurves;
    bool offsetTimers = false;
    // Particles a second, where their curve is 1.
    float particleContinuousRateMax = 0;
    FloatReference tweenDelayOffset;
    FloatReference tweenResetDelay;
};

// Round and round; the curves are added to the pose at rest.
class MotionLoop final : public MotionModifier {
public:
    void ApplyModification(MotionObject &motionObject, const MaterialVariable *matVar) const override;

    static void Describe(TypeDescription<MotionLoop> type);
};

// To the destination, wherever that is by then. The position curves lead off the straight line, in units of the world.
class MotionTweenObject final : public MotionModifier {
public:
    // From the time to the progress; without one they are the same.
    CurveVariable *TweenCurve() const { return tweenCurve.Get(); }
    float StartEventDelay() const { return startEventDelay; }
    float EndEventDelay() const { return endEventDelay; }

    Routine TweenMotionObjects(std::shared_ptr<MotionObject> motionObject, Ref<MaterialVariable> matVar,
                               MotionTweenEvents events, Ref<Component> controller) const override;
    void ResetTweenImmediate(MotionObject &motionObject, const MaterialVariable *matVar) const override;

    static Routine DelayEvent(EventList tweenEvent, float delay);
    // After its duration.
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
    // The target returns to its place afterwards.
    bool resetTween = false;
    // Templates. The final ones are for the last target of the group.
    Ref<ParticleSystem> particlesStart;
    Ref<ParticleSystem> particlesEnd;
    Ref<ParticleSystem> particlesFinal;
    FloatReference startEventDelay;
    FloatReference endEventDelay;
};

}
