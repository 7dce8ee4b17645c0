#pragma once

#include "Engine/UI/Motion/MotionModifiers.h"

namespace Norvex {

// Objects that loop in the same way, and fly to the same destination.
struct MotionGroup {
    std::vector<Ref<Transform>> groupTargets;
    Ref<Transform> groupDestination;
    Ref<MotionModifier> loopModifer;
    Ref<MotionModifier> tweenModifer;
    Ref<MaterialVariable> materialModifer;
    MotionTweenEvents tweenEvents;

    // One for each target; created together with the controller.
    std::vector<std::shared_ptr<MotionObject>> motionObjects;

    static void Describe(TypeDescription<MotionGroup> type);
};

enum class TweenOnAwake : int32_t { None, First, All };

// Moves groups of objects along designers' curves: tickets that bob in their row, and then fly to a meter one by one.
//
// The order of the groups matters: a group without any modifier keeps all later groups from moving, and a group without
// a loop keeps them from looping.
class MotionController final : public Component {
public:
    std::vector<MotionGroup> motionGroups;

    // Starts a flight for each object of the group that isn't flying already. Destroying the object of routineProxy, by
    // default this one, ends the flights.
    void TweenSingleMotionGroup(int32_t tweenIndex) { TweenSingleMotionGroup(tweenIndex, *this); }
    void TweenSingleMotionGroup(int32_t tweenIndex, Component &routineProxy) {
        TweenMotionGroup(Group(tweenIndex), routineProxy);
    }
    void TweenAllMotionGroups() { TweenAllMotionGroups(*this); }
    void TweenAllMotionGroups(Component &routineProxy);
    void TweenMotionGroup(const MotionGroup &motionGroup, Component &routineProxy);
    void ResetMotionGroupsTweenModifier();
    // Destroys the object after a delay: the flight times of all groups, added up.
    void SelfDestruct();

    // Must be called after the destination or the targets of a group were replaced. Running flights continue with the
    // new ones.
    static void UpdateDestination(MotionGroup &motionGroup);
    static void UpdateTargets(MotionGroup &motionGroup);
    // These functions store the targets' current state as their pose at rest.
    static void UpdateImages(MotionGroup &motionGroup);
    static void UpdatePosition(MotionGroup &motionGroup);
    static void UpdateRotation(MotionGroup &motionGroup);
    static void UpdateScale(MotionGroup &motionGroup);

    static void Describe(TypeDescription<MotionController> type);

protected:
    void OnCreated() override;
    void OnStart() override;

private:
    void OnUpdate() override;
    MotionGroup &Group(int32_t index);
    // Lets designers call the static functions above with the index of a group.
    template <void (*update)(MotionGroup &)>
    void UpdateGroup(int32_t index) {
        update(Group(index));
    }

    TweenOnAwake tweenOnAwakeType = TweenOnAwake::None;
};

}
