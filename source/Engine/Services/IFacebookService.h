#pragma once

#include "Foundation/Signal.h"

#include <string>

namespace Norvex {

// The player's account with the social network.
class IFacebookService {
public:
    // A link for somebody's feed. What is left empty, the network takes from the linked page.
    struct FeedPost {
        std::string toId;
        std::string link;
        std::string linkName = {};
        std::string linkCaption = {};
        std::string linkDescription = {};
        std::string picture = {};
        std::string mediaSource = {};
    };
    using ShareCallback = Delegate<void(bool isShared)>;

    virtual ~IFacebookService() = default;

    virtual bool LoggedIn() const = 0;
    // With the usual permissions. The events of SocialNetworkEvents.h tell how it goes.
    virtual void LoginWithReadPermissions(Delegate<void(bool isLoggedIn)> callback = {}) = 0;
    virtual void FeedShare(const FeedPost &post, ShareCallback callback) = 0;
};

}
