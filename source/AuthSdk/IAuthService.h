#pragma once

#include "AuthSdk/Credentials.h"
#include "CommonSdk/Http/HttpService.h"
#include "CommonSdk/Utils/SharedSignal.h"

namespace Kelvane::AuthSdk {

using CommonSdk::FuturePtr;

// Gives the app one player: logs him in, links further accounts to him, and keeps his token fresh. The other client
// libraries send their requests through its HttpService. All of it belongs to the main thread.
//
// What the service may well answer is a result with a status; all else fails the future.
class IAuthService {
public:
    template <typename... Args>
    using Event = CommonSdk::SharedSignal<IAuthService, Args...>;

    virtual ~IAuthService() = default;

    // --- The player ---

    // The player who is logged in. While there is none, it waits for one or fails as unauthorised; the settings say
    // which, unless the caller does.
    virtual FuturePtr<PlayerInfoPtr> Authenticated(std::optional<bool> wait = std::nullopt) = 0;
    // Or else the last one who was, also in an earlier run. May be none.
    virtual PlayerInfoPtr PlayerInfo() = 0;
    // Fails whatever waits for a login.
    virtual void Unblock() = 0;
    // Adds the player's token, and sends a request again once where that has run out.
    virtual std::shared_ptr<CommonSdk::IHttpService> HttpService() = 0;

    // Another player than before, or one after a failure. The first login of a run, and the one after a logout, only
    // complete Authenticated().
    Event<const PlayerInfoPtr &> OnAuthenticated;
    // May come again and again.
    Event<> OnUnauthenticated;
    Event<const PlayerInfoPtr &> OnLinked;
    Event<const PlayerInfoPtr &> OnUnlinked;
    // A new login is due soon, or now.
    Event<> OnRefreshExpiring;
    Event<> OnRefreshExpired;
    Event<const std::optional<std::string> &> OnAccessTokenUpdated;
    // The network is back, and nobody is logged in.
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

    // For one id; an unknown one fails as not found. The first gives the id of the account's player.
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
