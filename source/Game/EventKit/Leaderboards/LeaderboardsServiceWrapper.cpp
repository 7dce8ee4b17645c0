/*
 * Talks to the leaderboards service in two ways. The queries use the SDK's client and answer
 * through a success or a fail callback, which AnswerWith joins to the request's future; FindEvent
 * builds on it to pick one event from a leaderboard's list. The changes for administrators go
 * through PostAsAdmin, which makes its own HTTP request and returns a future, so their callers
 * attach handlers themselves.
 */
#include "Game/EventKit/Leaderboards/LeaderboardsServiceWrapper.h"

#include "Game/EventKit/Leaderboards/LeaderboardsServiceUtil.h"

#include "CommonSdk/Injection/CommonInjector.h"
#include "Engine/Services/Logging/CaughtExceptionLogger.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Foundation/Json.h"
#include "LeaderboardsSdk/LeaderboardsService.h"

namespace Tarrowby {

namespace {

namespace Boards = Kelvane::LeaderboardsSdk;
using BoardsWrapper = LeaderboardsServiceWrapper;

constexpr int32_t ADMIN_TIMEOUT = 5000;

// Passes the request's value to onValue, or its error to "fail". An exception from a callback doesn't count as a
// failure of the request.
template <typename T, typename OnValue>
void AnswerWith(const Kelvane::CommonSdk::FuturePtr<T> &request, std::string_view operation, OnValue onValue,
                BoardsWrapper::Fail fail) {
    // The operation is kept as a view and read when the error arrives, so its text must outlive
    // the request. The callers here pass literals.
    request->Catch([operation, fail](const std::exception_ptr &error) {
        Norvex::Services::GetLogger<BoardsWrapper>().Warn("{0} failed due to exception: {1}", operation,
                                                          MessageOf(error));
        fail(error);
    });
    request->Then([onValue](const T &value) {
        // An exception from onValue ends here in the log, and "fail" isn't called for it. A caller
        // can't count on hearing about errors in its own callback.
        try {
            onValue(value);
        } catch (...) {
            Norvex::CaughtExceptionLogger::Error<BoardsWrapper>();
        }
    });
}

// Fetches the events of a leaderboard and answers with the first one that fits. A list without a
// match counts as a failure, though the request itself succeeded: "fail" then gets a
// LeaderboardEventNotFound.
void FindEvent(std::string_view operation, std::string_view sought, const std::string &leaderboardId,
               std::function<bool(const Boards::LeaderboardEvent &)> fits,
               BoardsWrapper::Success<Boards::LeaderboardEvent> success, BoardsWrapper::Fail fail) {
    const auto choose = [=](const Boards::LeaderboardEvents &events) {
        if (const auto found = std::ranges::find_if(events, fits); found != events.end())
            return success(*found);
        fail(std::make_exception_ptr(LeaderboardEventNotFound(
            Format("{0} did not find {1} given the leaderboardId: {2}", operation, sought, leaderboardId))));
    };
    AnswerWith(Boards::LeaderboardsService::Service()->GetLeaderboardEvents(leaderboardId), operation, choose, fail);
}

// Posts to a path below an event. The body may be null.
BoardsWrapper::Done PostAsAdmin(const std::string &token, const std::string &leaderboardId, const std::string &eventId,
                                const Kelvane::SocialFrameSdk::PathParts &rest, const Dictionary &body) {
    using namespace Kelvane::CommonSdk;
    const auto common = CommonInjector::Create();
    // Starting from a completed future puts the preparation inside Then. An exception thrown
    // there, such as the one for an empty id, fails the returned future just as a bad response
    // does, so callers handle errors in one place.
    return CompletedFuture(*common->Executor().Value())->Then([&] {
        // For event "e" of leaderboard "b" and a rest of "players" and "p", the parts are v1,
        // admin, leaderboards, b, events, e, players and p.
        Kelvane::SocialFrameSdk::PathParts path{"v1", "admin", "leaderboards", leaderboardId, "events", eventId};
        path.insert(path.end(), rest.begin(), rest.end());
        // Checks the event's ids and the parts of the rest together, before a request is built.
        // With an empty part, the address would no longer name the intended object.
        if (std::ranges::count(path, std::optional<std::string>("")) > 0)
            throw ArgumentError("An id is empty");
        const auto service = Boards::LeaderboardsService::Service();
        // The endpoint is asked of the concrete class, hence the cast. Being a cast to a
        // reference, it throws if the service is of another class.
        const Uri address = Kelvane::SocialFrameSdk::AddressBelow(
            dynamic_cast<Boards::LeaderboardsService &>(*service).Endpoint(), path);
        auto request = HttpRequestBuilder<>::Post(address);
        // The token is sent exactly as given, with no scheme put before it.
        request.Timeout(ADMIN_TIMEOUT)
            .Header("Authorization", token)
            .Header("Content-Type", "application/json")
            .Header("Accept", "application/json");
        if (body)
            request.Body(ByteView(Json::Stringify(body)).Copy());
        // Only 200 counts as success; even a 204 becomes an exception. The response's content
        // isn't passed on.
        return common->HttpService()->Request(request.Build())->Then([address](const HttpResponsePtr<> &response) {
            if (response->StatusCode() == 404)
                throw Error(Format("{0} was not found!", address.AbsoluteUri()));
            if (response->StatusCode() != 200)
                throw Error(Format("{0} returned HTTP response {1}", address.AbsoluteUri(), response->StatusCode()));
        });
    });
}

}

void LeaderboardsServiceWrapper::GetLeaderboardEvent(const std::string &leaderboardId,
                                                     const std::string &leaderboardEventId,
                                                     Success<LeaderboardEvent> success, Fail fail) {
    // The predicate holds its own copy of the id, because it is used when the list arrives, which
    // may be after the caller's string is gone.
    const auto fits = [leaderboardEventId](const LeaderboardEvent &event) {
        return event.EventId == leaderboardEventId;
    };
    FindEvent("GetLeaderboardEvent", "a leaderboardEvent", leaderboardId, fits, std::move(success), std::move(fail));
}

// If several events are in progress, the first in the service's list is given.
void LeaderboardsServiceWrapper::GetInProgressLeaderboardEvent(const std::string &leaderboardId,
                                                               Success<LeaderboardEvent> success, Fail fail) {
    const auto fits = [](const LeaderboardEvent &event) {
        return *event.State == Boards::LeaderboardState::InProgress;
    };
    FindEvent("GetInProgressLeaderboardEvent", "an InProgress leaderboardEvent", leaderboardId, fits,
              std::move(success), std::move(fail));
}

void LeaderboardsServiceWrapper::GetCurrentPlayerData(const LeaderboardEvent &leaderboardEvent,
                                                      const std::optional<std::string> &segment,
                                                      Success<LeaderboardEventPlayerSnapshot> success, Fail fail) {
    // An invalid event fails at once, before this function returns, and no request is sent.
    if (!LeaderboardsServiceUtil::IsValid(leaderboardEvent))
        return fail(std::make_exception_ptr(Error("GetCurrentPlayerData LeaderboardEvent is not valid!")));
    // A player who isn't on the leaderboard is answered with an empty snapshot through "success",
    // not with a failure.
    const auto answer = [success](const Boards::Leaderboard &page) {
        success(page.ContainsCurrent() ? LeaderboardEventPlayerSnapshot{true, page.Current.Rank, page.Current.Score}
                                       : LeaderboardEventPlayerSnapshot::Empty());
    };
    // Just the page's data on the current player is used, so a limit of one entry from offset 0 is
    // enough.
    AnswerWith(Boards::LeaderboardsService::Service()->GetPlayersLeaderboard(leaderboardEvent, segment, 0, 1),
               "GetCurrentPlayerData", answer, fail);
}

BoardsWrapper::Done LeaderboardsServiceWrapper::AddFakePlayersToLeaderboardEvent(const std::string &bearerToken,
                                                                                 const std::string &leaderboardId,
                                                                                 const std::string &leaderboardEventId,
                                                                                 const Dictionary &body) {
    return PostAsAdmin(bearerToken, leaderboardId, leaderboardEventId, {"fakePlayers"}, body);
}

BoardsWrapper::Done LeaderboardsServiceWrapper::ModifyFakePlayerScoreInLeaderboardEvent(
    const std::string &bearerToken, const std::string &leaderboardId, const std::string &leaderboardEventId,
    const std::string &fakePlayerId, int32_t newScore) {
    // A newScore of 250 is posted as a body whose "score" is 250. The player is named in the path,
    // not in the body.
    return PostAsAdmin(bearerToken, leaderboardId, leaderboardEventId, {"fakePlayers", fakePlayerId, "scores"},
                       Dictionary{{"score", int64_t(newScore)}});
}

BoardsWrapper::Done LeaderboardsServiceWrapper::DeletePlayerFromLeaderboardEvent(const std::string &bearerToken,
                                                                                 const std::string &leaderboardId,
                                                                                 const std::string &leaderboardEventId,
                                                                                 const std::string &playerId) {
    // Deletion is a POST, too, but without a body. Its path leads through "players", while the two
    // functions above use "fakePlayers".
    return PostAsAdmin(bearerToken, leaderboardId, leaderboardEventId, {"players", playerId}, nullptr);
}

void LeaderboardsServiceWrapper::Describe(TypeDescription<LeaderboardsServiceWrapper> type) { type.Constructor<>(); }
DESCRIBED_TYPE(LeaderboardsServiceWrapper, "Tarrowby.LeaderboardsServiceWrapper")

}
