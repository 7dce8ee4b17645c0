#pragma once

#include "Foundation/Target.h"

#include <vector>

namespace Hostside {

// The tolerance for comparing times, in seconds, since sums of frame times come out a little too short or too long.
inline constexpr double closeEnough = 1e-5;

// The base class of things that are animated in every frame.
class Animated {
public:
    Animated() = default;
    // A copy is only animated once it is added itself.
    Animated(const Animated &) {}
    Animated &operator=(const Animated &) { return *this; }

protected:
    ~Animated() = default;

private:
    friend class AnimationLoop;
    virtual void Animate(float deltaTime) = 0;

    size_t place = 0;
};

// Animates its members in every frame, in the order in which they were added.
class AnimationLoop final : public Target {
public:
    static AnimationLoop &Current();
    AnimationLoop();

    // Adding a member again changes nothing, nor does removing a missing one. A member that comes too late for this
    // frame's animation still takes its first pose before the frame is drawn.
    void Add(Animated &animated);
    void Remove(Animated &animated);

private:
    void Run();
    void PoseLatecomers() { Animate(firstLatecomer, 0); }
    void Animate(size_t first, float deltaTime);
    bool Has(const Animated &animated) const;

    // Removed members are replaced by null until the next frame.
    std::vector<Animated *> members;
    bool hasGaps = false;
    size_t firstLatecomer = 0;
};

}

using namespace Hostside;
