/*
 * Carries out the game's login, query and sharing calls on the object that FB::Sdk() returns, and
 * turns its results into bus events, log lines and simpler callbacks. The constructor starts the
 * library if needed, and OnInitComplete announces that it is ready. A read login ends in
 * OnReadLoginEnded, which sends an event before it answers the caller; a publish login only
 * answers the caller. Errors of queries pass through OnGraphError, which may begin a new read
 * login, and loginInProgress keeps it from doing so while a login is running.
 */
#include "Engine/Social/FacebookService.h"

#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/Configuration/IFacebookConfig.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/CaughtExceptionLogger.h"
#include "Engine/Services/Services.h"
#include "Engine/Services/SocialNetworkEvents.h"
#include "Foundation/Describe.h"
#include "Foundation/Lenient.h"
#include "Foundation/Text.h"
#include "Hostside/Device/Platform.h"

namespace Norvex {

namespace {

constexpr std::string_view SHARE_RESULT_KEY = "code";
constexpr int64_t USER_CANCELLED_CODE = 4201;

void LogOfNetwork(LogLevel level, std::string_view message) {
    Services::GetLogger<FacebookService>().Log(level, message);
}

// A cancelled action can come with an empty Error, so both fields have to be checked.
bool HasWorked(const FacebookResult &result) { return result.Error.empty() && !result.Cancelled; }

}

FacebookService::FacebookService(const FacebookPermissionsConfig &permissionsConfig, EventService &eventService)
    : permissionsConfig(permissionsConfig), eventService(eventService), sdk(FB::Sdk()) {
    // If the library is already running, there is no Init call to wait for, and the completion
    // step runs directly. Require throws on a null pointer, which is why the other methods use sdk
    // without a check.
    if (Require(sdk, "social network").IsInitialized())
        OnInitComplete();
    else
        sdk->Init(Delegate(this, &FacebookService::OnInitComplete));
}

void FacebookService::OnInitComplete() {
    // Init reports completion without saying whether it succeeded, so the state is asked once
    // more. After a failure no InitializedEvent is sent.
    if (!sdk->IsInitialized())
        return LogOfNetwork(LogLevel::Warn, "Failed to initialize the Facebook SDK");
    sdk->SetAutoLogAppEventsEnabled(false);
    if (!Hostside::Platform::IsEditor)
        sdk->ActivateApp();
    eventService.Dispatch<InitializedEvent>();
}

// --- Login ---

IFacebookSdk::AccessToken FacebookService::CurrentToken() const {
    // While nobody is logged in this is a default token, so Token() gives an empty text and
    // Permissions() an empty list instead of failing.
    return sdk->CurrentAccessToken().value_or(IFacebookSdk::AccessToken());
}

// Gives nullopt without a token, but an empty text if the token's UserId is blank. LoggedIn()
// treats both as logged out.
std::optional<std::string> FacebookService::ID() const {
    const std::optional<IFacebookSdk::AccessToken> token = sdk->CurrentAccessToken();
    return token ? std::optional<std::string>(Trim(token->UserId)) : std::nullopt;
}

void FacebookService::LoginWithReadPermissions(Callback callback, std::optional<Names> permissionOverride) {
    // Set before the start event goes out, so a query that fails in one of its handlers can't make
    // OnGraphError begin a second login.
    loginInProgress = true;
    LoginStartEvent start;
    start.SocialReferrer = Constants::LOGIN_BUTTON_REFERRER;
    eventService.Dispatch(start);
    sdk->LogInWithReadPermissions(
        permissionOverride.value_or(permissionsConfig.ReadPermissions),
        {this, [this, callback](const FacebookResult &result) { OnReadLoginEnded(result, callback); }});
}

// Success is judged by the token that the library holds now, not by the result. If a player who
// still has a token cancels the dialog, this counts as a success. The event is sent before the
// callback runs, so its handlers act first.
void FacebookService::OnReadLoginEnded(const FacebookResult &result, const Callback &callback) {
    // Cleared before the events are sent, so that their handlers may already cause a new login.
    loginInProgress = false;
    if (LoggedIn()) {
        LoginSuccessEvent success;
        // LoggedIn() has just shown that ID() holds a value, and the dereference relies on that.
        success.ID = *ID();
        eventService.Dispatch(success);
    } else {
        LogOfNetwork(LogLevel::Debug,
                     "Login Failed: " + (result.Cancelled ? "Canceled" : result.Error) + " -> " + result.RawResult);
        LoginFailureEvent failure;
        failure.Error = result.Error;
        failure.Cancelled = result.Cancelled;
        failure.ResultDictionary = result.ResultDictionary;
        failure.RawResult = result.RawResult;
        failure.Callback = callback;
        eventService.Dispatch(failure);
    }
    // Asked again rather than remembered, so the caller also sees a log-out made by a handler of
    // the event.
    callback(LoggedIn());
}

void FacebookService::LoginWithPublishPermissions(Callback callback, std::optional<Names> permissionOverride) {
    loginInProgress = true;
    // Judged by the result, unlike a read login: a token left from an earlier login would say
    // nothing about the permissions asked for now.
    const auto onEnded = [this, callback](const FacebookResult &result) {
        loginInProgress = false;
        callback(HasWorked(result));
    };
    sdk->LogInWithPublishPermissions(permissionOverride.value_or(permissionsConfig.PublishPermissions),
                                     {this, onEnded});
}

void FacebookService::LogOut() {
    sdk->LogOut();
    eventService.Dispatch<LogoutEvent>();
    LogOfNetwork(LogLevel::Error, "LogOut");
}

// The callback gets true if the answer has a "success" key, and false for a null answer. As the
// request goes through CallAPI, an error reaches OnGraphError first.
void FacebookService::ExpireAccessToken(Callback callback) {
    CallAPI("/me/permissions", HTTPMethod::DELETE,
            [callback](const Dictionary &answer) { callback(answer && answer.Has("success")); });
}

// --- Requests ---

void FacebookService::CallAPI(const std::string &query, HTTPMethod method, AnswerCallback callback) {
    const auto onAnswer = [this, callback](const FacebookResult &result) {
        // OnGraphError sends events and reads the configuration, and either may throw. The
        // exception is logged here so that the caller still gets its answer, which may be null or
        // describe the error.
        try {
            if (!result.Cancelled && !result.Error.empty())
                OnGraphError(result);
        } catch (...) {
            CaughtExceptionLogger::Error<FacebookService>();
        }
        callback(result.ResultDictionary);
    };
    sdk->API(query, method, {this, onAnswer});
}

// Looks for an answer such as {"error": {"type": "OAuthException"}}. Without an "error" dictionary
// the error text is only logged; with an error of another type nothing happens here, and the
// caller finds it in the answer.
void FacebookService::OnGraphError(const FacebookResult &result) {
    const Value error = ValueAt(result.ResultDictionary, "error");
    if (!error.IsDictionary())
        return LogOfNetwork(LogLevel::Warn, result.Error);
    if (ValueAt(error.AsDictionary(), "type") != Value("OAuthException"))
        return;
    // Sent before the settings are checked, so listeners learn of the expired token even if no
    // login follows.
    eventService.Dispatch<TokenExpiredEvent>();
    const ConfigService &configuration = *Services::Config();
    const auto *config = configuration.CurrentConfig() ? configuration.Get<IFacebookLoginConfig>() : nullptr;
    // If three queries fail with the same expired token, the first starts a login and sets
    // loginInProgress, and the other two stop here until it ends. The failed queries are not
    // repeated.
    if (!loginInProgress && config && config->RenewsExpiredLogin())
        LoginWithReadPermissions();
}

void FacebookService::ExternalShare(const std::string &contentURL, AnswerCallback callback,
                                    const std::string &contentTitle, const std::string &contentDescription,
                                    const std::string &photoURL) {
    const auto onAnswer = [callback](const FacebookResult &result) {
        const Value code = ValueAt(result.ResultDictionary, SHARE_RESULT_KEY);
        // A cancelled share can arrive as an error, too: an Error with code 4201 is logged as a
        // cancellation, with any other code as an error. The caller gets the dictionary either
        // way.
        if (result.Cancelled || (!result.Error.empty() && code == Value(USER_CANCELLED_CODE)))
            LogOfNetwork(LogLevel::Warn, "FB External share request cancelled");
        else if (!result.Error.empty())
            LogOfNetwork(LogLevel::Error, "FB External share request had an error: " + result.Error);
        callback(result.ResultDictionary);
    };
    sdk->ShareLink({contentURL, contentTitle, contentDescription, photoURL}, onAnswer);
}

void FacebookService::AppRequest(const std::string &message, AnswerCallback callback) {
    sdk->AppRequest({.message = message, .filters = {"app_non_users"}}, [callback](const FacebookResult &result) {
        if (result.Cancelled)
            LogOfNetwork(LogLevel::Warn, "FB App Request cancelled");
        else if (!result.Error.empty())
            LogOfNetwork(LogLevel::Warn, "FB App Request had an error: " + result.Error);
        callback(result.ResultDictionary);
    });
}

void FacebookService::FeedShare(const FeedPost &post, ShareCallback callback) {
    sdk->FeedShare(post, [callback](const FacebookResult &result) { callback(HasWorked(result)); });
}

void FacebookService::SetDataProcessingOptions(const Names &options) {
    sdk->SetDataProcessingOptions(options);
    // The adverts library has a native side of its own, so it must be told separately.
    AdSettings::SetDataProcessingOptions(options);
}

void FacebookService::Describe(TypeDescription<FacebookService> type) {
    type.Interface<IFacebookService>().Constructor<const FacebookPermissionsConfig &, EventService &>().Mark(
        ServiceConfigurationAttribute::Of<FacebookPermissionsConfig>());
}
DESCRIBED_TYPE(FacebookService, "Norvex.FacebookService")

IFacebookService::Names InertFacebookService::Permissions() const {
    // Unlike the other methods of this class, which do nothing or return fixed values, this one
    // throws. Callers that may meet the inert service should ask LoggedIn() first.
    throw NotImplementedError("The inert social network has no permissions");
}

}
