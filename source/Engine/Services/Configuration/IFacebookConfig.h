#pragma once

namespace Norvex {

struct RewardModel;

class IFacebookConfig {
public:
    virtual ~IFacebookConfig() = default;
    // The reward for the first connection to the social network. May be null.
    virtual const RewardModel *ConnectionReward() const = 0;
};

class IFacebookLoginConfig {
public:
    virtual ~IFacebookLoginConfig() = default;
    // Whether a player whose login has expired is asked to log in again at once.
    virtual bool RenewsExpiredLogin() const = 0;
};

}
