#pragma once

#include "AuthSdk/Credentials.h"
#include "CommonSdk/Http/HttpService.h"
#include "CommonSdk/Utils/SharedSignal.h"

namespace Kelvane::AuthSdk {

using CommonSdk::FuturePtr;

// Logs the player in, links further accounts to him, and keeps his token fresh. The other client libraries send their
// requests through its HttpService. For the main thread only.
//
// Refusals that callers must expect are results with a status; any other failure fails the future.
class IAuthService {
public:
    template <typename... Args>
    using Event = CommonSdk::SharedSignal<IAuthService, Args...>;

    virtual ~IAuthService() = default;

    // --- The player ---

    // The player who is logged in. If there is none, the future waits for a login or fails as unauthorised: `wait`
    // decides, or else the settings.
    virtual FuturePtr<PlayerInfoPtr> Authenticated(std::optional<bool> wait = std::nullopt) = 0;
    // The player who is logged in, or the last one who was, also in an earlier run. May be null.
    virtual PlayerInfoPtr PlayerInfo() = 0;
    // Fails all futures that wait for a login.
    virtual void Unblock() = 0;
    // Adds the player's token to requests. If the token has expired, sends the request once more.
    virtual std::shared_ptr<CommonSdk::IHttpService> HttpService() = 0;

    // Raised when a login has brought another player than before, or has succeeded after a failure. The first login of
    // a run, and the one after a logout, only complete Authenticated().
    Event<const PlayerInfoPtr &> OnAuthenticated;
    // Raised when a login is needed, perhaps several times before one succeeds.
    Event<> OnUnauthenticated;
    Event<const PlayerInfoPtr &> OnLinked;
    Event<const PlayerInfoPtr &> OnUnlinked;
    // Raised when a new login is due soon, or now.
    Event<> OnRefreshExpiring;
    Event<> OnRefreshExpired;
    Event<const std::optional<std::string> &> OnAccessTokenUpdated;
    // Raised when the network is back and nobody is logged in.
    Event<> OnResumeOnline;

    // --- Accounts. Time-outs are in milliseconds. Credentials of the device are filled in. ---

    virtual FuturePtr<LoginResult> Login(const CredentialsPtr &credentials, int32_t timeout, bool retry) = 0;
    virtual FuturePtr<LogoutResult> Logout() = 0;
    virtual FuturePtr<LinkResult> Link(const CredentialsPtr &credentials, int32_t timeout, bool force) = 0;
    virtual FuturePtr<UnlinkResult> Unlink(const CredentialsPtr &credentials, int32_t timeout) = 0;
    virtual FuturePtr<UnlinkResult> UnlinkId(const IdentityPtr &identity, int32_t timeout) = 0;

    FuturePtr<LoginResult> Login(const CredentialsPtr &credentials, bool retry = true) {
        return Login(credentials, DefaultTimeout(), retry);
    }
    FuturePtr<LinkResult> Link(const CredentialsPtr &credentials, bool force = false) {
        return Link(credentials, DefaultTimeout(), force);
    }
    FuturePtr<UnlinkResult> Unlink(const CredentialsPtr &credentials) { return Unlink(credentials, DefaultTimeout()); }
    FuturePtr<UnlinkResult> UnlinkId(const IdentityPtr &identity) { return UnlinkId(identity, DefaultTimeout()); }

    // --- Other players. An id that the service doesn't know has no entry. ---

    virtual FuturePtr<std::vector<AccountMapping>> LookupAccounts(AccountType type,
                                                                  const std::vector<std::string> &ids) = 0;
    virtual FuturePtr<std::vector<PlayerInfoPtr>> LookupPlayers(const std::vector<std::string> &playerIds) = 0;

    // Look up one id. If the id is unknown, the future fails as not found. LookupAccount returns the id of the
    // account's player.
    FuturePtr<std::string> LookupAccount(AccountType type, const std::string &id);
    FuturePtr<PlayerInfoPtr> LookupPlayer(const std::string &playerId);

protected:
    virtual int32_t DefaultTimeout() const = 0;

    template <typename... Args>
    static void Raise(const Event<Args...> &event, const std::type_identity_t<Args> &...args) {
        event.Raise(args...);
    }
};

}
