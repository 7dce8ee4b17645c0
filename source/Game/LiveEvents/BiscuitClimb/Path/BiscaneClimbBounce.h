#pragma once

#include "Game/LiveEvents/BiscuitClimb/Path/BiscaneClimbStepPlatforms.h"

#include "Hostside/Animation/TweenSequence.h"

namespace Tarrowby {

// Makes a stone of the climb's path float.
class BiscaneClimbBiscaneBounce final : public Component {
public:
    // Moves the target down and up, and scales it. The target ends as it began.
    TweenSequence TweenLoop(RectTransform &target, bool shouldHover, bool shouldScale, int32_t loopAmount) const;
    static TweenSequence DummySequence() { return {}; }

    static void Describe(TypeDescription<BiscaneClimbBiscaneBounce> type);

private:
    float bounceDistance = 2;
    // Half a cycle lasts 1 / bounceSpeed seconds.
    float bounceSpeed = 2;
    float scaleAmount = 1.1f;
    float scaleSpeed = 0.5f;
};

// Lets all stones of a path float except the start.
class BiscaneClimbBounceBiscanesController final : public Component {
public:
    using Path = std::vector<Ref<IBiscaneClimbStepPlatform>>;

    void StartBounceBiscanes(const Path &path);
    // Stops this stone where it is.
    void StopBounce(int32_t index);
    // Stops all stones, and puts them back in their places.
    void StopBounceBiscanesRoutine();

    static void Describe(TypeDescription<BiscaneClimbBounceBiscanesController> type);

private:
    struct Floating {
        Ref<RectTransform> rect;
        Vector3 defaultPosition;
        Vector3 defaultScale;
        TweenSequence bounce;
    };

    Routine Begin();

    Ref<BiscaneClimbBiscaneBounce> biscaneBounce;
    bool shouldScale = false;

    // The stones, in the order of the path.
    std::vector<Floating> floating;
    Routine beginning;
};

}
