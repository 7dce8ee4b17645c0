/*
 * Turns club actions and the stages of gift requests into named analytics events made of key-value
 * fields. Club reports go through TrackAction and gift reports through TrackGift; both end in the
 * virtual Track, where the subclass decides how the event is delivered. The club and rank come
 * from the stored senderInfo, so UpdateSenderInfo has to run before a report that should name the
 * player's club. Creating a club and asking to join one pass a sender of their own instead.
 */
#include "ClubsSdk/AnalyticsReporter.h"

#include "Foundation/Lenient.h"
#include "GameServices/Client.h"
#include "GameServices/GS.h"
#include "GameServices/analytics/Analytics.h"

namespace Kelvane::ClubsSdk {

using ClubActionType = AbstractAnalyticsReporter::ClubActionType;
using ClubGiftRequestActionType = AbstractAnalyticsReporter::ClubGiftRequestActionType;
using GiftRequestResultType = AbstractAnalyticsReporter::GiftRequestResultType;

constexpr std::string_view EVENT_KEY_MEMBER_TYPE = "memberType";
constexpr std::string_view EVENT_KEY_TARGET_USER_IDENTIFIER = "targetUserIdentifier";
constexpr std::string_view EVENT_KEY_ACTION = "action";
constexpr std::string_view EVENT_KEY_CLUB_ID = "clubId";
constexpr std::string_view EVENT_KEY_REQUEST_ID = "requestId";
// Serves twice: as the key looked up in the gift's metadata and as the key written to the event,
// so changing the text changes both.
constexpr std::string_view EVENT_KEY_REQUEST_UUID = "itemActionUUID";
constexpr std::string_view CLUB_GIFT_REQUEST_ACTION_ITEMS = "actionsItems";
constexpr std::string_view CLUB_GIFT_REQUEST_ACCEPTED_GIFTS = "acceptedGifts";
constexpr std::string_view CLUB_GIFT_REQUEST_REQUESTED_ITEMS = "requestedItems";
constexpr std::string_view TARGET_USER_ID_KEY_TYPE = "type";
constexpr std::string_view TARGET_USER_ID_KEY_VALUE = "value";
constexpr std::string_view TARGET_USER_ID_VALUE_TYPE = "PlayerId";
constexpr std::string_view CLUB_GIFT_REQUEST_RESULT = "result";

// The event names are separate from the action names sent inside the event: a join request goes
// out as REQUEST_JOIN with the action RequestJoinClub.
constexpr std::string_view EVENT_NAME_REQUEST_CREATE_CLUB = "CREATE_CLUB";
constexpr std::string_view EVENT_NAME_REQUEST_JOIN_CLUB = "REQUEST_JOIN";
constexpr std::string_view EVENT_NAME_ACCEPT_JOIN_REQUEST = "ACCEPT_JOIN";
constexpr std::string_view EVENT_NAME_DENY_JOIN_REQUEST = "DENY_JOIN";
constexpr std::string_view EVENT_NAME_LEAVE_CLUB = "LEAVE_CLUB";
constexpr std::string_view EVENT_NAME_INVITE_TO_CLUB = "INVITE_TO_CLUB";
constexpr std::string_view EVENT_NAME_KICK_OUT_FROM_CLUB = "KICK_OUT_FROM_CLUB";
constexpr std::string_view EVENT_NAME_CREATE_GIFT_REQUEST = "CREATE_GIFT_REQUEST";
constexpr std::string_view EVENT_NAME_GRANT_GIFT_REQUEST = "GRANT_GIFT_REQUEST";
constexpr std::string_view EVENT_NAME_REDEEM_GIFT_REQUEST = "REDEEM_GIFT_REQUEST";
constexpr std::string_view EVENT_NAME_COMPLETE_GIFT_REQUEST = "COMPLETE_GIFT_REQUEST";
constexpr std::string_view EVENT_NAME_CANCEL_GIFT_REQUEST = "CANCEL_GIFT_REQUEST";

// Wraps the id in a dictionary that also tells its type. Without an id the dictionary is still
// built, with a null value, so the event differs from one that has no target at all, where the
// whole field is null.
static Value TargetOf(const std::optional<std::string> &playerId) {
    return Dictionary{{TARGET_USER_ID_KEY_TYPE, TARGET_USER_ID_VALUE_TYPE},
                      {TARGET_USER_ID_KEY_VALUE, playerId ? Value(*playerId) : Value()}};
}

// Returns the text under the key, or null.
static Value MetadataOf(const ClubGiftRequest &gift, std::string_view key) {
    const auto text = Lenient<std::string>(gift.Attributes.Metadata, key);
    return text ? Value(*text) : Value();
}

// Missing metadata shows up here as null fields. Such a dictionary is not sent, because TrackGift
// checks the same two keys before it tracks.
static Dictionary QuantityOf(const ClubGiftRequest &gift, const Value &quantity) {
    return {{"resourceClass", MetadataOf(gift, "resourceClass")},
            {"resourceUsageType", MetadataOf(gift, "resourceUsageType")},
            {"quantity", quantity}};
}

// The request type becomes the key, so a request of type "wood" with quantity 5 gives {"wood":
// {..., "quantity": 5}}. The caller chooses which amount counts: the requested or the gifted one.
static Dictionary ItemsOf(const ClubGiftRequest &gift, int32_t quantity) {
    return {{gift.Attributes.RequestType, QuantityOf(gift, quantity)}};
}

// Shared by the grant report and by the two reports that end a request, so these carry the same
// item fields.
static Dictionary WhatWasGiven(const ClubGiftRequest &gift) {
    const Dictionary fields;
    // The UUID is optional: without it the key is left out rather than sent as null, and the event
    // still goes out.
    if (const Value uuid = MetadataOf(gift, EVENT_KEY_REQUEST_UUID); !uuid.IsNull())
        fields.Add(EVENT_KEY_REQUEST_UUID, uuid);
    fields.Add(CLUB_GIFT_REQUEST_ACTION_ITEMS, ItemsOf(gift, gift.Attributes.GiftedAmount));
    return fields;
}

void AbstractAnalyticsReporter::ReportCreateClubRequested(const CustomData &) {
    // A blank sender gives a null club and the rank Other, whatever senderInfo holds at the time,
    // as the new club has no id yet.
    TrackAction(EVENT_NAME_REQUEST_CREATE_CLUB, ClubActionType::RequestCreateClub, SenderInfo());
}

void AbstractAnalyticsReporter::ReportClubLeft(const CustomData &) {
    // Reads the stored club, so this has to run before the sender info is cleared or replaced;
    // otherwise the event would not name the club that is being left.
    TrackAction(EVENT_NAME_LEAVE_CLUB, ClubActionType::LeaveClub, senderInfo);
}

void AbstractAnalyticsReporter::ReportJoinClubRequested(Id clubId, const CustomData &) {
    // Names the club the player wants to enter, with the rank NonMember, and leaves the stored
    // senderInfo as it is.
    TrackAction(EVENT_NAME_REQUEST_JOIN_CLUB, ClubActionType::RequestJoinClub, {clubId, UserRank::NonMember});
}

void AbstractAnalyticsReporter::ReportJoinRequestAccepted(const std::optional<std::string> &targetPlayerId,
                                                          const CustomData &) {
    TrackAction(EVENT_NAME_ACCEPT_JOIN_REQUEST, ClubActionType::AcceptJoinRequest, senderInfo,
                TargetOf(targetPlayerId));
}

void AbstractAnalyticsReporter::ReportJoinRequestDenied(Id targetPlayerId, const CustomData &) {
    TrackAction(EVENT_NAME_DENY_JOIN_REQUEST, ClubActionType::DenyJoinRequest, senderInfo, TargetOf(targetPlayerId));
}

void AbstractAnalyticsReporter::ReportUserInvitedToClub(Id targetPlayerId) {
    TrackAction(EVENT_NAME_INVITE_TO_CLUB, ClubActionType::InviteToClub, senderInfo, TargetOf(targetPlayerId));
}

void AbstractAnalyticsReporter::ReportUserKickedOutFromClub(Id targetPlayerId, const CustomData &) {
    TrackAction(EVENT_NAME_KICK_OUT_FROM_CLUB, ClubActionType::KickOutFromClub, senderInfo, TargetOf(targetPlayerId));
}

void AbstractAnalyticsReporter::ReportGiftRequestCreated(const ClubGiftRequest &giftRequest, const CustomData &) {
    // At this stage the amount asked for is what matters, so the items use RequestAmount, while
    // the later stages use GiftedAmount.
    TrackGift(EVENT_NAME_CREATE_GIFT_REQUEST, ClubGiftRequestActionType::CreateGiftRequest, giftRequest,
              {{CLUB_GIFT_REQUEST_REQUESTED_ITEMS, ItemsOf(giftRequest, giftRequest.Attributes.RequestAmount)}});
}

void AbstractAnalyticsReporter::ReportGiftRequestGranted(const ClubGiftRequest &giftRequest, const CustomData &) {
    TrackGift(EVENT_NAME_GRANT_GIFT_REQUEST, ClubGiftRequestActionType::GrantGiftRequest, giftRequest,
              WhatWasGiven(giftRequest));
}

void AbstractAnalyticsReporter::ReportGiftRequestRedeemed(const ClubGiftRequest &giftRequest) {
    // The event name tells redeeming from canceling, but the action of both is
    // CompleteGiftRequest; the result field tells them apart as well.
    TrackEndOfGift(EVENT_NAME_REDEEM_GIFT_REQUEST, giftRequest, GiftRequestResultType::GiftRequestRedeemed);
}

void AbstractAnalyticsReporter::ReportGiftRequestAccepted(const ClubGiftRequest &giftRequest) {
    const List accepted;
    // Adds one entry per response without summing by user: two responses of 2 and 3 from the same
    // player give two entries. With no responses an empty list is sent.
    for (const GiftResponse &response : giftRequest.Attributes.GiftResponses)
        accepted.Add(Dictionary{{"resourceQuantity", QuantityOf(giftRequest, response.GiftedAmount)},
                                {"userId", response.GiftedBy}});
    // Uses the same action as a redeemed or canceled request, but has neither a result nor the
    // gifted items; the list of accepted gifts takes their place.
    TrackGift(EVENT_NAME_COMPLETE_GIFT_REQUEST, ClubGiftRequestActionType::CompleteGiftRequest, giftRequest,
              {{CLUB_GIFT_REQUEST_ACCEPTED_GIFTS, accepted}});
}

void AbstractAnalyticsReporter::ReportGiftRequestCanceled(const ClubGiftRequest &giftRequest) {
    TrackEndOfGift(EVENT_NAME_CANCEL_GIFT_REQUEST, giftRequest, GiftRequestResultType::GiftRequestCanceled);
}

// Takes the sender as a parameter instead of reading senderInfo, which lets the create and join
// reports replace it. The target key is present even when the action has no target, with null as
// its value.
void AbstractAnalyticsReporter::TrackAction(std::string_view eventName, ClubActionType action, const SenderInfo &sender,
                                            const Value &target) {
    Track(eventName, {{EVENT_KEY_MEMBER_TYPE, NameOf(sender.UserRank)},
                      {EVENT_KEY_ACTION, NameOf(action)},
                      {EVENT_KEY_CLUB_ID, sender.ClubId},
                      {EVENT_KEY_TARGET_USER_IDENTIFIER, target}});
}

void AbstractAnalyticsReporter::TrackGift(std::string_view eventName, ClubGiftRequestActionType action,
                                          const ClubGiftRequest &gift, const Dictionary &further) {
    // Without both the class and the usage type the gift is dropped silently, whichever stage is
    // reported. The check sits here because every gift report passes through this method.
    if (MetadataOf(gift, "resourceClass").IsNull() || MetadataOf(gift, "resourceUsageType").IsNull())
        return;
    // The club is that of the stored sender, not something read from the gift, so after
    // ClearSenderInfo the event has a null club id.
    const Dictionary fields{
        {EVENT_KEY_ACTION, NameOf(action)}, {EVENT_KEY_CLUB_ID, senderInfo.ClubId}, {EVENT_KEY_REQUEST_ID, gift.Id}};
    // The extra keys that the callers in this class pass differ from the three above. A new extra
    // field should keep to that, so that two values do not meet under one key.
    for (const auto &[key, value] : further)
        fields.Add(key, value);
    Track(eventName, fields);
}

void AbstractAnalyticsReporter::TrackEndOfGift(std::string_view eventName, const ClubGiftRequest &gift,
                                               GiftRequestResultType result) {
    const Dictionary further = WhatWasGiven(gift);
    // Passes the enum value itself, whereas the action is turned into text with NameOf first.
    further.Add(CLUB_GIFT_REQUEST_RESULT, result);
    TrackGift(eventName, ClubGiftRequestActionType::CompleteGiftRequest, gift, further);
}

void QuorvantAnalyticsReporter::Track(std::string_view eventName, const Dictionary &fields) {
    // The shared pointer keeps the client alive during the call. If there is no client yet, or no
    // longer, the event is lost: nothing is queued for later.
    if (const std::shared_ptr<gs::Client> client = gs::GS::GetAPI())
        client->Analytics().TrackEvent(std::string(eventName), fields, true);
}

// These tables pair the enum values with their text names. A new enumerator needs an entry here as
// well as in the header.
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
