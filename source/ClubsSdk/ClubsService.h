#pragma once

#include "ClubsSdk/ClubsInjector.h"
#include "ClubsSdk/Documents/ClubDocuments.h"

namespace Kelvane::ClubsSdk {

// The client of the clubs service:
//
//     ClubsService::Init();
//     ClubsService::Service()->Join(clubId)->Then(...);
//
// Its operations stand in ClubQueries.cpp, ClubChanges.cpp, ClubGifts.cpp and ClubMessages.cpp.
class ClubsService final : public IClubsService,
                           public SocialFrameSdk::SocialClient,
                           public SocialFrameSdk::EntryPoints<ClubsInjector> {
public:
    static constexpr int64_t NANO_SECONDS_IN_A_SECOND = 1'000'000'000;

    ClubsService(SocialFrameSdk::ClientParts parts, Uri chatEndpoint, std::shared_ptr<IAnalyticsReporter> reporter,
                 std::shared_ptr<IUserCache> userCache);

    // Returns nanoseconds, or -1, a ban without end, if the duration is below 1.
    static int64_t CalculateBanDuration(int64_t durationInSeconds);

    FuturePtr<Club> Create(const ClubAttributes &clubAttributes, const CustomData &customData) override;
    FuturePtr<ClubUser> GetUser() override;
    ClubUser GetCachedUser() override;
    FuturePtr<Club> GetClub(Text clubId) override;
    FuturePtr<std::vector<ClubInfo>> GetClubsInfo(const std::vector<std::string> &clubIds) override;
    FuturePtr<ClubSearchResult> Search(const SearchArgs &searchArgs, const SortArgs &sortArgs,
                                       const PaginationArgs &paginationArgs) override;
    FuturePtr<ClubSearchResult> Search(const ClubSearchLink &link) override;
    FuturePtr<Club> Join(Text clubId, const Value &obj) override;
    FuturePtr<Club> RequestToJoin(Text clubId, const Value &obj, const CustomData &customData) override;
    FuturePtr<Club> AcceptInvite(Text clubId, const Value &obj, const CustomData &customData) override;
    FuturePtr<Club> DeclineInvite(Text clubId) override;
    FuturePtr<Club> Leave(const CustomData &customData) override;
    FuturePtr<Club> AcceptRequest(Text targetPlayerId, const Value &obj, const CustomData &customData) override;
    FuturePtr<Club> Decline(Text targetPlayerId, const CustomData &customData) override;
    FuturePtr<Club> Invite(Text targetPlayerId, const Value &obj) override;
    FuturePtr<Club> UnInvite(Text targetPlayerId) override;
    FuturePtr<Club> UpdateUserRank(Text targetPlayerId, UserRank newRank) override;
    FuturePtr<Club> Kick(Text targetPlayerId, const CustomData &customData) override;
    FuturePtr<Club> Ban(Text targetPlayerId, int64_t durationInSeconds, const Value &obj,
                        const CustomData &customData) override;
    FuturePtr<Club> Unban(Text targetPlayerId) override;
    FuturePtr<Club> UpdateUserData(const Modifications &modifications) override;
    FuturePtr<Club> UpdateClubData(const Modifications &modifications) override;
    FuturePtr<Club> ChangeAttributes(const ClubProperties &clubProperties) override;
    FuturePtr<std::vector<ClubGiftRequest>> GetGiftRequests(const SearchGiftRequestArgs &searchArgs,
                                                            const PaginationArgs &paginationArgs) override;
    FuturePtr<ClubGiftRequest> CreateGiftRequest(const GiftRequestAttributes &attributes,
                                                 const CustomData &analyticsCustomData) override;
    FuturePtr<ClubGiftRequest> GetGiftRequest(Text requestId) override;
    FuturePtr<ClubGiftRequest> GrantGiftRequest(const ClubGiftRequest &giftRequest, int32_t amount,
                                                const CustomData &analyticsCustomData) override;
    FuturePtr<ClubGiftRequest> RedeemGiftRequest(const ClubGiftRequest &giftRequest) override;
    FuturePtr<bool> DeleteGiftRequest(const ClubGiftRequest &giftRequest) override;
    FuturePtr<UserDataBlob> UpdateUserDataBlob(const TextMap &data) override;
    FuturePtr<std::vector<UserDataBlob>> GetUsersDataBlob(const std::vector<std::string> &userIds) override;
    FuturePtr<ChatMessage> SendChatMessage(Text clubId, Text message, const Dictionary &data) override;
    FuturePtr<std::vector<ChatMessage>> GetChatMessages(Text clubId, Text lastMessageId) override;

private:
    static constexpr std::string_view MediaType = "application/vnd.api+json";
    template <typename Body = void>
    using Builder = CommonSdk::HttpRequestBuilder<Body>;
    using PatchRequest = Builder<std::vector<OperationPatch>>;

    // Logs a failure. The playerId is missing if the player couldn't be determined.
    using Complaint = std::function<void(const std::exception_ptr &error, const std::optional<std::string> &playerId)>;
    // What to do with a club that the service has returned: keep its ETag (Tag), update the player's club and rank for
    // analytics (Sender), raise OnClubUpdated (Updated), or forget the player's club and raise OnClubLeft (Left).
    enum Effect { None = 0, Tag = 1, Sender = 2, Updated = 4, Left = 8 };
    struct ClubChange {
        // Missing for the player's own club.
        std::optional<std::string> clubId;
        // Makes the operation that the request sends. May also report it to analytics.
        std::function<ClubOperation(Text playerId)> operation;
        int effects;
        Complaint complaint;
        bool addIfMatchHeader = false;
    };

    // Calls `step` once there is a player. The step sends the request and returns the future of the result.
    template <typename Step>
    auto AsPlayer(Complaint complaint, Step step) {
        const auto player = std::make_shared<std::optional<std::string>>();
        return PlayerId()
            ->Then(
                WhileAlive([player, step = std::move(step)](Text playerId) { return step(player->emplace(playerId)); }))
            ->Catch(Complaining(std::move(complaint), player));
    }
    // Calls `step` without waiting until a player is logged in.
    template <typename Step>
    auto AtOnce(Complaint complaint, Step step) {
        return CommonSdk::CompletedFuture(Executor())
            ->Then(std::move(step))
            ->Catch(Complaining(std::move(complaint), std::make_shared<std::optional<std::string>>()));
    }
    template <typename Res, typename Body>
    CommonSdk::HttpFuture<Res> Fetch(Builder<Body> request) {
        request.Header("Accept", MediaType)
            .Header("Content-Type", std::is_void_v<Body> ? "application/json" : MediaType);
        return Http().Request<Res>(request.Build());
    }
    // Returns the answer's body. Throws a ClubException if the status isn't `success`.
    template <typename Res>
    static const Res &BodyOf(const CommonSdk::HttpResponse<Res> &response, int32_t success) {
        if (response.StatusCode() != success)
            throw ClubException::CreateFromJson(RawText(response));
        return *response.Body();
    }
    // Sends a request and checks the status. The result is what `read` makes of the answer and its headers.
    template <typename Res, typename Body, typename Read>
    auto Exchange(Builder<Body> request, int32_t success, Read read) {
        return Fetch<Res>(std::move(request))
            ->Then(WhileAlive([success, read = std::move(read)](const CommonSdk::HttpResponsePtr<Res> &response) {
                return read(BodyOf(*response, success), response->Headers());
            }));
    }

    // Returns a handler that logs an error through `complaint`, unless it is a ClubException. `player` may be set after
    // this call.
    CommonSdk::IFuture<>::ErrorHandler Complaining(Complaint complaint,
                                                   std::shared_ptr<std::optional<std::string>> player);
    // Returns a function that logs the text, followed by the failure's message.
    Complaint Saying(std::string text);
    // Returns a function that logs the text and the failure's message at debug level, if the player's id is known.
    Complaint Whispering(std::string text);

    FuturePtr<ClubSearchResult> FetchClubs(std::string failure, std::function<Uri()> address);
    PatchRequest CreateHttpRequestBuilder(const Uri &address, const ClubOperation &operation,
                                          bool addIfMatchHeader) const;
    PatchRequest CreateClubRequest(Text clubId, const ClubOperation &operation) const;
    PatchRequest CreateCurrentClubRequest(Text playerId, const ClubOperation &operation, bool addIfMatchHeader) const;
    FuturePtr<Club> Apply(ClubChange change);
    Club TakeOver(const ClubData &resource, const CommonSdk::HttpHeaders &headers, Text playerId, int effects);
    FuturePtr<ClubGiftRequest> PatchGift(const ClubGiftRequest &gift, const OperationPatch &patch);
    Uri ChatAddress(Text clubId) const;

    void RefreshEtag(const CommonSdk::HttpHeaders &headers);
    void RefreshEtagWithClubData(const ClubData &clubData);
    // Updates the player's club and rank for analytics, or clears them if the player is not a member of this club.
    void UpdateAnalyticsSenderInfo(Text senderId, const ClubData *clubData);

    const Uri chatEndpoint;
    const std::shared_ptr<IAnalyticsReporter> reporter;
    const std::shared_ptr<IUserCache> userCache;
    // The ETag of the player's club when it was last seen.
    std::optional<std::string> lastCurrentClubEtag;
};

}
