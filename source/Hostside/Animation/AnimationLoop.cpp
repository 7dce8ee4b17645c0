/*
 * Keeps a list of animated objects and runs it twice a frame: fully in the Animate phase, then
 * with zero time in the Destroy phase for those added since.
 */
#include "Hostside/Animation/AnimationLoop.h"

#include "Foundation/ProcessState.h"
#include "Hostside/Frames/Console.h"
#include "Hostside/Frames/FrameLoop.h"

namespace Hostside {

static constinit ProcessWide<AnimationLoop> theLoop;

AnimationLoop &AnimationLoop::Current() { return theLoop.Get(); }

AnimationLoop::AnimationLoop() {
    FrameLoop::Current().AddStep(FramePhase::Animate, Delegate(this, &AnimationLoop::Run));
    FrameLoop::Current().AddStep(FramePhase::Destroy, Delegate(this, &AnimationLoop::PoseLatecomers));
}

void AnimationLoop::Add(Animated &animated) {
    if (Has(animated))
        return;
    animated.place = members.size();
    members.push_back(&animated);
}

void AnimationLoop::Remove(Animated &animated) {
    if (!Has(animated))
        return;
    // Erasing here would shift later members under a running loop and make their places wrong.
    members[animated.place] = nullptr;
    hasGaps = true;
}

bool AnimationLoop::Has(const Animated &animated) const {
    // The place alone proves nothing: it starts as 0 and goes stale after removal, so the pointer
    // must match too.
    return animated.place < members.size() && members[animated.place] == &animated;
}

void AnimationLoop::Run() {
    if (std::exchange(hasGaps, false)) {
        std::erase(members, nullptr);
        // With A, null, C, erasing moves C from place 2 to 1.
        for (size_t i = 0; i < members.size(); ++i)
            members[i]->place = i;
    }
    firstLatecomer = members.size();
    Animate(0, FrameTime::Delta());
}

void AnimationLoop::Animate(size_t first, float deltaTime) {
    // The count is fixed up front, so members added by a callback wait for PoseLatecomers. Indices
    // survive the vector's reallocation.
    for (size_t i = first, count = members.size(); i < count; ++i) {
        try {
            if (members[i])
                members[i]->Animate(deltaTime);
        } catch (...) {
            Console::Exception(std::current_exception());
        }
    }
}

}
