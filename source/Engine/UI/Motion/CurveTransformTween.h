#pragma once

#include "Hostside/Animation/Timeline.h"
#include "Hostside/Scene/Transform.h"

// A timeline clip that moves an object between two places, which code sets.
namespace Norvex {

// A timeline clip moves Target from Origin to Destination. If one of these is null, code can set a position and
// rotation instead. Whatever is still missing is taken from Target at the first use.
class TransformTweenParameters final : public Component {
public:
    Ref<Transform> Target;
    Ref<Transform> Origin;
    Ref<Transform> Destination;

    // All values are in world space.
    Vector3 PositionOrigin() { return PositionOf(Origin, positionOrigin); }
    void SetPositionOrigin(const Vector3 &position) { positionOrigin = position; }
    Vector3 PositionDestination() { return PositionOf(Destination, positionDestination); }
    void SetPositionDestination(const Vector3 &position) { positionDestination = position; }
    Quaternion RotationOrigin() { return RotationOf(Origin, rotationOrigin); }
    void SetRotationOrigin(const Quaternion &rotation) { rotationOrigin = rotation; }
    Quaternion RotationDestination() { return RotationOf(Destination, rotationDestination); }
    void SetRotationDestination(const Quaternion &rotation) { rotationDestination = rotation; }

    void Reset(Transform *target, Transform *origin, Transform *destination, std::optional<Vector3> fromPosition = {},
               std::optional<Vector3> toPosition = {}, std::optional<Quaternion> fromRotation = {},
               std::optional<Quaternion> toRotation = {});

    static void Describe(TypeDescription<TransformTweenParameters> type);

private:
    Vector3 PositionOf(const Ref<Transform> &end, std::optional<Vector3> &value) const;
    Quaternion RotationOf(const Ref<Transform> &end, std::optional<Quaternion> &value) const;

    std::optional<Vector3> positionOrigin;
    std::optional<Vector3> positionDestination;
    std::optional<Quaternion> rotationOrigin;
    std::optional<Quaternion> rotationDestination;
};

class CurveTransformTweenBehavior final : public TimelineBehaviour {
public:
    Ref<TransformTweenParameters> Parameters;

    Vector3 positionOffset;
    // In degrees.
    Vector3 rotationOffset;
    // Factors for the original scale of the target.
    Vector3 scaleOffset = Vector3::One;
    float scalarOffset = 1;

    void ProcessFrame(const TimelineFrame &frame) override;
    void OnBehaviourPause(const TimelineFrame &frame) override;
    void OnGraphStop() override { clipIsInitalized = false; }

    static void Describe(TypeDescription<CurveTransformTweenBehavior> type);

private:
    bool clipIsInitalized = false;
    std::optional<Vector3> targetStartingLocalScale;
};

class CurveTransformTweenClip final : public TimelineClip {
public:
    std::unique_ptr<TimelineBehaviour> CreatePlayable(TimelineDirector &graph, SceneObject &owner) const override;

    static void Describe(TypeDescription<CurveTransformTweenClip> type);

private:
    // The name of the object with the TransformTweenParameters, as TimelineDirector::Resolve takes it. Empty for the
    // director's own object.
    std::string Parameters;
    CurveTransformTweenBehavior prototype;
};

class CurveTransformTweenTrack final : public TimelineTrack {
public:
    static void Describe(TypeDescription<CurveTransformTweenTrack> type);
};

}
