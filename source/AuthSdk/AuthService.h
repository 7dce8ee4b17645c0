#pragma once

#include "AuthSdk/AnalyticsReporter.h"
#include "AuthSdk/AuthSettings.h"
#include "AuthSdk/IAuthService.h"
#include "AuthSdk/Persistence.h"
#include "CommonSdk/Http/JsonHttpService.h"
#include "CommonSdk/Injection/ServiceInjector.h"
#include "CommonSdk/Logging/Logger.h"

namespace Kelvane::OstrelSdk {
class IOstrelService;
}

namespace Kelvane::AuthSdk {

// The client of the account service.
//
//     AuthService::Init(AuthSettingsBuilder::Create(secret).HttpServiceQueue(true).Build());
//     AuthService::Service()->Login(std::make_shared<GuestCredentials>());
//
// Tokens and the player are in AuthService.cpp, the requests in AuthOperations.cpp.
class AuthService final : public Target,
                          public IAuthService,
                          public CommonSdk::IDisposable,
                          public std::enable_shared_from_this<AuthService> {
public:
    using GuestFactory = std::function<std::shared_ptr<IGuest>()>;
    struct Collaborators {
        std::shared_ptr<CommonSdk::IExecutor> executor;
        std::shared_ptr<const CommonSdk::ITimeFunctions> timeFunctions;
        std::shared_ptr<CommonSdk::IHttpService> httpService;
        std::shared_ptr<CommonSdk::ICommonAppBehavior> appBehavior;
        std::shared_ptr<CommonSdk::INetworkState> networkState;
        std::shared_ptr<IJwtPayloadPersister> persister;
        std::shared_ptr<Analytics::IAnalyticsReporter> analyticsReporter;
        std::shared_ptr<OstrelSdk::IOstrelService> ostrelService;
        // Called each time the guest's id is needed.
        GuestFactory guestRetriever;
    };

    static void Init(const std::shared_ptr<AuthSettings> &settings,
                     const std::shared_ptr<IGuestProvider> &guestProvider = nullptr);
    static std::shared_ptr<IAuthService> Service();

    // Throws a FormatError if the shared secret is not Base64.
    AuthService(const AuthSettings &settings, Collaborators collaborators);
    ~AuthService() override { Dispose(); }
    // Stops the timers. Requests still in progress fail when their answers arrive.
    void Dispose() override;

    FuturePtr<PlayerInfoPtr> Authenticated(std::optional<bool> wait = std::nullopt) override;
    PlayerInfoPtr PlayerInfo() override;
    void Unblock() override;
    std::shared_ptr<CommonSdk::IHttpService> HttpService() override { return authHttpService; }

    using IAuthService::Link, IAuthService::Login, IAuthService::Unlink, IAuthService::UnlinkId;
    FuturePtr<LoginResult> Login(const CredentialsPtr &credentials, int32_t timeout, bool retry) override;
    FuturePtr<LogoutResult> Logout() override;
    FuturePtr<LinkResult> Link(const CredentialsPtr &credentials, int32_t timeout, bool force) override;
    FuturePtr<UnlinkResult> Unlink(const CredentialsPtr &credentials, int32_t timeout) override;
    FuturePtr<UnlinkResult> UnlinkId(const IdentityPtr &identity, int32_t timeout) override;

    FuturePtr<std::vector<AccountMapping>> LookupAccounts(AccountType type,
                                                          const std::vector<std::string> &ids) override;
    FuturePtr<std::vector<PlayerInfoPtr>> LookupPlayers(const std::vector<std::string> &playerIds) override;

private:
    class AuthHttpService;
    using Response = CommonSdk::HttpResponsePtr<>;
    // A received token, with a timer that ends shortly before the token does.
    struct AuthToken {
        JwtPayloadPtr Jwt;
        FuturePtr<> timer;
    };

    int32_t DefaultTimeout() const override { return timeoutMs; }

    // --- Tokens. Null removes the current one. ---
    PlayerInfoPtr SetAccessToken(const JwtPayloadPtr &token);
    void SetRefreshToken(const JwtPayloadPtr &token);
    void Replace(AuthToken &held, const JwtPayloadPtr &token, const Action &onExpiring);
    bool HasExpired(const AuthToken &token) const;
    FuturePtr<std::string> UpdateTokens();
    FuturePtr<std::string> UpdateFromRefreshToken();
    std::string TakeRefreshAnswer(const Response &response);
    void OnAccessTokenExpiring() { UpdateFromRefreshToken(); }
    void OnRefreshTokenExpiring() { Raise(OnRefreshExpiring); }
    void OnResume();
    void OnNetworkStateChange(bool isOnline);
    void BeginSession();

    // --- Requests ---
    template <typename Result, typename Send>
    FuturePtr<Result> ValidateCredentialsAndExecute(std::string_view operation, const CredentialsPtr &credentials,
                                                    Send send);
    void FillCredentials(AuthCredentials &credentials);
    std::string HmacGuest(std::string_view id) const;
    CommonSdk::HttpFuture<> Post(CommonSdk::JsonHttpService &transport, std::vector<std::string> path,
                                 std::string_view operation, const std::string &body, std::optional<int32_t> timeout);
    // Like Post, but sends the player's token. Fails as unauthorised if the answer contains a token, but another player
    // has logged in meanwhile.
    CommonSdk::HttpFuture<> PostAsPlayer(const ProviderRecord &record, std::string_view operation, int32_t timeout);
    LinkResult TakeLinkAnswer(const Response &response);
    UnlinkResult TakeUnlinkAnswer(const Response &response, const std::optional<std::string> &provider,
                                  bool knowsLastAccount);
    PlayerInfoPtr TakeNewToken(const Dictionary &answer, const Event<const PlayerInfoPtr &> &announcement);
    void LinkOstrel(const PlayerInfoPtr &player);
    FuturePtr<std::vector<Dictionary>> Lookup(const std::vector<std::optional<std::string>> &path,
                                              const std::vector<std::string> &ids, std::string_view member);
    std::optional<std::string> CurrentPlayerId();

    // Wraps the continuation: if the service has ended by the time of the call, it fails with a
    // FutureCancelledException.
    template <typename F>
    auto WhileAlive(F continuation) {
        return [weak = weak_from_this(), continuation = std::move(continuation)](const auto &value) {
            const std::shared_ptr<AuthService> self = weak.lock();
            if (!self || self->isDisposed)
                throw CommonSdk::FutureCancelledException();
            return continuation(value);
        };
    }
    static CommonSdk::Logger &Log();
    static CommonSdk::HttpServiceException UnexpectedStatus(const Response &response);
    // BodyOf and TokenIn throw an HttpServiceException if the body is not a JSON object, or lacks the token.
    static Dictionary BodyOf(const Response &response);
    static JwtPayloadPtr TokenIn(const Dictionary &answer, std::string_view member);

    const Collaborators parts;
    const Uri endpoint;
    const Bytes sharedSecret;
    const bool createQueuingService;
    const int32_t queryPartitionSize;
    const int32_t timeoutMs;
    const int64_t tokenExpirationOffsetMs;

    const std::shared_ptr<CommonSdk::IHttpService> authHttpService;
    // loginHttpService and loginNoRetryHttpService send no token.
    CommonSdk::JsonHttpService loginHttpService;
    CommonSdk::JsonHttpService loginNoRetryHttpService;
    CommonSdk::JsonHttpService linkHttpService;
    CommonSdk::JsonHttpService queryHttpService;

    AuthToken accessToken;
    AuthToken refreshToken;
    // A completed future is replaced, never changed.
    CommonSdk::SettableFuturePtr<PlayerInfoPtr> playerInfoFuture;
    // The current request, which all callers share.
    FuturePtr<std::string> refreshTokenRequest;
    // Counts logins and logouts: answers to requests of an earlier session don't change the current tokens.
    uint32_t session = 0;
    bool isDisposed = false;
};

// Creates the account service, and passes the player's id on to analytics and to the common context. The members can be
// replaced until the service is created.
class AuthInjector final : public CommonSdk::ConfigurableServiceInjector<IAuthService, AuthSettings> {
public:
    using Pointer = std::shared_ptr<CommonSdk::IServiceInjector<IAuthService>>;
    // Returns the injector of the scope, or of the current scope. Without settings it must exist already.
    static Pointer Create(const std::shared_ptr<AuthSettings> &settings, const CommonSdk::ScopePtr &scope = nullptr,
                          const std::shared_ptr<IGuestProvider> &guestProvider = nullptr);
    static Pointer Create(const CommonSdk::ScopePtr &scope = nullptr);

    AuthInjector(std::shared_ptr<AuthSettings> settings, std::shared_ptr<IGuestProvider> guestProvider);

    std::shared_ptr<IGuestProvider> GuestProvider;
    CommonSdk::Holder<IJwtPayloadPersister> JwtPayloadPersister;
    CommonSdk::Holder<Analytics::IAnalyticsReporter> AnalyticsReporter;
    CommonSdk::Holder<OstrelSdk::IOstrelService> OstrelServiceProvider;
    // If this function is empty, the guest comes from GuestProvider or from the settings.
    AuthService::GuestFactory GuestRetriever;

private:
    void PostInit() override;
    std::shared_ptr<AuthService> CreateAuthService() const;
    AuthService::GuestFactory CreateGuest() const;
    std::filesystem::path Folder() const;
};

}
