/*
 * Builds the requests for leaderboards, events, scores and tops, sends them, and turns each answer
 * into a record or an exception. Operations that take arguments run inside Checked, so a rejected
 * argument surfaces as a failed future and not as an exception at the call. Inside it, the
 * arguments are checked first, then Address composes the URL, and Get sends the request and
 * unwraps the body. AddScore sends its own request, because its success has no record to return.
 * RequireStatus decides for both whether an answer counts as success.
 */
#include "LeaderboardsSdk/LeaderboardsService.h"

#include "CommonSdk/Utils/BuildInfo.h"

namespace Kelvane::LeaderboardsSdk {

using namespace CommonSdk;
using SocialFrameSdk::PathParts;
using SocialFrameSdk::QueryParameters;

namespace {

const RegisteredBuildInfo<KelvaneBuildInfo> buildInfo;

// Success is exactly one status: where 200 is expected, a 204 fails too. The text of the body is
// added to the message, as in "Failed to get tops: no such board". 400 and 404 get types of their
// own, so that a caller can catch them apart from other failures.
void RequireStatus(int32_t status, int32_t successCode, std::string_view errorMessage, const HttpBodyPtr<> &rawBody) {
    if (status == successCode)
        return;
    std::string message(errorMessage);
    // The body may be null or empty; then the message stays without the colon.
    if (rawBody && !rawBody->empty())
        message.append(": ").append(ByteView(*rawBody).Text());
    if (status == 400)
        throw HttpServiceBadRequestException(message);
    if (status == 404)
        throw HttpServiceNotFoundException(message);
    throw HttpServiceException(message);
}

// The message is evaluated even if nothing is wrong, so building it must not rely on the condition
// being checked.
void RejectIf(bool isWrong, std::string message) {
    if (isWrong)
        throw HttpServiceBadRequestException(std::move(message));
}

// Missing and empty values share one message, such as "Leaderboard id is null or empty". A plain
// string also fits the parameter; it becomes an optional that has a value, so just the empty case
// can fail.
void RequireProperty(std::string_view name, const std::optional<std::string> &value) {
    RejectIf(!value || value->empty(), Format("{0} is null or empty", name));
}

std::string SegmentOrGlobal(const std::optional<std::string> &segment) {
    // An optional without a value is not equal to "", so it passes this check and becomes "global"
    // below. "eu" is returned as it is.
    RejectIf(segment == "", "Segment is empty");
    return segment.value_or("global");
}

// Runs before the score is sent. The value must be above 0, so 0 itself is refused. The club is
// optional, but a club that is present needs an id.
void CheckScore(const Score &score) {
    RejectIf(score.Value <= 0, "Score is <= 0");
    // Called for its check alone. The result is dropped, so a score without a segment is sent
    // without one, and "global" is not filled in.
    SegmentOrGlobal(score.Segment);
    if (!score.Club)
        return;
    RequireProperty("Club id", score.Club->Id);
    // A club without a segment passes; just a present but empty one is refused.
    RejectIf(score.Club->Segment == "", "Club segment is empty");
}

}

LeaderboardsInjector::LeaderboardsInjector(std::shared_ptr<Settings> settings) : SocialInjector(std::move(settings)) {
    // The lambda keeps a pointer to this injector, so it must not run after the injector is gone.
    // It calls a virtual method, which lets a derived class supply another service, but only if it
    // runs after construction has ended.
    JsonHttpService = [this] { return CreateJsonHttpService(); };
}

std::shared_ptr<JsonHttpService> LeaderboardsInjector::CreateJsonHttpService() {
    return std::make_shared<CommonSdk::JsonHttpService>(AuthService->HttpService());
}

std::shared_ptr<ILeaderboardsService> LeaderboardsInjector::CreateService() {
    return std::make_shared<LeaderboardsSdk::LeaderboardsService>(ServiceSettings()->ServiceEndpoint(),
                                                                  Executor().Value(), JsonHttpService.Value());
}

void LeaderboardsService::Init(const std::shared_ptr<Settings> &settings) {
    // Null, which is also the default argument, selects settings built without any changes.
    EntryPoints::Init(settings ? settings : LeaderboardsSettingsBuilder::Create().Build());
}

LeaderboardsService::LeaderboardsService(Uri endpoint, std::shared_ptr<IExecutor> executor,
                                         std::shared_ptr<JsonHttpService> http)
    : endpoint(std::move(endpoint)), executor(std::move(executor)), http(std::move(http)) {}

// Address("", "", {}) ends in v1/client/leaderboards. With the ids "a" and "b" and the rest
// {"players", "rank", "7"}, it ends in v1/client/leaderboards/a/events/b/players/rank/7. With "a",
// no event and {"tops"}, it ends in v1/client/leaderboards/a/tops.
Uri LeaderboardsService::Address(const std::string &leaderboardId, const std::string &eventId, const PathParts &rest,
                                 const QueryParameters &query) const {
    PathParts path{"v1", "client", "leaderboards"};
    if (!leaderboardId.empty()) {
        path.push_back(leaderboardId);
        // An event is addressed only below its leaderboard, so without a leaderboardId the eventId
        // is left out as well.
        if (!eventId.empty())
            path.insert(path.end(), {"events", eventId});
    }
    path.insert(path.end(), rest.begin(), rest.end());
    return SocialFrameSdk::AddressBelow(endpoint, path, query);
}

template <typename Record>
FuturePtr<Record> LeaderboardsService::Get(const Uri &address, std::string_view errorMessage) {
    // The continuation keeps errorMessage as a view and not as a copy, so its text must outlive
    // the request. The callers pass string literals, which do.
    return http->Request<Record>(HttpRequestBuilder<>::Get(address).Build())
        ->Then([errorMessage](const HttpResponsePtr<Record> &response) {
            // Must come before the body is dereferenced, since a refused request need not have a
            // record.
            RequireStatus(response->StatusCode(), 200, errorMessage, response->RawBody());
            return *response->Body();
        });
}

template <typename F>
auto LeaderboardsService::Checked(F operation) {
    // The check and the request run as the continuation of a future that is already complete,
    // which turns a throw into a failure. If the operation returns a future, the caller gets that
    // future's result, not a future in a future. The operations capture the caller's arguments by
    // reference, so they have to run before the calling method returns; what waits for an answer
    // must capture copies.
    return CompletedFuture(*executor)->Then(std::move(operation));
}

FuturePtr<EventsByLeaderboard> LeaderboardsService::GetLeaderboardsEvents() {
    return Get<EventsByLeaderboard>(Address("", "", {}), "Failed to get leaderboards events");
}

FuturePtr<LeaderboardEvents> LeaderboardsService::GetLeaderboardEvents(const std::string &leaderboardId) {
    return Checked([&] {
        RequireProperty("Leaderboard id", leaderboardId);
        // Fetches the events of all leaderboards and picks one from the answer. The id is copied,
        // because the answer can arrive after the caller's string is gone. An id that isn't in the
        // map fails with the same exception type as a 404.
        return GetLeaderboardsEvents()->Then([leaderboardId](const EventsByLeaderboard &all) {
            const auto found = all.find(leaderboardId);
            if (found == all.end())
                throw HttpServiceNotFoundException("Leaderboard not found");
            return found->second;
        });
    });
}

FuturePtr<Leaderboard> LeaderboardsService::GetPlayersLeaderboard(const LeaderboardEvent &event, const Text &segment,
                                                                  uint32_t offset, uint32_t limit) {
    // The empty last argument keeps clubId out of the query.
    return GetLeaderboard(event, LeaderboardTypePlayers, segment, offset, limit, "");
}

FuturePtr<Leaderboard> LeaderboardsService::GetClubsLeaderboard(const LeaderboardEvent &event, const Text &segment,
                                                                uint32_t offset, uint32_t limit, const Text &clubId) {
    return GetLeaderboard(event, LeaderboardTypeClubs, segment, offset, limit, clubId);
}

FuturePtr<Leaderboard> LeaderboardsService::GetLeaderboard(const LeaderboardEvent &event, std::string_view type,
                                                           const Text &segment, uint32_t offset, uint32_t limit,
                                                           const Text &targetId) {
    return Checked([&] {
        // With no segment, offset 0 and limit 10, the query is segment=global, offset=0, limit=10.
        // Neither number is checked here.
        QueryParameters query{{"segment", SegmentOrGlobal(segment)},
                              {"offset", std::to_string(offset)},
                              {"limit", std::to_string(limit)}};
        if (targetId != "")
            query.emplace_back("clubId", targetId);
        return Get<Leaderboard>(Address(event.Id, event.EventId, {std::string(type)}, query),
                                "Failed to get leaderboard");
    });
}

FuturePtr<RankLeaderboard> LeaderboardsService::GetPlayersLeaderboardByRank(const LeaderboardEvent &event,
                                                                            uint32_t rank, const Text &segment,
                                                                            uint32_t window) {
    return GetPlayersRankLeaderboard(event, segment, window, rank);
}

FuturePtr<RankLeaderboard> LeaderboardsService::GetPlayersLeaderboardForPlayer(const LeaderboardEvent &event,
                                                                               const Text &segment, uint32_t window) {
    return GetPlayersRankLeaderboard(event, segment, window, std::nullopt);
}

// Serves both rank-relative queries. With a rank of 7 the path ends in players/rank/7; without a
// rank it ends in players/current, which names no player.
FuturePtr<RankLeaderboard> LeaderboardsService::GetPlayersRankLeaderboard(const LeaderboardEvent &event,
                                                                          const Text &segment, uint32_t window,
                                                                          std::optional<uint32_t> rank) {
    return Checked([&] {
        const QueryParameters query{{"segment", SegmentOrGlobal(segment)}, {"window", std::to_string(window)}};
        // Both bounds are allowed: 1 and 50 pass, 0 and 51 fail. The segment has been checked by
        // then, so if both are wrong, the error is about the segment.
        RejectIf(window < MinimumRankWindow || window > MaximumRankWindow,
                 Format("Window is out of range [{0},{1}]", MinimumRankWindow, MaximumRankWindow));
        const PathParts path =
            rank ? PathParts{"players", "rank", std::to_string(*rank)} : PathParts{"players", "current"};
        return Get<RankLeaderboard>(Address(event.Id, event.EventId, path, query),
                                    "Failed to get rank-relative leaderboard");
    });
}

FuturePtr<> LeaderboardsService::AddScore(const LeaderboardEvent &event, const Score &score) {
    return Checked([&] {
        CheckScore(score);
        const Uri address = Address(event.Id, event.EventId, {"scores"});
        // Doesn't go through Get, which wants status 200 and a record. Here 204 is the only
        // success, and the body serves just as error text.
        return http->Request(HttpRequestBuilder<Score>::Post(address).Body(score).Build())
            ->Then([](const HttpResponsePtr<> &response) {
                RequireStatus(response->StatusCode(), 204, "Failed to add score", response->Body());
            });
    });
}

FuturePtr<Tops> LeaderboardsService::GetTops(const std::string &leaderboardId, std::string_view leaderboardType) {
    return Checked([&] {
        RequireProperty("Leaderboard id", leaderboardId);
        QueryParameters query;
        // Without a type the parameter is left out. The type itself is not checked against the two
        // known names.
        if (!leaderboardType.empty())
            query.emplace_back("type", leaderboardType);
        return Get<Tops>(Address(leaderboardId, "", {"tops"}, query), "Failed to get tops");
    });
}

FuturePtr<std::vector<EventTop>> LeaderboardsService::GetTopPlayers(const std::string &leaderboardId) {
    // Asks for players only and hands on just that list; GetTopClubs does the same for clubs.
    return GetTops(leaderboardId, LeaderboardTypePlayers)->Then([](const Tops &tops) { return tops.Players; });
}

FuturePtr<std::vector<EventTop>> LeaderboardsService::GetTopClubs(const std::string &leaderboardId) {
    return GetTops(leaderboardId, LeaderboardTypeClubs)->Then([](const Tops &tops) { return tops.Clubs; });
}

}
