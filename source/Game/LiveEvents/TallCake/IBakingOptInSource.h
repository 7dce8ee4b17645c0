#pragma once

namespace Tarrowby {

// Gives the player a place in the baking challenge: its opt-in quest, and the advert that stands for it.
class IBakingOptInSource {
public:
    virtual ~IBakingOptInSource() = default;
};

}
