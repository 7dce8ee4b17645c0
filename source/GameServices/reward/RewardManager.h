#pragma once

namespace gs::reward {

// Rewards that wait for the player on the backend.
class RewardManager {
public:
    virtual ~RewardManager() = default;
};

}
