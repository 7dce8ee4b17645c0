#include "ClubsSdk/AnalyticsReporter.h"

#include "GameServices/Client.h"
#include "GameServices/GS.h"
#include "GameServices/analytics/Analytics.h"

namespace Kelvane::ClubsSdk {

using ClubActionType = AbstractAnalyticsReporter::ClubActionType;
using ClubGiftRequestActionType = AbstractAnalyticsReporter::ClubGiftRequestActionType;
using GiftRequestResultType = AbstractAnalyticsReporter::GiftRequestResultType;

static Value TargetOf(const std::optional<std::string> &playerId) {
    return Dictionary{{"type", "PlayerId"}, {"value", playerId ? Value(*playerId) : Value()}};
}

// As a text, or null.
static Value MetadataOf(const ClubGiftRequest &gift, std::string_view key) {
    const Value *value = gift.Attributes.Metadata ? gift.Attributes.Metadata.Find(key) : nullptr;
    const std::optional<std::string> text = value && !value->IsNull() ? TryConvert<std::string>(*value) : std::nullopt;
    return text ? Value(*text) : Value();
}

static Dictionary QuantityOf(const ClubGiftRequest &gift, const Value &quantity) {
    return {{"resourceClass", MetadataOf(gift, "resourceClass")},
            {"resourceUsageType", MetadataOf(gift, "resourceUsageType")},
            {"quantity", quantity}};
}

static Dictionary ItemsOf(const ClubGiftRequest &gift, int32_t quantity) {
    return {{gift.Attributes.RequestType, QuantityOf(gift, quantity)}};
}

static Dictionary WhatWasGiven(const ClubGiftRequest &gift) {
    const Dictionary fields;
    if (const Value uuid = MetadataOf(gift, "itemActionUUID"); !uuid.IsNull())
        fields.Add("itemActionUUID", uuid);
    fields.Add("actionsItems", ItemsOf(gift, gift.Attributes.GiftedAmount));
    return fields;
}

void AbstractAnalyticsReporter::ReportCreateClubRequested(const CustomData &) {
    TrackAction("CREATE_CLUB", ClubActionType::RequestCreateClub, SenderInfo());
}

void AbstractAnalyticsReporter::ReportClubLeft(const CustomData &) {
    TrackAction("LEAVE_CLUB", ClubActionType::LeaveClub, senderInfo);
}

void AbstractAnalyticsReporter::ReportJoinClubRequested(Id clubId, const CustomData &) {
    TrackAction("REQUEST_JOIN", ClubActionType::RequestJoinClub, {clubId, UserRank::NonMember});
}

void AbstractAnalyticsReporter::ReportJoinRequestAccepted(const std::optional<std::string> &targetPlayerId,
                                                          const CustomData &) {
    TrackAction("ACCEPT_JOIN", ClubActionType::AcceptJoinRequest, senderInfo, TargetOf(targetPlayerId));
}

void AbstractAnalyticsReporter::ReportJoinRequestDenied(Id targetPlayerId, const CustomData &) {
    TrackAction("DENY_JOIN", ClubActionType::DenyJoinRequest, senderInfo, TargetOf(targetPlayerId));
}

void AbstractAnalyticsReporter::ReportUserInvitedToClub(Id targetPlayerId) {
    TrackAction("INVITE_TO_CLUB", ClubActionType::InviteToClub, senderInfo, TargetOf(targetPlayerId));
}

void AbstractAnalyticsReporter::ReportUserKickedOutFromClub(Id targetPlayerId, const CustomData &) {
    TrackAction("KICK_OUT_FROM_CLUB", ClubActionType::KickOutFromClub, senderInfo, TargetOf(targetPlayerId));
}

void AbstractAnalyticsReporter::ReportGiftRequestCreated(const ClubGiftRequest &giftRequest, const CustomData &) {
    TrackGift("CREATE_GIFT_REQUEST", ClubGiftRequestActionType::CreateGiftRequest, giftRequest,
              {{"requestedItems", ItemsOf(giftRequest, giftRequest.Attributes.RequestAmount)}});
}

void AbstractAnalyticsReporter::ReportGiftRequestGranted(const ClubGiftRequest &giftRequest, const CustomData &) {
    TrackGift("GRANT_GIFT_REQUEST", ClubGiftRequestActionType::GrantGiftRequest, giftRequest,
              WhatWasGiven(giftRequest));
}

void AbstractAnalyticsReporter::ReportGiftRequestRedeemed(const ClubGiftRequest &giftRequest) {
    TrackEndOfGift("REDEEM_GIFT_REQUEST", giftRequest, GiftRequestResultType::GiftRequestRedeemed);
}

void AbstractAnalyticsReporter::ReportGiftRequestAccepted(const ClubGiftRequest &giftRequest) {
    const List accepted;
    for (const GiftResponse &response : giftRequest.Attributes.GiftResponses)
        accepted.Add(Dictionary{{"resourceQuantity", QuantityOf(giftRequest, response.GiftedAmount)},
                                {"userId", response.GiftedBy}});
    TrackGift("COMPLETE_GIFT_REQUEST", ClubGiftRequestActionType::CompleteGiftRequest, giftRequest,
              {{"acceptedGifts", accepted}});
}

void AbstractAnalyticsReporter::ReportGiftRequestCanceled(const ClubGiftRequest &giftRequest) {
    TrackEndOfGift("CANCEL_GIFT_REQUEST", giftRequest, GiftRequestResultType::GiftRequestCanceled);
}

void AbstractAnalyticsReporter::TrackAction(std::string_view eventName, ClubActionType action, const SenderInfo &sender,
                                            const Value &target) {
    Track(eventName, {{"memberType", NameOf(sender.UserRank)},
                      {"action", NameOf(action)},
                      {"clubId", sender.ClubId},
                      {"targetUserIdentifier", target}});
}

void AbstractAnalyticsReporter::TrackGift(std::string_view eventName, ClubGiftRequestActionType action,
                                          const ClubGiftRequest &gift, const Dictionary &further) {
    if (MetadataOf(gift, "resourceClass").IsNull() || MetadataOf(gift, "resourceUsageType").IsNull())
        return;
    const Dictionary fields{{"action", NameOf(action)}, {"clubId", senderInfo.ClubId}, {"requestId", gift.Id}};
    for (const auto &[key, value] : further)
        fields.Add(key, value);
    Track(eventName, fields);
}

void AbstractAnalyticsReporter::TrackEndOfGift(std::string_view eventName, const ClubGiftRequest &gift,
                                               GiftRequestResultType result) {
    const Dictionary further = WhatWasGiven(gift);
    further.Add("result", result);
    TrackGift(eventName, ClubGiftRequestActionType::CompleteGiftRequest, gift, further);
}

void QuorvantAnalyticsReporter::Track(std::string_view eventName, const Dictionary &fields) {
    if (const std::shared_ptr<gs::Client> client = gs::GS::GetAPI())
        client->Analytics().TrackEvent(std::string(eventName), fields, true);
}

DESCRIBED_ENUM(ClubActionType, "Kelvane.ClubsSdk.AbstractAnalyticsReporter.ClubActionType",
               {"RequestCreateClub", ClubActionType::RequestCreateClub},
               {"RequestJoinClub", ClubActionType::RequestJoinClub},
               {"AcceptJoinRequest", ClubActionType::AcceptJoinRequest},
               {"DenyJoinRequest", ClubActionType::DenyJoinRequest}, {"LeaveClub", ClubActionType::LeaveClub},
               {"InviteToClub", ClubActionType::InviteToClub}, {"KickOutFromClub", ClubActionType::KickOutFromClub})
DESCRIBED_ENUM(ClubGiftRequestActionType, "Kelvane.ClubsSdk.AbstractAnalyticsReporter.ClubGiftRequestActionType",
               {"CreateGiftRequest", ClubGiftRequestActionType::CreateGiftRequest},
               {"GrantGiftRequest", ClubGiftRequestActionType::GrantGiftRequest},
               {"CompleteGiftRequest", ClubGiftRequestActionType::CompleteGiftRequest})
DESCRIBED_ENUM(GiftRequestResultType, "Kelvane.ClubsSdk.AbstractAnalyticsReporter.GiftRequestResultType",
               {"GiftRequestRedeemed", GiftRequestResultType::GiftRequestRedeemed},
               {"GiftRequestCanceled", GiftRequestResultType::GiftRequestCanceled})

}
