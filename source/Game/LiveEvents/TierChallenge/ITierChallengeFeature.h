#pragma once

namespace Tarrowby {

// The event with levels of its own in several tiers.
class ITierChallengeFeature {
public:
    virtual ~ITierChallengeFeature() = default;
    // Its screen, which is loaded first if need be.
    virtual void Show() = 0;
};

}
