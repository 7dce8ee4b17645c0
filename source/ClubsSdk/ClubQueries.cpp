/*
 * Creates a club and reads the user, single clubs, club infos and search results. Create and
 * GetClub hand the returned club to TakeOver, which keeps the ETag and the analytics sender in
 * step with the player's club. GetUser does the same work itself, because its answer is a user
 * document with the club inside, and also fills the cache that GetCachedUser reads. GetClubsInfo
 * and both Search overloads end in FetchClubs.
 */
#include "ClubsSdk/ClubsService.h"

#include "CommonSdk/Http/UriBuilderExtensions.h"
#include "Foundation/Text.h"

namespace Kelvane::ClubsSdk {

using CommonSdk::HttpHeaders;

FuturePtr<Club> ClubsService::Create(const ClubAttributes &clubAttributes, const CustomData &customData) {
    return AsPlayer(Saying("Unable to create a club: "), [=, this](Text playerId) {
        reporter->ReportCreateClubRequested(customData);
        return Exchange<CreateClubResponse>(
            Builder<ClubPostApi>::Post(Address({"clubs"})).Body(ClubPostApi{ClubPost(clubAttributes)}), 201,
            [this, playerId](const CreateClubResponse &answer, const HttpHeaders &headers) {
                // Tag and Sender without Updated: OnClubCreated stands in for OnClubUpdated. It is
                // raised after TakeOver, so its listeners already find the new ETag and sender in
                // place.
                const Club club = TakeOver(answer.Data, headers, playerId, Tag | Sender);
                Raise(OnClubCreated, club);
                return club;
            });
    });
}

FuturePtr<ClubUser> ClubsService::GetUser() {
    const auto complaint = [this](const std::exception_ptr &error, const std::optional<std::string> &playerId) {
        LogFailure(error,
                   "Unable to get the user " + (playerId ? "with id " + *playerId + ": " : "") + MessageOf(error));
    };
    return AsPlayer(complaint, [this](Text playerId) {
        // Fetch is used instead of Exchange, as the handler must see a 404 before BodyOf throws.
        return Fetch<GetUserResponse>(Builder<>::Get(Address({"users", playerId})))
            ->Then(WhileAlive([this, playerId](const CommonSdk::HttpResponsePtr<GetUserResponse> &response) {
                // The service doesn't know the user, so the cached one is dropped. BodyOf then
                // throws, and the future still fails.
                if (response->StatusCode() == 404)
                    userCache->Delete();
                const GetUserResponse &answer = BodyOf(*response, 200);
                const std::optional<ClubData> club = answer.CurrentClub();
                // The tag comes from the club's Meta, not from the headers, which belong to the
                // user document.
                if (club)
                    RefreshEtagWithClubData(*club);
                UpdateAnalyticsSenderInfo(playerId, club ? &*club : nullptr);
                const ClubUser user = ClubBuilder::CreateUser(answer);
                userCache->Cache(user);
                return user;
            }));
    });
}

ClubUser ClubsService::GetCachedUser() { return userCache->Get(); }

FuturePtr<Club> ClubsService::GetClub(Text clubId) {
    return AsPlayer(Saying("Unable to get the club with id " + clubId + ": "), [=, this](Text playerId) {
        return Exchange<CreateClubResponse>(
            Builder<>::Get(Address({"clubs", clubId})), 200,
            [this, playerId](const CreateClubResponse &answer, const HttpHeaders &headers) {
                // The player may look at any club. Only one that lists the player among its Users
                // may replace the stored ETag and sender; for others the effects are None.
                const bool isOwn = answer.Data.Attributes && answer.Data.Attributes->Users.contains(playerId);
                return TakeOver(answer.Data, headers, playerId, isOwn ? Tag | Sender : None);
            });
    });
}

FuturePtr<std::vector<ClubInfo>> ClubsService::GetClubsInfo(const std::vector<std::string> &clubIds) {
    // Reported through a failed future instead of a throw, so callers handle this error like a
    // failed request.
    if (clubIds.empty()) {
        const std::exception_ptr error = std::make_exception_ptr(ArgumentError("clubIds must have at least one club"));
        HandleException(error);
        return CommonSdk::FailedFuture<std::vector<ClubInfo>>(Executor(), error);
    }
    UriBuilder address(Address({"clubs", "info"}));
    CommonSdk::AddQueryParam(address, "clubIds", Foundation::Join(",", clubIds));
    return FetchClubs("Unable to get clubs info: ", [address] { return address.Uri(); })
        ->Then([](const ClubSearchResult &result) { return result.Clubs; });
}

FuturePtr<ClubSearchResult> ClubsService::Search(const SearchArgs &searchArgs, const SortArgs &sortArgs,
                                                 const PaginationArgs &paginationArgs) {
    // The absolute address carries scheme and authority, which the overload below compares with
    // the service's own.
    return Search(ClubSearchLink{WithQuery(Address({"clubs"}), searchArgs, sortArgs, paginationArgs).AbsoluteUri()});
}

FuturePtr<ClubSearchResult> ClubsService::Search(const ClubSearchLink &link) {
    if (link.Link.empty())
        throw ArgumentError("Invalid ClubSearchLink: ");
    // The check runs inside the AsPlayer step, so a foreign link fails there and not in the
    // caller. Path and query aren't compared. If the service uses https, an http link to the same
    // host is refused.
    return FetchClubs("Unable to search for clubs: ", [link, own = Address({})] {
        const Uri address(link.Link);
        if (address.Scheme() != own.Scheme() || address.Authority() != own.Authority())
            throw ArgumentError("Invalid ClubSearchLink: " + link.Link);
        return address;
    });
}

FuturePtr<ClubSearchResult> ClubsService::FetchClubs(std::string failure, std::function<Uri()> address) {
    // The address is a function so that making it, and any exception from it, falls under the
    // Catch of AsPlayer.
    return AsPlayer(Saying(std::move(failure)), [this, address = std::move(address)](Text) {
        return Exchange<FetchClubsResponse>(Builder<>::Get(address()), 200,
                                            [](const FetchClubsResponse &answer, const HttpHeaders &) {
                                                return ClubBuilder::CreateSearchResult(answer);
                                            });
    });
}

}
