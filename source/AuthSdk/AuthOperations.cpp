#include "AuthSdk/AuthService.h"

#include "CommonSdk/Executor/ExecutorExtensions.h"
#include "CommonSdk/Http/UriBuilderExtensions.h"
#include "CommonSdk/Logging/LoggerManager.h"
#include "Foundation/Json.h"
#include "Foundation/Text.h"
#include "OstrelSdk/OstrelService.h"

namespace Kelvane::AuthSdk {

using CommonSdk::HttpServiceException;

namespace {

struct LinkStatusName {
    std::string_view onWire;
    std::string_view inLog;
};
// In the order of LinkResultStatus.
constexpr LinkStatusName LINK_STATUSES[] = {{"LINKED", "Success"},
                                            {"ACCOUNT_LINKED_TO_ANOTHER_PLAYER", "AccountLinkedToAnotherPlayer"},
                                            {"InvalidCredentials", "InvalidCredentials"}};

LinkResultStatus LinkStatusOf(std::string_view text) {
    const auto *found = text.empty() ? LINK_STATUSES : std::ranges::find(LINK_STATUSES, text, &LinkStatusName::onWire);
    if (found == std::end(LINK_STATUSES))
        throw HttpServiceException("The link result is unknown");
    return LinkResultStatus(found - LINK_STATUSES);
}

template <typename T>
FuturePtr<T> RefusedFuture(CommonSdk::IExecutor &executor, std::string message) {
    return CommonSdk::FailedFuture<T>(executor, std::make_exception_ptr(ArgumentError(std::move(message))));
}

template <typename T>
const T &FirstFound(const std::vector<T> &found) {
    if (found.empty())
        throw CommonSdk::HttpServiceNotFoundException();
    return found.front();
}

}

// --- Sending requests ---

CommonSdk::HttpFuture<> AuthService::Post(CommonSdk::JsonHttpService &transport, std::vector<std::string> path,
                                          std::string_view operation, const std::string &body,
                                          std::optional<int32_t> timeout) {
    path.insert(path.begin(), "auth");
    path.emplace_back(operation);
    UriBuilder address(endpoint);
    // The bodies of the request and the answer hold secrets, so they aren't logged.
    return transport.Request(
        CommonSdk::HttpRequestBuilder<>::Post(CommonSdk::AddPathParts(address, {path.begin(), path.end()}).Uri())
            .Header("Content-Type", "application/json")
            .Body(ByteView(body).Copy())
            .Timeout(timeout)
            .DisableLogging()
            .Build());
}

CommonSdk::HttpFuture<> AuthService::PostAsPlayer(const ProviderRecord &record, std::string_view operation,
                                                  int32_t timeout) {
    // Refuses a late answer that holds an earlier player's token. The session alone doesn't tell: it also changes if
    // the request had to wait for the login.
    const auto refuseLateAnswer = [this, askedIn = session](const Response &response) {
        if (askedIn == session || response->StatusCode() != 200)
            return response;
        const std::string token = TextIn(BodyOf(response), "accessToken");
        if (!token.empty() && JwtPayload(token).Subject() != CurrentPlayerId())
            throw CommonSdk::HttpServiceUnauthorizedException();
        return response;
    };
    return Post(linkHttpService, record.Path(), operation, record.ToString(), timeout)
        ->Then(WhileAlive(refuseLateAnswer));
}

HttpServiceException AuthService::UnexpectedStatus(const Response &response) {
    // A successful answer may contain tokens, so it isn't quoted.
    return HttpServiceException("The auth request returned status code {0}: {1}", response->StatusCode(),
                                response->IsSuccess() ? "" : response->BodyAsString());
}

Dictionary AuthService::BodyOf(const Response &response) {
    try {
        return Json::Parse(ByteView(Require(response->Body(), "body")).Text()).AsDictionary();
    } catch (const Error &) {
        throw HttpServiceException("The answer of the account service is unreadable");
    }
}

JwtPayloadPtr AuthService::TokenIn(const Dictionary &answer, std::string_view member) {
    const std::string text = TextIn(answer, member);
    if (text.empty())
        throw HttpServiceException("The answer of the account service lacks its {0}", member);
    return std::make_shared<JwtPayload>(text);
}

// --- Credentials ---

template <typename Result, typename Send>
FuturePtr<Result> AuthService::ValidateCredentialsAndExecute(std::string_view operation,
                                                             const CredentialsPtr &credentials, Send send) {
    if (!credentials)
        return RefusedFuture<Result>(*parts.executor, "Credentials cannot be null.");
    if (!credentials->Validate())
        return CommonSdk::CompletedFuture(*parts.executor, Result{decltype(Result::Status)::InvalidCredentials});
    try {
        FillCredentials(*credentials);
    } catch (const Error &) {
        return CommonSdk::FailedFuture<Result>(*parts.executor, std::current_exception());
    }
    Log().Debug("{0} with {1}", operation, Join("/", credentials->Path()));
    return send();
}

void AuthService::FillCredentials(AuthCredentials &credentials) {
    auto *device = dynamic_cast<DeviceCredentials *>(&credentials);
    if (!device)
        return;
    const bool isGuest = dynamic_cast<GuestCredentials *>(device) != nullptr;
    const std::optional<std::string> id = isGuest ? parts.guestRetriever()->Id() : parts.ostrelService->GetIdentifier();
    if (!id)
        throw ArgumentMissingError("deviceId");
    device->SetDeviceId(*id);
    device->SetCredential(HmacGuest(*id));
}

std::string AuthService::HmacGuest(std::string_view id) const {
    return ToHex(HmacSha256(id, sharedSecret), LetterCase::Upper);
}

std::optional<std::string> AuthService::CurrentPlayerId() {
    const PlayerInfoPtr player = PlayerInfo();
    return player ? std::optional(player->PlayerId()) : std::nullopt;
}

// --- Logging in and out ---

FuturePtr<LoginResult> AuthService::Login(const CredentialsPtr &credentials, int32_t timeout, bool retry) {
    const auto takeAnswer = [this, credentials](const Response &response) -> LoginResult {
        if (response->StatusCode() == 400) {
            Log().Debug("Login failed, invalid credentials.");
            return {LoginResultStatus::InvalidCredentials};
        }
        if (response->StatusCode() != 200)
            throw UnexpectedStatus(response);
        const Dictionary answer = BodyOf(response);
        const JwtPayloadPtr access = TokenIn(answer, "accessToken");
        const JwtPayloadPtr refresh = TokenIn(answer, "refreshToken");
        BeginSession();
        SetRefreshToken(refresh);
        const PlayerInfoPtr player = SetAccessToken(access);
        parts.analyticsReporter->SendLoginAnalytics(CurrentPlayerId(), *credentials, LoginResultStatus::Success);
        return {LoginResultStatus::Success, player};
    };
    return ValidateCredentialsAndExecute<LoginResult>("Login", credentials, [&] {
        return Post(retry ? loginHttpService : loginNoRetryHttpService, credentials->Path(), "login",
                    credentials->ToString(), timeout)
            ->Then(WhileAlive(takeAnswer));
    });
}

FuturePtr<LogoutResult> AuthService::Logout() {
    BeginSession();
    SetRefreshToken(nullptr);
    SetAccessToken(nullptr);
    parts.persister->Clear();
    return CommonSdk::CompletedFuture(*parts.executor, LogoutResult());
}

// --- Linking credentials ---

FuturePtr<LinkResult> AuthService::Link(const CredentialsPtr &credentials, int32_t timeout, bool force) {
    const auto takeAnswer = [this, credentials, force](const Response &response) {
        const LinkResult result = TakeLinkAnswer(response);
        parts.analyticsReporter->SendLinkAnalytics(CurrentPlayerId(), *credentials, result.Status, force);
        return result;
    };
    return ValidateCredentialsAndExecute<LinkResult>("Link", credentials, [&] {
        credentials->SetForce(force);
        return PostAsPlayer(*credentials, "link", timeout)->Then(WhileAlive(takeAnswer));
    });
}

LinkResult AuthService::TakeLinkAnswer(const Response &response) {
    if (response->StatusCode() == 400) {
        Log().Debug("Link failed, invalid credentials.");
        return {LinkResultStatus::InvalidCredentials};
    }
    if (response->StatusCode() != 200)
        throw UnexpectedStatus(response);
    const Dictionary answer = BodyOf(response);
    LinkResult result{LinkStatusOf(TextIn(answer, "result"))};
    if (std::string other = TextIn(answer, "conflictingPlayer"); !other.empty())
        result.ConflictingPlayerId = std::move(other);
    result.PlayerInfo = TakeNewToken(answer, OnLinked);
    return result;
}

FuturePtr<UnlinkResult> AuthService::Unlink(const CredentialsPtr &credentials, int32_t timeout) {
    return ValidateCredentialsAndExecute<UnlinkResult>("Unlink", credentials, [&] {
        return PostAsPlayer(*credentials, "unlink", timeout)
            ->Then(WhileAlive([this, credentials](const Response &response) {
                return TakeUnlinkAnswer(response, credentials->IdentityProvider(), true);
            }));
    });
}

FuturePtr<UnlinkResult> AuthService::UnlinkId(const IdentityPtr &identity, int32_t timeout) {
    if (!identity)
        return RefusedFuture<UnlinkResult>(*parts.executor, "Identity cannot be null.");
    Log().Debug("Unlink by id with {0}", Join("/", identity->Path()));
    return PostAsPlayer(*identity, "unlinkId", timeout)->Then(WhileAlive([this, identity](const Response &response) {
        return TakeUnlinkAnswer(response, identity->IdentityProvider(), false);
    }));
}

UnlinkResult AuthService::TakeUnlinkAnswer(const Response &response, const std::optional<std::string> &provider,
                                           bool knowsLastAccount) {
    UnlinkResult result;
    if (response->StatusCode() == 200)
        result.PlayerInfo = TakeNewToken(BodyOf(response), OnUnlinked);
    else if (response->StatusCode() == 400) {
        Log().Debug("Unlink failed, invalid credentials.");
        result.Status = UnlinkResultStatus::InvalidCredentials;
    } else if (response->StatusCode() == 409 && knowsLastAccount) {
        Log().Debug("Unlink failed, last account cannot be unlinked.");
        result.Status = UnlinkResultStatus::LastAccount;
    } else
        throw UnexpectedStatus(response);
    parts.analyticsReporter->SendUnLinkAnalytics(CurrentPlayerId(), provider, result.Status);
    return result;
}

PlayerInfoPtr AuthService::TakeNewToken(const Dictionary &answer, const Event<const PlayerInfoPtr &> &announcement) {
    if (TextIn(answer, "accessToken").empty())
        return nullptr;
    const PlayerInfoPtr player = SetAccessToken(TokenIn(answer, "accessToken"));
    Raise(announcement, player);
    return player;
}

void AuthService::LinkOstrel(const PlayerInfoPtr &player) {
    const std::optional<std::string> id = parts.ostrelService->GetIdentifier();
    if (!player || !id || std::ranges::count(player->Ostrels().value_or(std::vector<std::string>()), *id) > 0)
        return;
    Log().Debug("Linking OSTREL");
    Log().Debug("OSTREL: {0}", *id);
    Link(std::make_shared<OstrelCredentials>(), true)
        ->Then([](const LinkResult &result) {
            Log().Debug("OSTREL Link Result: {0}", LINK_STATUSES[size_t(result.Status)].inLog);
        })
        ->Catch([](const std::exception_ptr &error) { Log().Info("Error linking OSTREL {0}", MessageOf(error)); });
}

// --- Looking up players ---

FuturePtr<std::vector<Dictionary>> AuthService::Lookup(const std::vector<std::optional<std::string>> &path,
                                                       const std::vector<std::string> &ids, std::string_view member) {
    using Entries = std::vector<Dictionary>;
    const auto readEntries = [member](const Response &response) {
        if (response->StatusCode() != 200)
            throw HttpServiceException("The player mappings request returned status code {0}: {1}",
                                       response->StatusCode(), response->BodyAsString());
        const Dictionary answer = BodyOf(response);
        Entries entries;
        for (const Value &entry : Require(answer.Find(member), member).AsList())
            entries.push_back(entry.AsDictionary());
        return entries;
    };
    FuturePtr<Entries> all = CommonSdk::CompletedFuture(*parts.executor, Entries());
    for (size_t first = 0; first < ids.size(); first += queryPartitionSize) {
        UriBuilder address(endpoint);
        CommonSdk::AddPathParts(address, path);
        for (size_t i = first; i < std::min(ids.size(), first + queryPartitionSize); ++i)
            CommonSdk::AddQueryParam(address, "ids", ids[i]);
        const auto chunk =
            queryHttpService.Request(CommonSdk::HttpRequestBuilder<>::Get(address.Uri()).Build())->Then(readEntries);
        all = CommonSdk::Fold(all, chunk, [](Entries joined, const Entries &more) {
            joined.insert(joined.end(), more.begin(), more.end());
            return joined;
        });
    }
    return all;
}

FuturePtr<std::vector<AccountMapping>> AuthService::LookupAccounts(AccountType type,
                                                                   const std::vector<std::string> &ids) {
    if (ids.empty())
        return RefusedFuture<std::vector<AccountMapping>>(*parts.executor, "Must supply at least one id");
    return Lookup({"auth", std::string(AccountTypeExtension::Path(type)), "accountMapping"}, ids, "accountMappings")
        ->Then([](const std::vector<Dictionary> &entries) {
            std::vector<AccountMapping> mappings;
            for (const Dictionary &entry : entries)
                mappings.push_back({TextIn(entry, "accountId"), TextIn(entry, "playerId")});
            return mappings;
        });
}

FuturePtr<std::vector<PlayerInfoPtr>> AuthService::LookupPlayers(const std::vector<std::string> &playerIds) {
    if (playerIds.empty())
        return RefusedFuture<std::vector<PlayerInfoPtr>>(*parts.executor, "Must supply at least one playerId");
    return Lookup({"auth", "player", "mapping"}, playerIds, "playerMappings")
        ->Then([](const std::vector<Dictionary> &entries) {
            std::vector<PlayerInfoPtr> players;
            for (const Dictionary &entry : entries)
                players.push_back(std::make_shared<PlayerMapping>(entry));
            return players;
        });
}

FuturePtr<std::string> IAuthService::LookupAccount(AccountType type, const std::string &id) {
    return LookupAccounts(type, {id})->Then([](const std::vector<AccountMapping> &found) {
        return FirstFound(found).PlayerId;
    });
}

FuturePtr<PlayerInfoPtr> IAuthService::LookupPlayer(const std::string &playerId) {
    return LookupPlayers({playerId})->Then([](const std::vector<PlayerInfoPtr> &found) { return FirstFound(found); });
}

}
