#pragma once

#include "Engine/Services/IFacebookService.h"
#include "Foundation/Types.h"

#include <memory>

// The social network's own library. The game uses IFacebookService wherever that is enough.
namespace Norvex {

struct FacebookResult {
    // Empty after a success.
    std::string Error;
    bool Cancelled = false;
    Dictionary ResultDictionary = nullptr;
    std::string RawResult;
};

// The native side of the library, created by FindPlugin. It calls back on the main thread.
class IFacebookSdk {
public:
    static constexpr std::string_view ClassName = "phone.SocialNetwork";
    using Callback = Delegate<void(const FacebookResult &result)>;
    using Names = std::vector<std::string>;

    struct AccessToken {
        // This is a secret.
        std::string TokenString;
        std::string UserId;
        Names Permissions;
    };
    // A link to share. Empty fields are left out.
    struct Link {
        std::string contentUrl, title, description, photoUrl;
    };
    struct Request {
        std::string message;
        std::string title = {};
        // Limit which friends the player can choose.
        Names filters = {};
    };

    virtual ~IFacebookSdk() = default;

    virtual bool IsInitialized() const = 0;
    virtual void Init(Action onComplete) = 0;
    virtual void SetAutoLogAppEventsEnabled(bool isEnabled) = 0;
    virtual void ActivateApp() = 0;
    virtual void SetDataProcessingOptions(const Names &options) = 0;

    // Empty while nobody is logged in.
    virtual std::optional<AccessToken> CurrentAccessToken() const = 0;
    virtual void LogInWithReadPermissions(const Names &permissions, Callback callback) = 0;
    virtual void LogInWithPublishPermissions(const Names &permissions, Callback callback) = 0;
    virtual void LogOut() = 0;

    virtual void API(const std::string &query, HTTPMethod method, Callback callback) = 0;
    virtual void ShareLink(const Link &link, Callback callback) = 0;
    virtual void FeedShare(const IFacebookService::FeedPost &post, Callback callback) = 0;
    virtual void AppRequest(const Request &request, Callback callback) = 0;
    // Passes the link of the post that led to the app's installation; empty if there was none.
    virtual void FetchDeferredAppLink(Delegate<void(const std::string &link)> callback) = 0;
};

struct FB {
    // The library's only object; null if the program has no native side.
    static std::shared_ptr<IFacebookSdk> &Sdk();
};

// The native side of the network's library for adverts, created by FindPlugin.
class IAdSettingsPlugin {
public:
    static constexpr std::string_view ClassName = "com.facebook.ads.AdSettings";

    virtual ~IAdSettingsPlugin() = default;
    virtual void setDataProcessingOptions(const std::vector<std::string> &options) = 0;
};

struct AdSettings {
    // An error is only logged.
    static void SetDataProcessingOptions(const std::vector<std::string> &options);
    static void Describe(TypeDescription<AdSettings> type);
};

}
