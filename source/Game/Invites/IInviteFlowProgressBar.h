#pragma once

namespace Tarrowby {

class IInviteFlowProgressBar {
public:
    virtual ~IInviteFlowProgressBar() = default;
    // Without it, its panel has more room. What is shown counts as seen, and full tiers are paid.
    virtual void SetShown(bool isShown) = 0;
};

}
