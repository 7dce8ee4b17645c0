#pragma once

#include "GameServices/async/ErrorFamily.h"

namespace gs::id {

enum class IdentityErrorCode : int32_t {
    ALREADY_AUTHORIZED = 1,
    NOT_PENDING,
    NOT_AUTHORIZED,
    NO_ACTIVE_ACCOUNT,
    IS_ACTIVE,
    ACCOUNT_BLACKLISTED,
    INVALID_AUTH_CODE,
    TOO_MANY_AUTH_REQUESTS,
    INVALID_EMAIL_FORMAT,
    EMAIL_SEND,
    CLIENT_DATABASE,
    THIRD_PARTY_AUTHENTICATION,
    THIRD_PARTY_AUTH_SERVICE_NOT_SUPPORTED,
};

// An error with an IdentityErrorCode.
class AsyncOpIdentityError : public APIError {
public:
    explicit AsyncOpIdentityError(IdentityErrorCode code);
    AsyncOpIdentityError(IdentityErrorCode code, std::string message) : APIError(int32_t(code), std::move(message)) {}
    static async::APIErrorPtr MapErrorCode(const async::AsyncOpError &error);
};
using AlreadyAuthorizedError = async::ErrorOf<AsyncOpIdentityError, IdentityErrorCode::ALREADY_AUTHORIZED>;
using NotPendingError = async::ErrorOf<AsyncOpIdentityError, IdentityErrorCode::NOT_PENDING>;
using NotAuthorizedError = async::ErrorOf<AsyncOpIdentityError, IdentityErrorCode::NOT_AUTHORIZED>;
using NoActiveAccountError = async::ErrorOf<AsyncOpIdentityError, IdentityErrorCode::NO_ACTIVE_ACCOUNT>;
using IsActiveError = async::ErrorOf<AsyncOpIdentityError, IdentityErrorCode::IS_ACTIVE>;
using AccountBlacklistedError = async::ErrorOf<AsyncOpIdentityError, IdentityErrorCode::ACCOUNT_BLACKLISTED>;
using InvalidAuthCodeError = async::ErrorOf<AsyncOpIdentityError, IdentityErrorCode::INVALID_AUTH_CODE>;
using TooManyAuthRequestsError = async::ErrorOf<AsyncOpIdentityError, IdentityErrorCode::TOO_MANY_AUTH_REQUESTS>;
using InvalidEmailFormatError = async::ErrorOf<AsyncOpIdentityError, IdentityErrorCode::INVALID_EMAIL_FORMAT>;
using EmailSendError = async::ErrorOf<AsyncOpIdentityError, IdentityErrorCode::EMAIL_SEND>;
using ClientDatabaseError = async::ErrorOf<AsyncOpIdentityError, IdentityErrorCode::CLIENT_DATABASE>;
using ThirdPartyAuthenticationError =
    async::ErrorOf<AsyncOpIdentityError, IdentityErrorCode::THIRD_PARTY_AUTHENTICATION>;
using ThirdPartyAuthServiceNotSupportedError =
    async::ErrorOf<AsyncOpIdentityError, IdentityErrorCode::THIRD_PARTY_AUTH_SERVICE_NOT_SUPPORTED>;

// An external sign-in service, which confirms the player's e-mail address.
struct AuthorizationService {
    static const AuthorizationService APPLE_ID, FACEBOOK_ID, GOOGLE_PLAY_ID;
    std::string_view Value;
};
inline constexpr AuthorizationService AuthorizationService::APPLE_ID{"siwa"};
inline constexpr AuthorizationService AuthorizationService::FACEBOOK_ID{"facebook"};
inline constexpr AuthorizationService AuthorizationService::GOOGLE_PLAY_ID{"google"};

// The accounts that were authorised on this device, known by their e-mail addresses. While one of them is active, the
// client's social id is that of the account. Addresses are compared in lower case.
class IdentityManager {
public:
    using Success = async::Success;
    using Failure = async::Failure;

    virtual ~IdentityManager() = default;

    // The accounts by their e-mail addresses. AccountMappings has the ids of the accounts, the next two functions have
    // the backend's records.
    virtual Dictionary AccountMappings() const = 0;
    virtual Dictionary AuthorizedAccounts() const = 0;
    virtual Dictionary PendingAccounts() const = 0;
    virtual bool HasActive() const = 0;
    // The active account's e-mail address, and its record. Both may be missing.
    virtual OptionalText ActiveId() const = 0;
    virtual Dictionary ActiveAccount() const = 0;
    // The configured games that the active account plays, and those that it doesn't.
    virtual Dictionary ActiveGames() const = 0;
    virtual Dictionary MoreGames() const = 0;
    Signal<IdentityManager> OnAccountsChanged;

    virtual void Sync(Success success, Failure failure) = 0;
    virtual void GetAccountInfo(std::string_view email, Success success, Failure failure) = 0;
    // The backend mails a code, with which the account is then authorised.
    virtual void SendAuthCode(std::string_view email, Success success, Failure failure) = 0;
    virtual void Authorize(std::string_view email, std::string_view code, bool addToList, bool login,
                           bool forgetOnLogout, Success success, Failure failure) = 0;
    virtual void AuthorizeViaThirdParty(AuthorizationService service, std::string_view email, std::string_view code,
                                        const Dictionary &extraParams, bool forgetOnLogout, Success success,
                                        Failure failure, bool addToList = true, bool login = true) = 0;
    virtual void GetEmailViaThirdParty(AuthorizationService service, std::string_view code,
                                       const Dictionary &extraParams, Success success, Failure failure) = 0;
    virtual void Login(std::string_view email, bool forgetOnLogout, Success success, Failure failure) = 0;
    virtual void UpdateForgetOnLogout(bool forgetOnLogout, Success success, Failure failure) = 0;
    virtual void Logout(bool forget, Success success, Failure failure) = 0;
    virtual void Forget(std::string_view email, Success success, Failure failure) = 0;

protected:
    void RaiseAccountsChanged() { OnAccountsChanged.Raise(); }
};

}
