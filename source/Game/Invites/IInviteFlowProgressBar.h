#pragma once

namespace Tarrowby {

class IInviteFlowProgressBar {
public:
    virtual ~IInviteFlowProgressBar() = default;
    // Hiding the bar gives its panel more room. Showing it marks the progress as seen, and gives the player the rewards
    // of full tiers.
    virtual void SetShown(bool isShown) = 0;
};

}
