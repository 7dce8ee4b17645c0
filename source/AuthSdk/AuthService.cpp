#include "AuthSdk/AuthService.h"

#include "CommonSdk/Executor/CommonAppBehavior.h"
#include "CommonSdk/Executor/ExecutorExtensions.h"
#include "CommonSdk/Http/Decorators/QueuedHttpService.h"
#include "CommonSdk/Http/Decorators/RetryHttpService.h"
#include "CommonSdk/Logging/LoggerManager.h"
#include "CommonSdk/Platform/NetworkState.h"
#include "CommonSdk/Utils/TimeFunctions.h"
#include "Foundation/Json.h"

namespace Kelvane::AuthSdk {

using CommonSdk::HttpFuture;
using CommonSdk::HttpRequestPtr;
using Unauthorized = CommonSdk::HttpServiceUnauthorizedException;

template <typename T>
static FuturePtr<T> UnauthorizedFuture(CommonSdk::IExecutor &executor) {
    return CommonSdk::FailedFuture<T>(executor, std::make_exception_ptr(Unauthorized()));
}

// Sends requests as the player. A refused request is sent once more, with a fresh token.
class AuthService::AuthHttpService final : public CommonSdk::ObsoleteHttpService {
public:
    explicit AuthHttpService(AuthService &owner) : owner(&owner), executor(owner.parts.executor) {}

    HttpFuture<> Request(const HttpRequestPtr<> &request) override {
        AuthService *auth = owner.Get();
        if (!auth)
            return UnauthorizedFuture<Response>(*executor);
        return auth->Authenticated()
            ->Then(auth->WhileAlive([auth](const PlayerInfoPtr &) { return auth->UpdateTokens(); }))
            ->Then(auth->WhileAlive(
                [auth, request](const std::string &token) { return TokenRequest(auth, token, request, false); }));
    }

private:
    static HttpFuture<> TokenRequest(AuthService *auth, const std::string &token, const HttpRequestPtr<> &request,
                                     bool isSecondAttempt) {
        const auto signedRequest =
            CommonSdk::HttpRequestBuilder<>::From(*request).Header("Authorization", "Bearer " + token).Build();
        return auth->parts.httpService->Request(signedRequest)
            ->Then(auth->WhileAlive([=, session = auth->session](const Response &response) {
                if (response->StatusCode() != 401)
                    return CommonSdk::CompletedFuture(*auth->parts.executor, response);
                if (isSecondAttempt || session != auth->session)
                    throw Unauthorized();
                return RefreshAndRepeat(auth, request);
            }));
    }

    static HttpFuture<> RefreshAndRepeat(AuthService *auth, const HttpRequestPtr<> &request) {
        return auth->UpdateFromRefreshToken()
            ->Then(auth->WhileAlive([=](const std::string &token) { return TokenRequest(auth, token, request, true); }))
            ->Catch([weak = auth->weak_from_this(), session = auth->session](const std::exception_ptr &) {
                if (const auto self = weak.lock(); self && !self->isDisposed && self->session == session)
                    self->SetAccessToken(nullptr);
            });
    }

    const Ref<AuthService> owner;
    const std::shared_ptr<CommonSdk::IExecutor> executor;
};

static std::shared_ptr<CommonSdk::IHttpService> WithRetries(std::shared_ptr<CommonSdk::IHttpService> service,
                                                            const AuthSettings &settings,
                                                            std::shared_ptr<CommonSdk::IExecutor> executor) {
    return std::make_shared<CommonSdk::RetryHttpService>(std::move(service), std::move(executor), settings.MaxAttempts,
                                                         settings.RetryDelay, true);
}

AuthService::AuthService(const AuthSettings &settings, Collaborators collaborators)
    : parts(std::move(collaborators)), endpoint(settings.ServiceEndpoint()),
      sharedSecret(FromBase64(settings.SharedSecret)), createQueuingService(settings.HttpServiceQueue),
      queryPartitionSize(settings.QueryPartitionSize), timeoutMs(int32_t(settings.Timeout->TotalMilliseconds())),
      tokenExpirationOffsetMs(int64_t(settings.TokenRefreshOffset->TotalMilliseconds())),
      authHttpService(std::make_shared<AuthHttpService>(*this)),
      loginHttpService(WithRetries(parts.httpService, settings, parts.executor)),
      loginNoRetryHttpService(parts.httpService),
      linkHttpService(WithRetries(authHttpService, settings, parts.executor)),
      queryHttpService(
          std::make_shared<CommonSdk::QueuedHttpService>(authHttpService, settings.QueryParallelRequests)) {
    if (queryPartitionSize < 1)
        throw ArgumentError("The query partition size must be at least 1");
    parts.appBehavior->OnResume.Add(Delegate(this, &AuthService::OnResume));
    OnAuthenticated.Add(Delegate(this, &AuthService::LinkOstrel));
    parts.networkState->OnNetworkStateChange.Add(Delegate(this, &AuthService::OnNetworkStateChange));
}

void AuthService::Dispose() {
    isDisposed = true;
    Replace(accessToken, nullptr, {});
    Replace(refreshToken, nullptr, {});
}

CommonSdk::Logger &AuthService::Log() { return CommonSdk::LoggerManager::GetLogger("Kelvane.AuthSdk.AuthService"); }

// --- The player ---

FuturePtr<PlayerInfoPtr> AuthService::Authenticated(std::optional<bool> wait) {
    if (!playerInfoFuture) {
        playerInfoFuture = parts.executor->CreateSettableFuture<PlayerInfoPtr>();
        Raise(OnUnauthenticated);
    }
    if (!wait.value_or(createQueuingService) && !playerInfoFuture->IsDone())
        return UnauthorizedFuture<PlayerInfoPtr>(*parts.executor);
    if (CommonSdk::IsFailureOf<Unauthorized>(playerInfoFuture->Exception()))
        Raise(OnUnauthenticated);
    return playerInfoFuture;
}

PlayerInfoPtr AuthService::PlayerInfo() {
    if (playerInfoFuture && playerInfoFuture->HasValue())
        return playerInfoFuture->Value();
    const JwtPayloadPtr stored = parts.persister->Load();
    return stored ? std::make_shared<AuthSdk::PlayerInfo>(stored, false) : nullptr;
}

void AuthService::Unblock() {
    if (const auto waitedFor = playerInfoFuture)
        waitedFor->SetException(std::make_exception_ptr(Unauthorized()));
}

// --- Tokens ---

PlayerInfoPtr AuthService::SetAccessToken(const JwtPayloadPtr &token) {
    Replace(accessToken, token, Delegate(this, &AuthService::OnAccessTokenExpiring));
    const bool wasSettled = playerInfoFuture && playerInfoFuture->IsDone();
    const PlayerInfoPtr before = playerInfoFuture ? playerInfoFuture->Value() : nullptr;
    if (!playerInfoFuture || before || (token && wasSettled))
        playerInfoFuture = parts.executor->CreateSettableFuture<PlayerInfoPtr>();

    if (!token) {
        Log().Debug("Access Token reset to null!");
        if (before)
            Raise(OnUnauthenticated);
        else
            Unblock();
        Raise(OnAccessTokenUpdated, std::nullopt);
        return nullptr;
    }
    const PlayerInfoPtr player = std::make_shared<AuthSdk::PlayerInfo>(token, true);
    parts.persister->Save(token);
    const auto result = playerInfoFuture;
    result->SetValue(player);
    Log().Debug("A new access token is set");
    if (wasSettled && (!before || before->PlayerId() != player->PlayerId()))
        Raise(OnAuthenticated, player);
    Raise(OnAccessTokenUpdated, token->Token());
    return player;
}

void AuthService::SetRefreshToken(const JwtPayloadPtr &token) {
    Replace(refreshToken, token, Delegate(this, &AuthService::OnRefreshTokenExpiring));
    Log().Debug(token ? "A refresh token is set" : "Refresh Token reset to null!");
    if (!token)
        Raise(OnRefreshExpired);
}

void AuthService::Replace(AuthToken &held, const JwtPayloadPtr &token, const Action &onExpiring) {
    if (const FuturePtr<> timer = std::exchange(held, {token}).timer)
        timer->Cancel();
    if (!token)
        return;
    Log().Debug("Received a token that expires at {0} UTC", token->Expiration());
    const int64_t delay =
        token->Expiration().UnixMilliseconds() - tokenExpirationOffsetMs - parts.timeFunctions->CurrentTimeMillis();
    if (delay > 0)
        held.timer = parts.executor->Execute(delay, [onExpiring] { onExpiring(); });
}

bool AuthService::HasExpired(const AuthToken &token) const {
    return token.Jwt && token.Jwt->Expiration().UnixMilliseconds() < parts.timeFunctions->CurrentTimeMillis();
}

void AuthService::BeginSession() {
    ++session;
    refreshTokenRequest = nullptr;
}

FuturePtr<std::string> AuthService::UpdateTokens() {
    if (accessToken.Jwt)
        return CommonSdk::CompletedFuture(*parts.executor, accessToken.Jwt->Token());
    return refreshToken.Jwt ? UpdateFromRefreshToken() : UnauthorizedFuture<std::string>(*parts.executor);
}

FuturePtr<std::string> AuthService::UpdateFromRefreshToken() {
    if (refreshTokenRequest && !refreshTokenRequest->IsDone())
        return refreshTokenRequest;
    if (!refreshToken.Jwt) {
        Log().Warn("Refresh token expired. Please re-authenticate using the OnRefreshExpired event.");
        return UnauthorizedFuture<std::string>(*parts.executor);
    }
    Log().Debug("Refreshing the access token");
    const std::string body = Json::Stringify(Dictionary{{"refreshToken", refreshToken.Jwt->Token()}});
    return refreshTokenRequest = Post(loginHttpService, {}, "refresh", body, std::nullopt)
                                     ->Then(WhileAlive([this, askedIn = session](const Response &response) {
                                         if (askedIn != session)
                                             throw Unauthorized();
                                         return TakeRefreshAnswer(response);
                                     }));
}

std::string AuthService::TakeRefreshAnswer(const Response &response) {
    refreshTokenRequest = nullptr;
    if (response->StatusCode() == 400 || response->StatusCode() == 401) {
        Log().Debug("Refresh failed, invalid credentials.");
        SetRefreshToken(nullptr);
        throw Unauthorized();
    }
    if (response->StatusCode() != 200)
        throw UnexpectedStatus(response);
    const JwtPayloadPtr token = TokenIn(BodyOf(response), "accessToken");
    SetAccessToken(token);
    return token->Token();
}

void AuthService::OnResume() {
    const bool isOver = HasExpired(refreshToken);
    if (isOver || HasExpired(accessToken))
        SetAccessToken(nullptr);
    if (isOver)
        SetRefreshToken(nullptr);
}

void AuthService::OnNetworkStateChange(bool isOnline) {
    if (isOnline && !isDisposed && playerInfoFuture && !playerInfoFuture->HasValue())
        Raise(OnResumeOnline);
}

}
