#pragma once

#include "Foundation/FieldKinds.h"
#include "Foundation/Target.h"
#include "Hostside/Animation/NameHash.h"

#include <string_view>

namespace Hostside {

class Animator;

// A state of an animator at this moment.
struct AnimatorStateInfo {
    // Empty before the machine has begun.
    std::string_view name;
    // Of the name, and of the path "Layer.Sub-machine.State".
    int32_t nameHash = 0;
    int32_t pathHash = 0;
    int layer = 0;
    // 1 is the end of the clip; loops count on. Without a clip a state is at its end at once.
    float normalizedTime = 0;
    // In seconds at the speed of the state.
    float length = 0;
    bool loops = false;

    bool Is(NameHash state) const { return state == nameHash || state == pathHash; }
};

// What designers attach to a state of a controller. Every animator has one object of its own for each state that it
// sits on, and keeps it over all visits. Its fields are described and written in the controller's file.
//
// A call may do anything with the animator or its object, also end them. What it throws is reported and ends it only.
class AnimatorBehaviour : public Target {
public:
    static void Describe(TypeDescription<AnimatorBehaviour> type);

private:
    friend Animator;

    // The animator begins and ceases to take part.
    virtual void OnEnabled(Animator &animator) {}
    virtual void OnDisabled(Animator &animator) {}

    // The state is current already.
    virtual void OnStateEntered(Animator &animator, const AnimatorStateInfo &state) {}
    // In every advance after the one that entered it, also in the one that leaves it.
    virtual void OnStateUpdated(Animator &animator, const AnimatorStateInfo &state) {}
    // For every time that it was entered, exactly once, unless the animator is destroyed. Without a fade the next state
    // is current already.
    virtual void OnStateExited(Animator &animator, const AnimatorStateInfo &state) {}
};

}

using namespace Hostside;
