#pragma once

#include "Foundation/Signal.h"
#include "Foundation/Value.h"

#include <optional>
#include <string>
#include <vector>

namespace Norvex {

enum class HTTPMethod : int32_t { GET, POST, DELETE };

// The player's account with the social network. The events of SocialNetworkEvents.h tell what becomes of it.
class IFacebookService {
public:
    struct Constants {
        static constexpr std::string_view GS_FB_IDENTIFIER = "fbAccessToken";
        static constexpr std::string_view LOGIN_BUTTON_REFERRER = "login_button";
        struct ErrorCodes {
            static constexpr int32_t EXPIRED_TOKEN = 190;
        };
    };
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
    using Names = std::vector<std::string>;
    using Callback = Delegate<void(bool hasSucceeded)>;
    using ShareCallback = Delegate<void(bool isShared)>;
    // It is called whatever comes of the request. The answer may hold an "error", or be none.
    using AnswerCallback = Delegate<void(const Dictionary &answer)>;

    virtual ~IFacebookService() = default;

    // The network's id of the player; none without a token.
    virtual std::optional<std::string> ID() const = 0;
    virtual bool LoggedIn() const = 0;
    virtual bool Initialized() const = 0;
    // A secret. Empty where there is none.
    virtual std::string Token() const = 0;
    virtual Names Permissions() const = 0;

    // Without an override they ask for the usual permissions. Only the first sends events.
    virtual void LoginWithReadPermissions(Callback callback = {}, std::optional<Names> permissionOverride = {}) = 0;
    virtual void LoginWithPublishPermissions(Callback callback = {}, std::optional<Names> permissionOverride = {}) = 0;
    virtual void LogOut() = 0;
    // Takes back all that the player has permitted.
    virtual void ExpireAccessToken(Callback callback = {}) = 0;

    // A request to the network's graph, such as "/me?fields=name".
    virtual void CallAPI(const std::string &query, HTTPMethod method, AnswerCallback callback) = 0;
    virtual void ExternalShare(const std::string &contentURL, AnswerCallback callback = {},
                               const std::string &contentTitle = {}, const std::string &contentDescription = {},
                               const std::string &photoURL = {}) = 0;
    // To friends who don't play yet.
    virtual void AppRequest(const std::string &message, AnswerCallback callback = {}) = 0;
    virtual void SetDataProcessingOptions(const Names &options) = 0;
    virtual void FeedShare(const FeedPost &post, ShareCallback callback) = 0;
};

}
