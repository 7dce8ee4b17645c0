/*
 * Passes sign-in requests to the Google plugin and refuses those for Apple. A Google answer may
 * arrive on any thread, so the listener keeps it under a mutex, and a routine on the caller's host
 * polls once a frame until it can hand the answer to the stored callback. Apple requests never
 * reach a plugin: each fills a process-wide slot with a routine that delivers a fixed refusal in
 * the next frame. The slot also shows that a request is pending.
 */
#include "Engine/Native/SignInPlugins.h"

#include "Engine/Native/FindPlugin.h"
#include "Engine/Services/AsyncService.h"
#include "Engine/Services/Services.h"
#include "Foundation/Format.h"
#include "Foundation/ProcessState.h"
#include "Hostside/Frames/Console.h"
#include "Hostside/Scene/Component.h"

#include <mutex>

namespace Norvex {

namespace {

// Lets a log line tell whether a token arrived without containing the token itself.
const char *Presence(const std::string &secret) { return secret.empty() ? "absent" : "present"; }

// Stores the answer until the main thread fetches it.
class GoogleSignInListener final : public IGoogleSignInListener {
public:
    void onLogin(const std::string &error, const std::string &userId, const std::string &idToken,
                 const std::string &serverAuthCode, const std::string &email, const std::string &displayName) override {
        const std::lock_guard lock(mutex);
        // The values follow the declaration order of UserInfo's fields. All are strings, so a
        // wrong order would still compile. AccessToken stays empty because onLogin receives none.
        userInfo = {userId, idToken, "", serverAuthCode, email, displayName, error};
    }
    std::optional<GoogleSignIn::UserInfo> Take() {
        const std::lock_guard lock(mutex);
        // Empties the slot along with reading it, so one answer is delivered only once. Merely
        // moving from the optional would leave it engaged.
        return std::exchange(userInfo, std::nullopt);
    }

private:
    std::mutex mutex;
    std::optional<GoogleSignIn::UserInfo> userInfo;
};

struct OpenedGoogleSignIn {
    const std::shared_ptr<IGoogleSignInPlugin> plugin = FindPlugin<IGoogleSignInPlugin>();
    const std::shared_ptr<GoogleSignInListener> listener = std::make_shared<GoogleSignInListener>();
    Delegate<void(const GoogleSignIn::UserInfo &)> loginCompletedCallback;
};
constinit ProcessWide<OpenedGoogleSignIn> openedGoogleSignIn;

Routine DeliverGoogleSignIn() {
    std::optional<GoogleSignIn::UserInfo> userInfo;
    while (!(userInfo = openedGoogleSignIn.Get().listener->Take()))
        co_await NextFrame();
    // A copy, since the callback may sign in again.
    const auto callback = openedGoogleSignIn.Get().loginCompletedCallback;
    callback(*userInfo);
}

// Answers that are still to be delivered.
struct AppleAnswers {
    Routine login;
    Routine credentialState;
};
constinit ProcessWide<AppleAnswers> appleAnswers;

// Starts the answer only if the slot is free; otherwise it logs an error and the second callback
// is not called. `pending` must outlive the call, because the lambda refers to it a frame later.
// The callers pass fields of the process-wide appleAnswers.
void AnswerUnlessPending(Routine &pending, std::string_view operation, const Action &answer) {
    if (!pending.IsOver())
        return Console::Error(Format(
            "SignInWithApple.{0} was called before a previous invocation completed. Aborting 2nd call.", operation));
    pending = Services::Async()->OnNextFrame([&pending, answer] {
        // Frees the slot before answering, so that the callback can make the same request again.
        pending = nullptr;
        answer();
    });
}

// Login and QuickLogin share one slot, so calling one right after the other refuses the second.
// GetCredentialState has its own slot and doesn't block them.
void RefuseAppleLogin(std::string_view operation, const SignInWithApple::LoginCallback &callback) {
    const SignInWithApple::UserInfo refusal{
        .Error = Format("SignInWithApple.{0} is not available on this platform", operation),
        .UserDetectionStatus = SignInWithApple::UserDetectionStatus::Unsupported};
    AnswerUnlessPending(appleAnswers.Get().login, operation, [callback, refusal] { callback(refusal); });
}

}

std::string GoogleSignIn::UserInfo::ToString() const {
    if (!DidSucceed())
        return "Error: " + Error;
    return Format("UserId: {0}\nEmail: {1}\nDisplayName: {2}\nAccessToken: {3}\nIdToken: {4}\nServerAuthCode: {5}",
                  UserId, Email, DisplayName, Presence(AccessToken), Presence(IdToken), Presence(ServerAuthCode));
}

bool GoogleSignIn::Initialize(const std::string &clientID) {
    return Require(openedGoogleSignIn.Get().plugin, IGoogleSignInPlugin::ClassName).initialize(clientID);
}

void GoogleSignIn::SignIn(Delegate<void(const UserInfo &)> callback, Component &host) {
    OpenedGoogleSignIn &opened = openedGoogleSignIn.Get();
    IGoogleSignInPlugin &plugin = Require(opened.plugin, IGoogleSignInPlugin::ClassName);
    // The order matters: the callback is stored and the old answer dropped before signIn, since
    // the plugin may answer at once from another thread. Dropping later could discard the new
    // answer.
    opened.loginCompletedCallback = std::move(callback);
    // Drops the answer to an earlier sign-in whose host was destroyed before the delivery.
    opened.listener->Take();
    host.StartRoutine(DeliverGoogleSignIn());
    plugin.signIn(opened.listener);
}

std::string SignInWithApple::UserInfo::ToString() const {
    // Indexed by the enum's value, so the names must keep the order of UserDetectionStatus, and a
    // new enumerator needs a name here.
    constexpr std::string_view statuses[] = {"LikelyReal", "Unknown", "Unsupported"};
    return Format("Error: {0}\nUserId: {1}\nEmail: {2}\nDisplayName: {3}\nUserDetectionStatus: {4}\nIdToken: {5}\n"
                  "AuthCode: {6}",
                  Error, UserId, Email, DisplayName, statuses[size_t(UserDetectionStatus)], Presence(IdToken),
                  Presence(AuthCode));
}

void SignInWithApple::GetCredentialState(const std::string &, Delegate<void(UserCredentialState)> callback) {
    AnswerUnlessPending(appleAnswers.Get().credentialState, "GetCredentialState",
                        [callback] { callback(UserCredentialState::NotFound); });
}

void SignInWithApple::QuickLogin(LoginCallback callback) { RefuseAppleLogin("QuickLogin", callback); }

void SignInWithApple::Login(LoginOptions, LoginCallback callback) { RefuseAppleLogin("Login", callback); }

}
