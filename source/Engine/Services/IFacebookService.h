#pragma once

#include "Foundation/Signal.h"
#include "Foundation/Value.h"

#include <optional>
#include <string>
#include <vector>

namespace Norvex {

enum class HTTPMethod : int32_t { GET, POST, DELETE };

// The player's account at the social network. Changes are sent as events (SocialNetworkEvents.h).
class IFacebookService {
public:
    struct Constants {
        static constexpr std::string_view GS_FB_IDENTIFIER = "fbAccessToken";
        static constexpr std::string_view LOGIN_BUTTON_REFERRER = "login_button";
        struct ErrorCodes {
            static constexpr int32_t EXPIRED_TOKEN = 190;
        };
    };
    // A link to post on somebody's feed. For empty fields, the network uses the data of the linked page.
    struct FeedPost {
        std::string toId;
        std::string link;
        std::string linkName = {};
        std::string linkCaption = {};
        std::string linkDescription = {};
        std::string picture = {};
        std::string mediaSource = {};
    };
    using Names = std::vector<std::string>;
    using Callback = Delegate<void(bool hasSucceeded)>;
    using ShareCallback = Delegate<void(bool isShared)>;
    // Called in any case, also if the request fails. The answer may have an "error", or be null.
    using AnswerCallback = Delegate<void(const Dictionary &answer)>;

    virtual ~IFacebookService() = default;

    // The player's id at the network; empty without a token.
    virtual std::optional<std::string> ID() const = 0;
    virtual bool LoggedIn() const = 0;
    virtual bool Initialized() const = 0;
    // The access token, which is a secret; empty if there is none.
    virtual std::string Token() const = 0;
    virtual Names Permissions() const = 0;

    // Without an override, these ask for the default permissions. Only LoginWithReadPermissions dispatches
    // LoginStartEvent and the like.
    virtual void LoginWithReadPermissions(Callback callback = {}, std::optional<Names> permissionOverride = {}) = 0;
    virtual void LoginWithPublishPermissions(Callback callback = {}, std::optional<Names> permissionOverride = {}) = 0;
    virtual void LogOut() = 0;
    // Revokes everything that the player has permitted.
    virtual void ExpireAccessToken(Callback callback = {}) = 0;

    // Sends a request to the network's API, such as "/me?fields=name".
    virtual void CallAPI(const std::string &query, HTTPMethod method, AnswerCallback callback) = 0;
    virtual void ExternalShare(const std::string &contentURL, AnswerCallback callback = {},
                               const std::string &contentTitle = {}, const std::string &contentDescription = {},
                               const std::string &photoURL = {}) = 0;
    // Invites friends who don't play yet.
    virtual void AppRequest(const std::string &message, AnswerCallback callback = {}) = 0;
    virtual void SetDataProcessingOptions(const Names &options) = 0;
    virtual void FeedShare(const FeedPost &post, ShareCallback callback) = 0;
};

}
