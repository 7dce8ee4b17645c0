#pragma once

namespace Tarrowby {

// A source of rewards that lets the player into the baking challenge: the opt-in quest, or the video that he can watch
// instead of paying.
class IBakingOptInSource {
public:
    virtual ~IBakingOptInSource() = default;
};

}
