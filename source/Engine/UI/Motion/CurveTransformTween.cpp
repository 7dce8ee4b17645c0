#include "Engine/UI/Motion/CurveTransformTween.h"

#include "Foundation/Describe.h"
#include "Hostside/Animation/TimelineDirector.h"

namespace Norvex {

Vector3 TransformTweenParameters::PositionOf(const Ref<Transform> &end, std::optional<Vector3> &value) const {
    if (end)
        return end->Position();
    if (!value)
        value = Target->Position();
    return *value;
}

Quaternion TransformTweenParameters::RotationOf(const Ref<Transform> &end, std::optional<Quaternion> &value) const {
    if (end)
        return end->Rotation();
    if (!value)
        value = Target->Rotation();
    return *value;
}

void TransformTweenParameters::Reset(Transform *target, Transform *origin, Transform *destination,
                                     std::optional<Vector3> fromPosition, std::optional<Vector3> toPosition,
                                     std::optional<Quaternion> fromRotation, std::optional<Quaternion> toRotation) {
    Target = target;
    Origin = origin;
    Destination = destination;
    positionOrigin = fromPosition;
    positionDestination = toPosition;
    rotationOrigin = fromRotation;
    rotationDestination = toRotation;
}

void CurveTransformTweenBehavior::ProcessFrame(const TimelineFrame &frame) {
    Transform *target = Parameters ? Parameters->Target.Get() : nullptr;
    if (!std::exchange(clipIsInitalized, true)) {
        if (target && !targetStartingLocalScale)
            targetStartingLocalScale = target->LocalScale();
        return;
    }
    if (!target)
        return;
    const float part = frame.duration > 0 ? Math::Clamp01(float(frame.time / frame.duration)) : 1;
    target->SetPosition(Math::Lerp(Parameters->PositionOrigin(), Parameters->PositionDestination(), part) +
                        positionOffset);
    target->SetRotation(Math::Slerp(Parameters->RotationOrigin(), Parameters->RotationDestination(), part) *
                        Quaternion::Euler(rotationOffset));
    if (targetStartingLocalScale)
        target->SetLocalScale(*targetStartingLocalScale * scaleOffset * scalarOffset);
}

void CurveTransformTweenBehavior::OnBehaviourPause(const TimelineFrame &frame) {
    if (frame.time + frame.deltaTime >= frame.duration)
        ProcessFrame(frame);
}

std::unique_ptr<TimelineBehaviour> CurveTransformTweenClip::CreatePlayable(TimelineDirector &graph,
                                                                           SceneObject &) const {
    auto behavior = std::make_unique<CurveTransformTweenBehavior>(prototype);
    behavior->Parameters = graph.Resolve<TransformTweenParameters>(Parameters);
    return behavior;
}

void TransformTweenParameters::Describe(TypeDescription<TransformTweenParameters> type) {
    using Self = TransformTweenParameters;
    type.Base<Component>().Fields<&Self::Target, &Self::Origin, &Self::Destination>();
}
void CurveTransformTweenBehavior::Describe(TypeDescription<CurveTransformTweenBehavior> type) {
    using Self = CurveTransformTweenBehavior;
    type.Fields<&Self::positionOffset, &Self::rotationOffset, &Self::scaleOffset, &Self::scalarOffset>();
}
void CurveTransformTweenClip::Describe(TypeDescription<CurveTransformTweenClip> type) {
    using Self = CurveTransformTweenClip;
    type.Base<TimelineClip>().Fields<&Self::Parameters>().Field<&Self::prototype>("template");
}
void CurveTransformTweenTrack::Describe(TypeDescription<CurveTransformTweenTrack> type) { type.Base<TimelineTrack>(); }

DESCRIBED_TYPE(TransformTweenParameters, "Norvex.TransformTweenParameters")
DESCRIBED_TYPE(CurveTransformTweenClip, "Norvex.CurveTransformTweenClip")
DESCRIBED_TYPE(CurveTransformTweenTrack, "Norvex.CurveTransformTweenTrack")

}
