#pragma once

namespace Norvex {

struct RewardModel;

class IFacebookConfig {
public:
    virtual ~IFacebookConfig() = default;
    // For the first connection to the social network. May be none.
    virtual const RewardModel *ConnectionReward() const = 0;
};

}
