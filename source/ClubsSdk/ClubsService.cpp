/*
 * Holds the parts that the client's operations share: failure handlers, and the upkeep of the
 * player's club after an answer. TakeOver is the centre, applying the effects chosen by the caller
 * to the ETag, the cache, the analytics sender and the events.
 */
#include "ClubsSdk/ClubsService.h"

namespace Kelvane::ClubsSdk {

ClubsService::ClubsService(SocialFrameSdk::ClientParts parts, Uri chatEndpoint,
                           std::shared_ptr<IAnalyticsReporter> reporter, std::shared_ptr<IUserCache> userCache)
    : SocialClient(std::move(parts), "Kelvane.ClubsSdk.ClubsService"), chatEndpoint(std::move(chatEndpoint)),
      reporter(std::move(reporter)), userCache(std::move(userCache)) {}

CommonSdk::IFuture<>::ErrorHandler ClubsService::Complaining(Complaint complaint,
                                                             std::shared_ptr<std::optional<std::string>> player) {
    return {this, [complaint = std::move(complaint), player = std::move(player)](const std::exception_ptr &error) {
                // The player is read when the failure happens, not when the handler is made, since
                // AsPlayer fills it in between.
                if (!ClubException::In(error))
                    complaint(error, *player);
            }};
}

ClubsService::Complaint ClubsService::Saying(std::string text) {
    return [this, text = std::move(text)](const std::exception_ptr &error, const auto &) {
        LogFailure(error, text + MessageOf(error));
    };
}

ClubsService::Complaint ClubsService::Whispering(std::string text) {
    return [this, text = std::move(text)](const std::exception_ptr &error, const auto &playerId) {
        // With AtOnce the id stays empty, so nothing would be logged there.
        if (playerId)
            Log().Debug(text + MessageOf(error));
    };
}

Club ClubsService::TakeOver(const ClubData &resource, const CommonSdk::HttpHeaders &headers, Text playerId,
                            int effects) {
    if (effects & Tag)
        RefreshEtag(headers);
    if (effects & Sender)
        UpdateAnalyticsSenderInfo(playerId, &resource);
    // Comes after Tag and Sender, so leaving wins if they are combined.
    if (effects & Left) {
        userCache->Delete();
        lastCurrentClubEtag.reset();
        UpdateAnalyticsSenderInfo(playerId, nullptr);
    }
    const Club club = ClubBuilder::CreateClub(resource);
    // Raised last, so listeners see the updated state. Tag | Sender is 3, which shares no bit with
    // Updated | Left, 12, and raises nothing. With both bits set, OnClubLeft is chosen.
    if (effects & (Updated | Left))
        Raise(effects & Left ? OnClubLeft : OnClubUpdated, club);
    return club;
}

void ClubsService::RefreshEtag(const CommonSdk::HttpHeaders &headers) {
    // Without the header the previous tag is kept.
    if (const std::optional<std::string> tag = headers.Find("Etag"))
        lastCurrentClubEtag = tag;
    else
        Log().Error("[RefreshEtag] The response does not contains the etag header.");
}

void ClubsService::RefreshEtagWithClubData(const ClubData &clubData) {
    // Unlike RefreshEtag, this clears the tag if the club brings none.
    lastCurrentClubEtag = clubData.Meta ? clubData.Meta->Etag : std::nullopt;
}

void ClubsService::UpdateAnalyticsSenderInfo(Text senderId, const ClubData *clubData) {
    // The membership test also protects at(), which needs an existing key.
    if (clubData && clubData->Attributes && clubData->Attributes->Users.contains(senderId))
        reporter->UpdateSenderInfo(clubData->Id, clubData->Attributes->Users.at(senderId).Rank);
    else
        reporter->ClearSenderInfo();
}

}
