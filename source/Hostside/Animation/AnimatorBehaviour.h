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
    // The hashes of the name, and of the path "Layer.Sub-machine.State".
    int32_t nameHash = 0;
    int32_t pathHash = 0;
    int layer = 0;
    // The time as a part of the clip: 1 is its end, and the number keeps rising in a loop. A state without a clip is at
    // its end at once.
    float normalizedTime = 0;
    // The clip's length in seconds, at the speed of the state.
    float length = 0;
    bool loops = false;

    bool Is(NameHash state) const { return state == nameHash || state == pathHash; }
};

// Code that designers attach to a state in a controller's file, which also sets the described fields. Every animator
// has its own copy for each such state, and keeps it when it leaves the state.
//
// A callback may do anything, even destroy the animator or its object. An exception is reported and ends only this
// callback.
class AnimatorBehaviour : public Target {
public:
    static void Describe(TypeDescription<AnimatorBehaviour> type);

private:
    friend Animator;

    // Called when the animator begins to take part in the frames, and when it ceases to.
    virtual void OnEnabled(Animator &animator) {}
    virtual void OnDisabled(Animator &animator) {}

    // Called after the state has become the current one.
    virtual void OnStateEntered(Animator &animator, const AnimatorStateInfo &state) {}
    // Called in every advance after the one that entered the state, even in the one that leaves it.
    virtual void OnStateUpdated(Animator &animator, const AnimatorStateInfo &state) {}
    // Called exactly once for every time that the state was entered, unless the animator is destroyed. Without a fade,
    // the next state is already the current one by then.
    virtual void OnStateExited(Animator &animator, const AnimatorStateInfo &state) {}
};

}

using namespace Hostside;
