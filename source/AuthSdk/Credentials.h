#pragma once

#include "AuthSdk/PlayerInfo.h"

// What a player signs in with, and the results.
namespace Kelvane::AuthSdk {

enum class AccountType : int32_t {
    Guest,
    Facebook,
    Apple,
    GooglePlay,
    Cognito,
    PlayFab,
    GoogleSignIn,
    AppleGameCenter
};

struct AccountTypeExtension {
    // Throws an ArgumentError for a value that the enumeration doesn't have.
    static std::string_view Path(AccountType type);
};

// A kind of account, for requests and for analytics.
struct Provider {
    // The name in analytics. If null, nothing is reported.
    const char *name;
    // The part of the address between "auth" and the operation.
    std::string_view path;
    std::string_view subPath = {};
};

namespace Providers {
inline constexpr Provider FacebookClassic{"Facebook", "facebook", "classic"};
inline constexpr Provider FacebookInstant{"Facebook", "facebook", "instant"};
inline constexpr Provider FacebookLimited{"Facebook", "facebook", "limited"};
inline constexpr Provider GooglePlay{"GooglePlay", "googlePlay"};
inline constexpr Provider Apple{"Apple", "apple"};
inline constexpr Provider Guest{"Guest", "guest"};
inline constexpr Provider Cognito{"Cognito", "cognito"};
inline constexpr Provider PlayFab{"PlayFab", "playfab"};
inline constexpr Provider GoogleSignIn{"GoogleSignIn", "googleSignIn"};
inline constexpr Provider Ostrel{nullptr, "ostrel"};
inline constexpr Provider AppleGameCenter{"AppleGameCenter", "appleGameCenter"};
}

// The body of a request about one provider's account.
class ProviderRecord {
public:
    virtual ~ProviderRecord() = default;

    std::optional<std::string> IdentityProvider() const;
    std::vector<std::string> Path() const;
    // A member of the body by its name; empty if it is not a text.
    std::string Member(std::string_view name) const { return TextIn(members, name); }
    // Returns the request's body as JSON. It may hold secrets.
    std::string ToString() const;

protected:
    ProviderRecord(const Provider &provider, Dictionary members) : members(std::move(members)), provider(provider) {}

    const Dictionary members;

private:
    const Provider &provider;
};

// A provider's proof that the account is the player's.
class AuthCredentials : public ProviderRecord {
public:
    // Invalid credentials are not sent.
    virtual bool Validate() const { return true; }

    // Whether linking the account takes it away from another player who has it.
    std::optional<bool> Force() const;
    void SetForce(bool force) { members.Set("force", force); }

protected:
    using ProviderRecord::ProviderRecord;
};
using CredentialsPtr = std::shared_ptr<AuthCredentials>;

struct FacebookClassicCredentials final : AuthCredentials {
    FacebookClassicCredentials(std::string_view accessToken, std::string_view facebookId)
        : AuthCredentials(Providers::FacebookClassic, {{"accessToken", accessToken}, {"facebookId", facebookId}}) {}
};
struct FacebookInstantCredentials final : AuthCredentials {
    FacebookInstantCredentials(std::string_view signedRequest, std::string_view facebookId)
        : AuthCredentials(Providers::FacebookInstant, {{"signedRequest", signedRequest}, {"facebookId", facebookId}}) {}
};
struct FacebookLimitedLoginCredentials final : AuthCredentials {
    FacebookLimitedLoginCredentials(std::string_view accessToken, std::string_view facebookId)
        : AuthCredentials(Providers::FacebookLimited, {{"accessToken", accessToken}, {"facebookId", facebookId}}) {}
};
struct GooglePlayCredentials final : AuthCredentials {
    explicit GooglePlayCredentials(std::string_view authCode)
        : AuthCredentials(Providers::GooglePlay, {{"authCode", authCode}}) {}
};
struct AppleCredentials final : AuthCredentials {
    explicit AppleCredentials(std::string_view identityToken)
        : AuthCredentials(Providers::Apple, {{"identityToken", identityToken}}) {}
};
struct CognitoCredentials final : AuthCredentials {
    explicit CognitoCredentials(std::string_view identityToken)
        : AuthCredentials(Providers::Cognito, {{"identityToken", identityToken}}) {}
};
struct PlayFabCredentials final : AuthCredentials {
    PlayFabCredentials(std::string_view titleId, std::string_view entityToken)
        : AuthCredentials(Providers::PlayFab, {{"titleId", titleId}, {"entityToken", entityToken}}) {}
};
struct GoogleSignInCredentials final : AuthCredentials {
    explicit GoogleSignInCredentials(std::string_view idToken)
        : AuthCredentials(Providers::GoogleSignIn, {{"idToken", idToken}}) {}
    // Whether the token is readable and has not expired.
    bool Validate() const override;
};
struct AppleGameCenterCredentials final : AuthCredentials {
    AppleGameCenterCredentials(std::string_view gamePlayerId, std::string_view publicKeyUrl, std::string_view signature,
                               std::string_view salt, uint64_t timestamp, std::string_view teamPlayerId,
                               std::string_view bundleIdentifier);
};

// An id of this device, which the account client fills in and signs by itself.
class DeviceCredentials : public AuthCredentials {
public:
    std::string DeviceId() const { return Member("deviceId"); }
    void SetDeviceId(std::string_view id) { members.Set("deviceId", id); }
    std::string Credential() const { return Member("credential"); }
    void SetCredential(std::string_view hmac) { members.Set("credential", hmac); }

protected:
    explicit DeviceCredentials(const Provider &provider)
        : AuthCredentials(provider, {{"deviceId", Value()}, {"credential", Value()}}) {}
};
struct GuestCredentials final : DeviceCredentials {
    GuestCredentials() : DeviceCredentials(Providers::Guest) {}
};
struct OstrelCredentials final : DeviceCredentials {
    OstrelCredentials() : DeviceCredentials(Providers::Ostrel) {}
};

// Names a linked account without any proof, to unlink it.
class AuthIdentity : public ProviderRecord {
public:
    std::string AccountId() const { return Member("accountId"); }
    void SetAccountId(std::string_view id) { members.Set("accountId", id); }

protected:
    AuthIdentity(const Provider &provider, std::string_view accountId)
        : ProviderRecord(provider, {{"accountId", accountId}}) {}
};
using IdentityPtr = std::shared_ptr<const AuthIdentity>;

template <const Provider &issuer>
struct IdentityOf final : AuthIdentity {
    explicit IdentityOf(std::string_view accountId) : AuthIdentity(issuer, accountId) {}
};
using FacebookClassicIdentity = IdentityOf<Providers::FacebookClassic>;
using FacebookInstantIdentity = IdentityOf<Providers::FacebookInstant>;
using GooglePlayIdentity = IdentityOf<Providers::GooglePlay>;
using AppleIdentity = IdentityOf<Providers::Apple>;
using GuestIdentity = IdentityOf<Providers::Guest>;
using CognitoIdentity = IdentityOf<Providers::Cognito>;
using PlayFabIdentity = IdentityOf<Providers::PlayFab>;
using GoogleSignInIdentity = IdentityOf<Providers::GoogleSignIn>;
using OstrelIdentity = IdentityOf<Providers::Ostrel>;
using AppleGameCenterIdentity = IdentityOf<Providers::AppleGameCenter>;

// How a login ended. LoginResult only has a player if the answer had a new token.
enum class LoginResultStatus : int32_t { Success, InvalidCredentials };
struct LoginResult {
    LoginResultStatus Status = LoginResultStatus::Success;
    PlayerInfoPtr PlayerInfo;
};

enum class LinkResultStatus : int32_t { Success, AccountLinkedToAnotherPlayer, InvalidCredentials };
struct LinkResult {
    LinkResultStatus Status = LinkResultStatus::Success;
    std::optional<std::string> ConflictingPlayerId;
    PlayerInfoPtr PlayerInfo;
};

enum class UnlinkResultStatus : int32_t { Success, InvalidCredentials, LastAccount };
struct UnlinkResult {
    UnlinkResultStatus Status = UnlinkResultStatus::Success;
    PlayerInfoPtr PlayerInfo;
};

enum class LogoutResultStatus : int32_t { Success };
struct LogoutResult {
    LogoutResultStatus Status = LogoutResultStatus::Success;
};

}
