#pragma once

#include "Foundation/Signal.h"
#include "Hostside/Animation/AnimatedMember.h"
#include "Hostside/Animation/Eases.h"
#include "Hostside/Scene/Transform.h"

#include <memory>
#include <vector>

namespace Hostside {

// What one tween does. It keeps nothing of a run, so any number of them may share it.
class TweenAction {
public:
    explicit TweenAction(Component *target) : target(target), hasTarget(target != nullptr) {}
    virtual ~TweenAction() = default;

    // How things are when its turn comes.
    virtual Numbers Begin() const { return {}; }
    // The part of the way from there, already eased.
    virtual void Apply(const Numbers &from, float part) const = 0;

    bool HasTarget() const { return hasTarget; }
    Component *Target() const { return target.Get(); }

private:
    const Ref<Component> target;
    const bool hasTarget;
};

// One movement for a TweenSequence: what changes, to which value, in how many seconds.
class TweenStep {
public:
    TweenStep(float duration, std::unique_ptr<TweenAction> action, TweenEase ease = {});

    // In the world.
    static TweenStep Move(Transform *transform, const Vector3 &position, float duration);
    // From where it is then through all these points, in a smooth line and at an even pace.
    static TweenStep MoveAlong(Transform *transform, std::vector<Vector3> points, float duration);
    // Relative to the parent.
    static TweenStep MoveLocal(Transform *transform, const Vector3 &position, float duration);
    static TweenStep Scale(Transform *transform, const Vector3 &scale, float duration);
    // In degrees; whole turns count.
    static TweenStep Rotate(Transform *transform, const Vector3 &degrees, float duration);
    // Any member that clips can animate: Change(image, "alpha", 0, 0.5f), Change(icon, "position.x", 3, 1).
    static TweenStep Change(Component *component, std::string_view member, float value, float duration);
    static TweenStep Change(Component *component, std::string_view member, const Color &value, float duration);
    static TweenStep Change(Component *component, std::string_view member, const Vector3 &value, float duration);
    // Calls the function with the numbers on the way.
    static TweenStep Number(float from, float to, float duration, Delegate<void(float)> set);

    // To a place in so many leaps of this height.
    static TweenStep Jump(Transform *transform, const Vector3 &position, float power, int jumps, float duration);
    static TweenStep JumpLocal(Transform *transform, const Vector3 &position, float power, int jumps, float duration);
    // Pushes "position", "rotation" or "scale" by the strength and lets it swing back, so many times. An elasticity of
    // 0 never swings beyond the start.
    static TweenStep Punch(Transform *transform, std::string_view member, const Vector3 &strength, float duration,
                           int vibrato = 10, float elasticity = 1);
    // Shakes it about its place, less and less. The randomness is in degrees around the opposite direction.
    static TweenStep Shake(Transform *transform, std::string_view member, const Vector3 &strength, float duration,
                           int vibrato = 10, float randomness = 90);

    TweenStep &SetEase(TweenEase newEase) {
        ease = std::move(newEase);
        return *this;
    }
    // Waits first, without holding back what follows its start.
    TweenStep &SetDelay(float seconds) {
        delay = seconds;
        return *this;
    }
    // Goes the way so many times; back and forth if it goes back.
    TweenStep &SetLoops(int count, bool goesBack = false);

private:
    friend class TweenRun;

    float delay = 0;
    float duration;
    int loops = 1;
    bool goesBack = false;
    TweenEase ease;
    std::shared_ptr<const TweenAction> action;
};

}

using namespace Hostside;
