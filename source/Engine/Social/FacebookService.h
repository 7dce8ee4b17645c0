/*
 * Declares the working service and an inert one, both used through IFacebookService. The working
 * one stores nothing about the player: his id, token and permissions are read from the library at
 * each call, so they follow a login or log-out at once. Its own state is limited to
 * loginInProgress, which links the login methods with the error handling of CallAPI. The inert one
 * always appears logged out and uninitialized.
 */
#pragma once

#include "Engine/Social/FacebookSdk.h"

namespace Norvex {

class EventService;

// Passes the game's calls to the social network's library, and sends events on the bus for every step of a login.
class FacebookService final : public Target, public IFacebookService {
public:
    // The permissions requested by a login whose caller gives no override.
    struct FacebookPermissionsConfig {
        Names ReadPermissions;
        Names PublishPermissions;
    };

    // Starts the library, which may finish later. Initialized() can therefore still be false when
    // the constructor returns; InitializedEvent tells when it is ready.
    FacebookService(const FacebookPermissionsConfig &permissionsConfig, EventService &eventService);
    static void Describe(TypeDescription<FacebookService> type);

    std::optional<std::string> ID() const override;
    // True only for an id that is not empty after trimming; having a token is not enough.
    bool LoggedIn() const override { return !ID().value_or("").empty(); }
    bool Initialized() const override { return sdk->IsInitialized(); }
    std::string Token() const override { return CurrentToken().TokenString; }
    Names Permissions() const override { return CurrentToken().Permissions; }

    void LoginWithReadPermissions(Callback callback = {}, std::optional<Names> permissionOverride = {}) override;
    void LoginWithPublishPermissions(Callback callback = {}, std::optional<Names> permissionOverride = {}) override;
    void LogOut() override;
    void ExpireAccessToken(Callback callback = {}) override;

    void CallAPI(const std::string &query, HTTPMethod method, AnswerCallback callback) override;
    void ExternalShare(const std::string &contentURL, AnswerCallback callback = {},
                       const std::string &contentTitle = {}, const std::string &contentDescription = {},
                       const std::string &photoURL = {}) override;
    void AppRequest(const std::string &message, AnswerCallback callback = {}) override;
    void SetDataProcessingOptions(const Names &options) override;
    void FeedShare(const FeedPost &post, ShareCallback callback) override;

private:
    IFacebookSdk::AccessToken CurrentToken() const;
    void OnInitComplete();
    void OnReadLoginEnded(const FacebookResult &result, const Callback &callback);
    void OnGraphError(const FacebookResult &result);

    // A copy, so the object given to the constructor need not live on.
    const FacebookPermissionsConfig permissionsConfig;
    // Only a reference, so the bus must outlive this service.
    EventService &eventService;
    // A share of its own in the library object. It stays the same one even if the pointer behind
    // FB::Sdk() is replaced later.
    const std::shared_ptr<IFacebookSdk> sdk;
    // True from the start of a read or publish login until its result arrives.
    bool loginInProgress = false;
};

// For a program without the social network's library. Does nothing, and never calls back.
class InertFacebookService : public IFacebookService {
public:
    // Not empty although LoggedIn() is false, so an id alone is no sign of a login.
    std::optional<std::string> ID() const override { return "FAKE_FACEBOOK_ID"; }
    bool LoggedIn() const override { return false; }
    bool Initialized() const override { return false; }
    std::string Token() const override { return ""; }
    Names Permissions() const override;

    void LoginWithReadPermissions(Callback = {}, std::optional<Names> = {}) override {}
    void LoginWithPublishPermissions(Callback = {}, std::optional<Names> = {}) override {}
    void LogOut() override {}
    void ExpireAccessToken(Callback = {}) override {}
    void CallAPI(const std::string &, HTTPMethod, AnswerCallback) override {}
    void ExternalShare(const std::string &, AnswerCallback = {}, const std::string & = {}, const std::string & = {},
                       const std::string & = {}) override {}
    void AppRequest(const std::string &, AnswerCallback = {}) override {}
    void SetDataProcessingOptions(const Names &) override {}
    void FeedShare(const FeedPost &, ShareCallback) override {}
};

}
