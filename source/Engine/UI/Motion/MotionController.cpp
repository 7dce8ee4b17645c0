#include "Engine/UI/Motion/MotionController.h"

#include "Engine/Utilities/Extensions.h"
#include "Foundation/Describe.h"
#include "Hostside/Canvas/Image.h"
#include "Hostside/Drawing/LineRenderer.h"
#include "Hostside/Drawing/ParticleSystem.h"
#include "Hostside/Scene/SceneObject.h"

namespace Norvex {

static void GiveMotionMaterial(MotionData &data, const MaterialVariable &variable) {
    if (!variable.sourceMaterial)
        return;
    if (variable.instanceMaterial)
        data.ownMaterial = CopyOf(*variable.sourceMaterial);
    data.material = data.ownMaterial ? data.ownMaterial.get() : variable.sourceMaterial.Get();
    data.tweenStartMatVal = data.material->GetFloat(variable.matParam);
    if (data.image)
        data.image->SetSharedMaterial(data.material.Get());
}

static std::shared_ptr<MotionObject> NewMotionObject(const MotionGroup &group, size_t index) {
    const auto object = std::make_shared<MotionObject>();
    object->target = group.groupTargets[index];
    object->destination = group.groupDestination;
    MotionData &data = object->data;
    data.index = int32_t(index);
    data.groupCount = int32_t(group.groupTargets.size());
    data.image = object->target->GetComponent<Image>();
    data.trailRenderer = object->target->GetComponent<TrailRenderer>();
    data.particleSystem = object->target->GetComponent<ParticleSystem>();
    if (group.materialModifer)
        GiveMotionMaterial(data, *group.materialModifer);
    if (group.loopModifer && group.loopModifer->OffsetTimers())
        data.loopTimer = group.loopModifer->ModTime() * float(data.index) / float(data.groupCount);
    if (data.particleSystem)
        data.startParticleEmiss = data.tweenStartParticleEmiss = data.particleSystem->Main().rate.max;
    return object;
}

void MotionController::OnCreated() {
    for (MotionGroup &group : motionGroups) {
        if (!group.loopModifer && !group.tweenModifer)
            return;
        for (size_t i = 0; i < group.groupTargets.size(); ++i)
            group.motionObjects.push_back(NewMotionObject(group, i));
        UpdatePosition(group);
        UpdateRotation(group);
        UpdateScale(group);
    }
}

void MotionController::OnStart() {
    if (tweenOnAwakeType == TweenOnAwake::First)
        TweenSingleMotionGroup(0);
    else if (tweenOnAwakeType == TweenOnAwake::All)
        TweenAllMotionGroups();
}

void MotionController::OnUpdate() {
    for (const MotionGroup &group : motionGroups) {
        const MotionModifier *loop = group.loopModifer.Get();
        if (!loop || loop->ModTime() <= 0 || !loop->MotionCurves())
            return;
        for (const std::shared_ptr<MotionObject> &object : group.motionObjects)
            loop->ApplyModification(*object, group.materialModifer.Get());
    }
}

MotionGroup &MotionController::Group(int32_t index) {
    if (!Extensions::HasIndex(motionGroups, index))
        throw OutOfRangeError(Name() + " has no motion group " + ToText(index));
    return motionGroups[size_t(index)];
}

// --- Tweens ---

static Routine LaunchGroup(Component &routineProxy, MotionGroup group) {
    for (const std::shared_ptr<MotionObject> &object : group.motionObjects) {
        if (object->data.tweenInProgress)
            continue;
        routineProxy.StartRoutine(
            group.tweenModifer->TweenMotionObjects(object, group.materialModifer, group.tweenEvents, &routineProxy));
        if (group.tweenModifer->OffsetTimers())
            co_await WaitForSeconds(group.tweenModifer->TweenDelayOffset());
    }
}

void MotionController::TweenMotionGroup(const MotionGroup &motionGroup, Component &routineProxy) {
    if (motionGroup.tweenModifer)
        routineProxy.StartRoutine(LaunchGroup(routineProxy, motionGroup));
}

void MotionController::TweenAllMotionGroups(Component &routineProxy) {
    for (const MotionGroup &group : motionGroups)
        TweenMotionGroup(group, routineProxy);
}

void MotionController::ResetMotionGroupsTweenModifier() {
    for (const MotionGroup &group : motionGroups) {
        if (!group.tweenModifer)
            continue;
        for (const std::shared_ptr<MotionObject> &object : group.motionObjects)
            group.tweenModifer->ResetTweenImmediate(*object, group.materialModifer.Get());
    }
}

void MotionController::SelfDestruct() {
    float delay = 0;
    for (const MotionGroup &group : motionGroups) {
        if (const MotionModifier *tween = group.tweenModifer.Get())
            delay += tween->ModTime() + float(group.motionObjects.size()) * tween->TweenDelayOffset();
    }
    Destroy(Host(), delay);
}

// --- Updates ---

void MotionController::UpdateDestination(MotionGroup &motionGroup) {
    for (const std::shared_ptr<MotionObject> &object : motionGroup.motionObjects)
        object->destination = motionGroup.groupDestination;
}

void MotionController::UpdateTargets(MotionGroup &motionGroup) {
    for (size_t i = 0; i < std::min(motionGroup.groupTargets.size(), motionGroup.motionObjects.size()); ++i)
        motionGroup.motionObjects[i]->target = motionGroup.groupTargets[i];
}

void MotionController::UpdateImages(MotionGroup &motionGroup) {
    for (const std::shared_ptr<MotionObject> &object : motionGroup.motionObjects)
        object->data.image = object->target->GetComponent<Image>();
}

void MotionController::UpdatePosition(MotionGroup &motionGroup) {
    for (const std::shared_ptr<MotionObject> &object : motionGroup.motionObjects) {
        object->data.startPosition = object->target->Position();
        object->data.startLocalPosition = object->target->LocalPosition();
    }
}

void MotionController::UpdateRotation(MotionGroup &motionGroup) {
    for (const std::shared_ptr<MotionObject> &object : motionGroup.motionObjects)
        object->data.startRotation = object->target->EulerAngles().z;
}

void MotionController::UpdateScale(MotionGroup &motionGroup) {
    for (const std::shared_ptr<MotionObject> &object : motionGroup.motionObjects)
        object->data.startScale = object->target->LocalScale();
}

void MotionGroup::Describe(TypeDescription<MotionGroup> type) {
    type.Fields<&MotionGroup::groupTargets, &MotionGroup::groupDestination, &MotionGroup::loopModifer,
                &MotionGroup::tweenModifer, &MotionGroup::materialModifer, &MotionGroup::tweenEvents>();
}
void MotionController::Describe(TypeDescription<MotionController> type) {
    using Self = MotionController;
    type.Base<Component>()
        .Fields<&Self::tweenOnAwakeType, &Self::motionGroups>()
        .Method<static_cast<void (Self::*)(int32_t)>(&Self::TweenSingleMotionGroup)>("TweenSingleMotionGroup")
        .Method<static_cast<void (Self::*)()>(&Self::TweenAllMotionGroups)>("TweenAllMotionGroups")
        .Methods<&Self::ResetMotionGroupsTweenModifier, &Self::SelfDestruct>()
        .Method<&Self::UpdateGroup<UpdateDestination>>("UpdateDestination")
        .Method<&Self::UpdateGroup<UpdateTargets>>("UpdateTargets")
        .Method<&Self::UpdateGroup<UpdateImages>>("UpdateImages")
        .Method<&Self::UpdateGroup<UpdatePosition>>("UpdatePosition")
        .Method<&Self::UpdateGroup<UpdateRotation>>("UpdateRotation")
        .Method<&Self::UpdateGroup<UpdateScale>>("UpdateScale");
}

DESCRIBED_ENUM(TweenOnAwake, "Norvex.TweenOnAwake", {"None", TweenOnAwake::None}, {"First", TweenOnAwake::First},
               {"All", TweenOnAwake::All})
DESCRIBED_TYPE(MotionController, "Norvex.MotionController")

}
