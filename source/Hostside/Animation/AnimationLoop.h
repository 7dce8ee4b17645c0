#pragma once

#include "Foundation/Target.h"

#include <vector>

namespace Hostside {

// Sums of frame times come out a little too short or too long, by less than this many seconds.
inline constexpr double closeEnough = 1e-5;

// Something that goes on by itself in every frame's phase of animation.
class Animated {
public:
    Animated() = default;
    // A copy takes part only once it is added itself.
    Animated(const Animated &) {}
    Animated &operator=(const Animated &) { return *this; }

protected:
    ~Animated() = default;

private:
    friend class AnimationLoop;
    virtual void Animate(float deltaTime) = 0;

    size_t place = 0;
};

// Lets everything animated go on, in the order in which it was added.
class AnimationLoop final : public Target {
public:
    static AnimationLoop &Current();
    AnimationLoop();

    // Adding twice changes nothing; so does removing what isn't there. Who joins too late for the phase is still put
    // into its first pose before the frame is drawn, and goes on in the next one.
    void Add(Animated &animated);
    void Remove(Animated &animated);

private:
    void Run();
    void PoseLatecomers() { Animate(firstLatecomer, 0); }
    void Animate(size_t first, float deltaTime);
    bool Has(const Animated &animated) const;

    // Those that leave it leave a gap until the next frame.
    std::vector<Animated *> members;
    bool hasGaps = false;
    size_t firstLatecomer = 0;
};

}

using namespace Hostside;
