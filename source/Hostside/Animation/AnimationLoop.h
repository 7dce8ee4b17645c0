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

    // Adding twice changes nothing; so does removing what isn't there. Who joins during the phase begins in the next
    // frame.
    void Add(Animated &animated);
    void Remove(Animated &animated);

private:
    void Run();
    bool Has(const Animated &animated) const;

    // Those that leave it leave a gap until the next frame.
    std::vector<Animated *> members;
    bool hasGaps = false;
};

}

using namespace Hostside;
