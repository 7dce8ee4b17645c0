#pragma once

#include "Foundation/Signal.h"

#include <memory>
#include <string>

namespace Hostside {
class Component;
}

// Sign-in services. The game uses them only to get a token that confirms who the player is.
namespace Norvex {

class IGoogleSignInListener {
public:
    virtual ~IGoogleSignInListener() = default;
    // Called on any thread.
    virtual void onLogin(const std::string &error, const std::string &userId, const std::string &idToken,
                         const std::string &serverAuthCode, const std::string &email,
                         const std::string &displayName) = 0;
};

// The native side of this sign-in, created by FindPlugin.
class IGoogleSignInPlugin {
public:
    static constexpr std::string_view ClassName = "com.kelvane.GoogleSignIn";

    virtual ~IGoogleSignInPlugin() = default;
    virtual bool initialize(const std::string &clientID) = 0;
    virtual void signIn(std::shared_ptr<IGoogleSignInListener> listener) = 0;
};

struct GoogleSignIn {
    struct UserInfo {
        bool DidSucceed() const { return Error.empty(); }
        // For logs: the tokens are left out.
        std::string ToString() const;

        std::string UserId, IdToken, AccessToken, ServerAuthCode, Email, DisplayName, Error;
    };

    static bool Initialize(const std::string &clientID);
    // Signs the player in. The answer goes only to the callback of the latest call, and only while its host exists.
    static void SignIn(Delegate<void(const UserInfo &)> callback, Hostside::Component &host);
};

// Every call fails in the next frame, since this platform doesn't have the service. A repeated call before that frame
// is ignored.
struct SignInWithApple {
    enum class UserDetectionStatus : int32_t { LikelyReal, Unknown, Unsupported };
    enum class LoginOptions : int32_t { IncludeName = 1, IncludeEmail, IncludeEmailAndName };
    enum class UserCredentialState : int32_t { Revoked, Authorized, NotFound };

    struct UserInfo {
        bool DidSucceed() const { return Error.empty() && !IdToken.empty(); }
        // For logs: the tokens are left out.
        std::string ToString() const;

        std::string UserId, Email, DisplayName, AuthCode, IdToken, Error;
        SignInWithApple::UserDetectionStatus UserDetectionStatus = SignInWithApple::UserDetectionStatus::LikelyReal;
    };
    using LoginCallback = Delegate<void(const UserInfo &)>;

    static void GetCredentialState(const std::string &userId, Delegate<void(UserCredentialState)> callback);
    static void QuickLogin(LoginCallback callback);
    static void Login(LoginOptions options, LoginCallback callback);
    static void ClearCredentials() {}
};

}
