#pragma once

#include "GameServices/async/AsyncOpHelper.h"

namespace gs::mvcc {

// For a player who signs in to an account that already has progress: reads the account's state from the backend, and
// tells the backend which of the two states to keep.
class SocialStateResolutionManager {
public:
    using Success = async::AsyncOpHelper::SuccessCallback;
    using Failure = async::AsyncOpHelper::FailureCallback;

    virtual ~SocialStateResolutionManager() = default;

    virtual void GetSocialStateContents(std::string_view socialId, Success success, Failure failure) = 0;
    virtual void SetSocialStateContents(std::string_view socialId, Success success, Failure failure) = 0;
    virtual void DisconnectSocialFromPlayer(std::string_view facebookIdTo, Success success, Failure failure) = 0;
    virtual void GetFacebookSocialIdOp(std::string_view clientId, Success success, Failure failure) = 0;
};

}
