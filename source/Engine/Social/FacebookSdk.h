#pragma once

#include "Engine/Services/IFacebookService.h"
#include "Foundation/Types.h"

#include <memory>

// The social network's own library. The game asks IFacebookService wherever that will do.
namespace Norvex {

struct FacebookResult {
    // Empty where all went well.
    std::string Error;
    bool Cancelled = false;
    Dictionary ResultDictionary = nullptr;
    std::string RawResult;
};

// The native side. It is found by the name of its class, and calls back on the main thread.
class IFacebookSdk {
public:
    static constexpr std::string_view ClassName = "phone.SocialNetwork";
    using Callback = Delegate<void(const FacebookResult &result)>;
    using Names = std::vector<std::string>;

    struct AccessToken {
        // A secret.
        std::string TokenString;
        std::string UserId;
        Names Permissions;
    };
    // What is empty is left out.
    struct Link {
        std::string contentUrl, title, description, photoUrl;
    };
    struct Request {
        std::string message;
        std::string title = {};
        // Which friends are offered.
        Names filters = {};
    };

    virtual ~IFacebookSdk() = default;

    virtual bool IsInitialized() const = 0;
    virtual void Init(Action onComplete) = 0;
    virtual void SetAutoLogAppEventsEnabled(bool isEnabled) = 0;
    virtual void ActivateApp() = 0;
    virtual void SetDataProcessingOptions(const Names &options) = 0;

    // None while nobody is logged in.
    virtual std::optional<AccessToken> CurrentAccessToken() const = 0;
    virtual void LogInWithReadPermissions(const Names &permissions, Callback callback) = 0;
    virtual void LogInWithPublishPermissions(const Names &permissions, Callback callback) = 0;
    virtual void LogOut() = 0;

    virtual void API(const std::string &query, HTTPMethod method, Callback callback) = 0;
    virtual void ShareLink(const Link &link, Callback callback) = 0;
    virtual void FeedShare(const IFacebookService::FeedPost &post, Callback callback) = 0;
    virtual void AppRequest(const Request &request, Callback callback) = 0;
    // The link of the post that led to the app's installation; empty where none did.
    virtual void FetchDeferredAppLink(Delegate<void(const std::string &link)> callback) = 0;
};

struct FB {
    // The one of this process; none where the program has no native side.
    static std::shared_ptr<IFacebookSdk> &Sdk();
};

// The native side of the network's library for adverts.
class IAdSettingsPlugin {
public:
    static constexpr std::string_view ClassName = "com.facebook.ads.AdSettings";

    virtual ~IAdSettingsPlugin() = default;
    virtual void setDataProcessingOptions(const std::vector<std::string> &options) = 0;
};

struct AdSettings {
    // A failure is only logged.
    static void SetDataProcessingOptions(const std::vector<std::string> &options);
    static void Describe(TypeDescription<AdSettings> type);
};

}
