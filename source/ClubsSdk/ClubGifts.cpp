/*
 * Lists, creates, fetches, grants, redeems and deletes gift requests over HTTP. Granting and
 * redeeming share PatchGift, which sends one patch operation to the request's own address. Listing
 * waits for a player through AsPlayer, while the other operations start through AtOnce. Some
 * analytics reports go out before the request is sent, others once the service has answered, so
 * the order of steps decides what gets reported.
 */
#include "ClubsSdk/ClubsService.h"

namespace Kelvane::ClubsSdk {

// The deduced return type is not a reference, so Data is copied out of the answer. Being generic,
// this reads a list as well as a single gift request.
static constexpr auto giftsIn = [](const auto &answer, const CommonSdk::HttpHeaders &) { return answer.Data; };

FuturePtr<std::vector<ClubGiftRequest>> ClubsService::GetGiftRequests(const SearchGiftRequestArgs &searchArgs,
                                                                      const PaginationArgs &paginationArgs) {
    return AsPlayer(Saying("Unable to get gift requests. Message: "), [=, this](Text) {
        return Exchange<FetchClubGiftRequestsResponse>(
            Builder<>::Get(WithQuery(Address({"requests"}), searchArgs, paginationArgs)), 200, giftsIn);
    });
}

FuturePtr<ClubGiftRequest> ClubsService::CreateGiftRequest(const GiftRequestAttributes &attributes,
                                                           const CustomData &analyticsCustomData) {
    return AtOnce(Saying("Unable to create gift requests. Message: "), [=, this] {
        const CreateGiftRequestBody body{ClubGiftRequestPostApi(attributes)};
        return Exchange<GetSingleClubGiftRequestResponse>(
            Builder<CreateGiftRequestBody>::Post(Address({"requests"})).Body(body), 201,
            [=, this](const GetSingleClubGiftRequestResponse &answer, const CommonSdk::HttpHeaders &) {
                // Exchange has checked for 201 by now, so a refused creation isn't reported. The
                // report gets the request as the service returned it.
                reporter->ReportGiftRequestCreated(answer.Data, analyticsCustomData);
                return answer.Data;
            });
    });
}

FuturePtr<ClubGiftRequest> ClubsService::GetGiftRequest(Text requestId) {
    return AtOnce(Saying("Unable to get gift requests. Message: "), [=, this] {
        return Exchange<GetSingleClubGiftRequestResponse>(Builder<>::Get(Address({"requests", requestId})), 200,
                                                          giftsIn);
    });
}

FuturePtr<ClubGiftRequest> ClubsService::GrantGiftRequest(const ClubGiftRequest &giftRequest, int32_t amount,
                                                          const CustomData &analyticsCustomData) {
    return AtOnce(Saying("Unable to grant gift requests. Message: "), [=, this] {
        reporter->ReportGiftRequestGranted(giftRequest, analyticsCustomData);
        // With an amount of 5 this adds {"giftedAmount": 5} to giftResponses.
        return PatchGift(giftRequest, {OperationType::Add, "giftResponses", Dictionary{{"giftedAmount", amount}}});
    });
}

FuturePtr<ClubGiftRequest> ClubsService::RedeemGiftRequest(const ClubGiftRequest &giftRequest) {
    return AtOnce(Saying("Unable to redeem gift requests. Message: "), [=, this] {
        reporter->ReportGiftRequestRedeemed(giftRequest);
        return PatchGift(giftRequest, {OperationType::Add, "state", "redeemed"})
            ->Then(WhileAlive([this](const ClubGiftRequest &redeemed) {
                // Runs after a 200, so a successful redemption makes two reports: redeemed with
                // the caller's gift request, then accepted with the service's.
                reporter->ReportGiftRequestAccepted(redeemed);
                return redeemed;
            }));
    });
}

FuturePtr<bool> ClubsService::DeleteGiftRequest(const ClubGiftRequest &giftRequest) {
    return AtOnce(Saying("Unable to delete gift requests. Message: "), [=, this] {
        reporter->ReportGiftRequestCanceled(giftRequest);
        // Success is 204 here, which has no content. Exchange would dereference the body, so the
        // status is checked by hand.
        return Fetch<void>(Builder<>::Delete(Address({"requests", giftRequest.Id})))
            ->Then([](const CommonSdk::HttpResponsePtr<> &response) {
                if (response->StatusCode() != 204)
                    throw ClubException("Error deleting gift request");
                return true;
            });
    });
}

FuturePtr<ClubGiftRequest> ClubsService::PatchGift(const ClubGiftRequest &gift, const OperationPatch &patch) {
    // The false leaves out If-Match: the ETag kept by the client belongs to the player's club, not
    // to a gift.
    return Exchange<GetSingleClubGiftRequestResponse>(
        CreateHttpRequestBuilder(Address({"requests", gift.Id}), ClubOperation::CreateClubOperation({patch}), false),
        200, giftsIn);
}

}
