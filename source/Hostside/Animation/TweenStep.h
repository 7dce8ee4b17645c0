#pragma once

#include "Foundation/Signal.h"
#include "Hostside/Animation/AnimatedMember.h"
#include "Hostside/Animation/Eases.h"
#include "Hostside/Scene/Transform.h"

#include <memory>
#include <vector>

namespace Hostside {

// The work of one tween. It keeps no state of a run, so any number of runs may share it.
class TweenAction {
public:
    explicit TweenAction(Component *target) : target(target), hasTarget(target != nullptr) {}
    virtual ~TweenAction() = default;

    // Returns the values that the tween starts from. Called when the tween begins.
    virtual Numbers Begin() const { return {}; }
    // Applies the value at `part` of the way from the start to the end. The ease is already applied to `part`.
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

    // Moves to a position in the world.
    static TweenStep Move(Transform *transform, const Vector3 &position, float duration);
    // Moves through all these points, from the transform's position at the beginning, in a smooth line and at an even
    // pace.
    static TweenStep MoveAlong(Transform *transform, std::vector<Vector3> points, float duration);
    // Moves to a position relative to the parent.
    static TweenStep MoveLocal(Transform *transform, const Vector3 &position, float duration);
    static TweenStep Scale(Transform *transform, const Vector3 &scale, float duration);
    // In degrees. Angles beyond 360 add whole turns.
    static TweenStep Rotate(Transform *transform, const Vector3 &degrees, float duration);
    // Changes any member that clips can animate: Change(image, "alpha", 0, 0.5f), Change(icon, "position.x", 3, 1).
    static TweenStep Change(Component *component, std::string_view member, float value, float duration);
    static TweenStep Change(Component *component, std::string_view member, const Color &value, float duration);
    static TweenStep Change(Component *component, std::string_view member, const Vector3 &value, float duration);
    // Calls the function with each number on the way.
    static TweenStep Number(float from, float to, float duration, Delegate<void(float)> set);

    // Moves to a position in a number of jumps. `power` is the height of each jump.
    static TweenStep Jump(Transform *transform, const Vector3 &position, float power, int jumps, float duration);
    static TweenStep JumpLocal(Transform *transform, const Vector3 &position, float power, int jumps, float duration);
    // Pushes "position", "rotation" or "scale" by the strength and lets it swing back; vibrato is the number of swings.
    // With an elasticity of 0 it never swings beyond the start.
    static TweenStep Punch(Transform *transform, std::string_view member, const Vector3 &strength, float duration,
                           int vibrato = 10, float elasticity = 1);
    // Shakes the member about its value, less and less. Each shake goes in the opposite direction, give or take the
    // randomness in degrees.
    static TweenStep Shake(Transform *transform, std::string_view member, const Vector3 &strength, float duration,
                           int vibrato = 10, float randomness = 90);

    TweenStep &SetEase(TweenEase newEase) {
        ease = std::move(newEase);
        return *this;
    }
    // Delays this step, but not those that are joined to it.
    TweenStep &SetDelay(float seconds) {
        delay = seconds;
        return *this;
    }
    // Runs the step `count` times. If `goesBack` is true, every second run goes backwards.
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
