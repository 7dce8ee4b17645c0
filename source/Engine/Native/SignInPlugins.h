#pragma once

#include "Foundation/Signal.h"

#include <memory>
#include <string>

namespace Hostside {
class Component;
}

// The providers that vouch for a player with a token, and have no further part in the game.
namespace Norvex {

class IGoogleSignInListener {
public:
    virtual ~IGoogleSignInListener() = default;
    // From any thread.
    virtual void onLogin(const std::string &error, const std::string &userId, const std::string &idToken,
                         const std::string &serverAuthCode, const std::string &email,
                         const std::string &displayName) = 0;
};

// The native side. It is found by the name of its class.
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
        // Without the tokens.
        std::string ToString() const;

        std::string UserId, IdToken, AccessToken, ServerAuthCode, Email, DisplayName, Error;
    };

    static bool Initialize(const std::string &clientID);
    // The answer is waited for by a routine of the host, and goes to the latest callback.
    static void SignIn(Delegate<void(const UserInfo &)> callback, Hostside::Component &host);
};

// This platform has no such service: every call fails in the next frame. Until then another of its kind is dropped.
struct SignInWithApple {
    enum class UserDetectionStatus : int32_t { LikelyReal, Unknown, Unsupported };
    enum class LoginOptions : int32_t { IncludeName = 1, IncludeEmail, IncludeEmailAndName };
    enum class UserCredentialState : int32_t { Revoked, Authorized, NotFound };

    struct UserInfo {
        bool DidSucceed() const { return Error.empty() && !IdToken.empty(); }
        // Without the tokens.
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
