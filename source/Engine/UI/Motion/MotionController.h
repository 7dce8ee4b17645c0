#pragma once

#include "Engine/UI/Motion/MotionModifiers.h"

namespace Norvex {

// Things that loop in the same way, and fly to the same place.
struct MotionGroup {
    std::vector<Ref<Transform>> groupTargets;
    Ref<Transform> groupDestination;
    Ref<MotionModifier> loopModifer;
    Ref<MotionModifier> tweenModifer;
    Ref<MaterialVariable> materialModifer;
    MotionTweenEvents tweenEvents;

    // One for each target, from when the controller is created.
    std::vector<std::shared_ptr<MotionObject>> motionObjects;

    static void Describe(TypeDescription<MotionGroup> type);
};

enum class TweenOnAwake : int32_t { None, First, All };

// Moves groups of objects along designers' curves: tickets that bob in their row, and then fly to a meter one by one.
//
// The order of the groups counts: none behind one without any modifier moves at all, and none behind one without a loop
// loops.
class MotionController final : public Component {
public:
    std::vector<MotionGroup> motionGroups;

    // Flights end with the object of the proxy, which by default is the controller. What flies already goes on.
    void TweenSingleMotionGroup(int32_t tweenIndex) { TweenSingleMotionGroup(tweenIndex, *this); }
    void TweenSingleMotionGroup(int32_t tweenIndex, Component &routineProxy) {
        TweenMotionGroup(Group(tweenIndex), routineProxy);
    }
    void TweenAllMotionGroups() { TweenAllMotionGroups(*this); }
    void TweenAllMotionGroups(Component &routineProxy);
    void TweenMotionGroup(const MotionGroup &motionGroup, Component &routineProxy);
    void ResetMotionGroupsTweenModifier();
    // After as long as all flights take, one behind the other.
    void SelfDestruct();

    // After the group has been given others. Flights under way follow.
    static void UpdateDestination(MotionGroup &motionGroup);
    static void UpdateTargets(MotionGroup &motionGroup);
    // Take the targets as they are now for their pose at rest.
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
    // Designers' calls name the group by its number.
    template <void (*update)(MotionGroup &)>
    void UpdateGroup(int32_t index) {
        update(Group(index));
    }

    TweenOnAwake tweenOnAwakeType = TweenOnAwake::None;
};

}
