/*
 * Sends the changes a player can make to a club as HTTP patch requests. The public methods
 * describe their change as data: the club, a function that builds the operation, the effects and
 * the complaint to log on failure. Apply then obtains the player id, builds the operation, picks
 * the address, sends the request and passes the answer with the effects to TakeOver. Analytics
 * reports are made inside the operation function, so they count attempts: they go out once the
 * player id is known but before the server has answered.
 */
#include "ClubsSdk/ClubsService.h"

namespace Kelvane::ClubsSdk {

// Ends with "Message: " so that the error's own text can follow directly, as UnInvite does. For
// example, "join club", "ClubId" and "c1" give "Unable to join club. ClubId:(c1). Message: ".
static std::string FailureWith(std::string_view action, std::string_view kind, std::string_view id) {
    return Format("Unable to {0}. {1}:({2}). Message: ", action, kind, id);
}

// The two helpers differ only for null: WithData still sends an empty "data" object, while
// WithDataIfAny leaves the key out. Joining and requesting to join use the first, the other
// operations the second.
static Dictionary WithData(const Value &obj) { return {{"data", obj.IsNull() ? Dictionary() : obj}}; }
static Dictionary WithDataIfAny(const Value &obj) { return obj.IsNull() ? Dictionary() : WithData(obj); }

ClubsService::PatchRequest ClubsService::CreateHttpRequestBuilder(const Uri &address, const ClubOperation &operation,
                                                                  bool addIfMatchHeader) const {
    PatchRequest request = PatchRequest::Patch(address).Body(operation.Patches);
    // With If-Match the server is to apply the patch only if the club still has the tag we last
    // saw, so a change made by someone else in between is not overwritten. The tag is read when
    // the request is built, not when the change was asked for.
    if (addIfMatchHeader)
        request.Header("If-Match", lastCurrentClubEtag.value_or(""));
    return request;
}

// Addresses a club by its id, which need not be the player's own. The stored tag belongs to the
// current club, so it is not sent here.
ClubsService::PatchRequest ClubsService::CreateClubRequest(Text clubId, const ClubOperation &operation) const {
    return CreateHttpRequestBuilder(Address({"clubs", clubId}), operation, false);
}

// Addresses the club through the player, so the caller needs no club id and the server works out
// which club is meant.
ClubsService::PatchRequest ClubsService::CreateCurrentClubRequest(Text playerId, const ClubOperation &operation,
                                                                  bool addIfMatchHeader) const {
    return CreateHttpRequestBuilder(Address({"users", playerId, "club"}), operation, addIfMatchHeader);
}

// The change is captured by value because the function may run after the caller has returned. The
// inner functions also hold a plain this, so the service has to be alive when they run.
FuturePtr<Club> ClubsService::Apply(ClubChange change) {
    return AsPlayer(change.complaint, [this, change](Text playerId) {
        // Call this once per request: the function may also send an analytics report, and a second
        // call would report the action twice.
        const ClubOperation operation = change.operation(playerId);
        // A club id selects the address by club, and addIfMatchHeader is then ignored. Without an
        // id the request goes to the player's current club.
        auto request = change.clubId ? CreateClubRequest(*change.clubId, operation)
                                     : CreateCurrentClubRequest(playerId, operation, change.addIfMatchHeader);
        return Exchange<CreateClubResponse>(
            std::move(request), 200,
            [this, playerId, effects = change.effects](const CreateClubResponse &answer,
                                                       const CommonSdk::HttpHeaders &headers) {
                return TakeOver(answer.Data, headers, playerId, effects);
            });
    });
}

// Converts seconds to nanoseconds. Zero and negative durations become -1.
int64_t ClubsService::CalculateBanDuration(int64_t durationInSeconds) {
    if (durationInSeconds < 1)
        return -1;
    // The cap is applied before multiplying, since signed overflow is undefined. With a billion
    // nanoseconds to a second, 60 gives 60000000000, and durations above 9223372036 seconds are
    // held at that number.
    return std::min(durationInSeconds, INT64_MAX / NANO_SECONDS_IN_A_SECOND) * NANO_SECONDS_IN_A_SECOND;
}

// --- Joining and leaving ---

FuturePtr<Club> ClubsService::Join(Text clubId, const Value &obj) {
    // The check runs during the caller's own call, before a player id is obtained or anything is
    // reported.
    IsValidObject(obj);
    const auto operation = [=](Text playerId) {
        return ClubOperation::CreateJoinClubOperation(playerId, WithData(obj));
    };
    return Apply({clubId, operation, Tag | Sender | Updated, Saying(FailureWith("join club", "ClubId", clubId))});
}

FuturePtr<Club> ClubsService::RequestToJoin(Text clubId, const Value &obj, const CustomData &customData) {
    IsValidObject(obj);
    const auto operation = [=, this](Text playerId) {
        // Passes the wanted club explicitly, because the stored sender info does not describe a
        // club the player has yet to enter.
        reporter->ReportJoinClubRequested(clubId, customData);
        return ClubOperation::CreateRequestToJoinOperation(playerId, WithData(obj));
    };
    return Apply({clubId, operation, Sender, Saying(FailureWith("request join", "ClubId", clubId))});
}

FuturePtr<Club> ClubsService::AcceptInvite(Text clubId, const Value &obj, const CustomData &customData) {
    IsValidObject(obj);
    const auto operation = [=, this](Text playerId) {
        reporter->ReportJoinRequestAccepted(std::nullopt, customData);
        return ClubOperation::CreateAcceptInviteOperation(playerId, WithDataIfAny(obj));
    };
    return Apply({clubId, operation, Tag | Updated, Saying(FailureWith("accept invite", "ClubId", clubId))});
}

FuturePtr<Club> ClubsService::DeclineInvite(Text clubId) {
    // The operation needs nothing but the player id, so the factory function is passed as it is.
    // Nothing is reported for a declined invite.
    return Apply({clubId, &ClubOperation::CreateDeclineInviteOperation, Updated,
                  Saying(FailureWith("decline invite", "ClubId", clubId))});
}

FuturePtr<Club> ClubsService::Leave(const CustomData &customData) {
    const auto operation = [=, this](Text playerId) {
        // Reported before the request is sent, while the sender info can still name the club that
        // the player is leaving.
        reporter->ReportClubLeft(customData);
        return ClubOperation::CreateLeaveOperation(playerId);
    };
    return Apply({std::nullopt, operation, Left, Saying("Unable to leave club. Message: ")});
}

// --- Running the player's club ---

FuturePtr<Club> ClubsService::AcceptRequest(Text targetPlayerId, const Value &obj, const CustomData &customData) {
    IsValidObject(obj);
    // The player id is ignored here because the operation is about the target. Apply still uses it
    // for the address, which is how the server knows whose club is changed. The other methods that
    // act on a target work the same way.
    const auto operation = [=, this](Text) {
        reporter->ReportJoinRequestAccepted(targetPlayerId, customData);
        return ClubOperation::CreateAcceptRequestOperation(targetPlayerId, WithDataIfAny(obj));
    };
    return Apply({std::nullopt, operation, Tag | Sender | Updated,
                  Saying(FailureWith("accept request", "PlayerId", targetPlayerId))});
}

FuturePtr<Club> ClubsService::Decline(Text targetPlayerId, const CustomData &customData) {
    const auto operation = [=, this](Text) {
        reporter->ReportJoinRequestDenied(targetPlayerId, customData);
        return ClubOperation::CreateDeclineRequestOperation(targetPlayerId);
    };
    return Apply({std::nullopt, operation, Tag | Sender | Updated,
                  Saying(FailureWith("decline invite to player", "PlayerId", targetPlayerId))});
}

FuturePtr<Club> ClubsService::Invite(Text targetPlayerId, const Value &obj) {
    IsValidObject(obj);
    const auto operation = [=, this](Text) {
        reporter->ReportUserInvitedToClub(targetPlayerId);
        return ClubOperation::CreateInviteOperation(targetPlayerId, WithDataIfAny(obj));
    };
    return Apply({std::nullopt, operation, Tag | Sender | Updated,
                  Saying(FailureWith("invite player", "PlayerId", targetPlayerId))});
}

FuturePtr<Club> ClubsService::UnInvite(Text targetPlayerId) {
    // Written out instead of using Saying because the wording depends on whether a player id was
    // known when the error came.
    const auto complaint = [=, this](const std::exception_ptr &error, const std::optional<std::string> &playerId) {
        const std::string_view action = playerId ? "un uninvite player" : "uninvite player";
        LogFailure(error, FailureWith(action, "PlayerId", targetPlayerId) + MessageOf(error));
    };
    const auto operation = [=](Text) { return ClubOperation::CreateUnInviteOperation(targetPlayerId); };
    return Apply({std::nullopt, operation, Tag | Updated, complaint});
}

FuturePtr<Club> ClubsService::UpdateUserRank(Text targetPlayerId, UserRank newRank) {
    const auto operation = [=](Text) { return ClubOperation::CreateUpdateRankOperation(targetPlayerId, newRank); };
    return Apply({std::nullopt, operation, Tag | Updated,
                  Saying(Format("Unable to update rank. PlayerId:({0}). NewRank({1}). Message: ", targetPlayerId,
                                NameOf(newRank)))});
}

FuturePtr<Club> ClubsService::Kick(Text targetPlayerId, const CustomData &customData) {
    const auto operation = [=, this](Text) {
        reporter->ReportUserKickedOutFromClub(targetPlayerId, customData);
        return ClubOperation::CreateKickOperation(targetPlayerId);
    };
    return Apply({std::nullopt, operation, Tag | Sender | Updated,
                  Saying(FailureWith("kick player", "PlayerId", targetPlayerId))});
}

FuturePtr<Club> ClubsService::Ban(Text targetPlayerId, int64_t durationInSeconds, const Value &obj,
                                  const CustomData &customData) {
    IsValidObject(obj);
    const auto operation = [=, this](Text) {
        // This is a new dictionary with the caller's object nested under "data", so adding the
        // duration does not alter that object. Without an object the operation carries the
        // duration alone.
        const Dictionary ban = WithDataIfAny(obj);
        ban.Add("duration", CalculateBanDuration(durationInSeconds));
        // A ban has no event of its own; analytics sees it as a kick.
        reporter->ReportUserKickedOutFromClub(targetPlayerId, customData);
        return ClubOperation::CreateBanOperation(targetPlayerId, ban);
    };
    return Apply(
        {std::nullopt, operation, Tag | Updated, Saying(FailureWith("ban player", "PlayerId", targetPlayerId))});
}

FuturePtr<Club> ClubsService::Unban(Text targetPlayerId) {
    const auto operation = [=](Text) { return ClubOperation::CreateUnBanOperation(targetPlayerId); };
    return Apply(
        {std::nullopt, operation, Tag | Updated, Saying(FailureWith("unban player", "PlayerId", targetPlayerId))});
}

FuturePtr<Club> ClubsService::UpdateUserData(const Modifications &modifications) {
    // Unlike the operations on a target, this one uses the player id, as players change their own
    // data here.
    const auto operation = [=](Text playerId) {
        return ClubOperation::CreateUpdateUserDataOperation(playerId, modifications);
    };
    return Apply({std::nullopt, operation, Tag | Updated, Saying("Unable to update user data. Message: ")});
}

FuturePtr<Club> ClubsService::UpdateClubData(const Modifications &modifications) {
    // Throws straight from the call and not through the future, so callers have to handle both.
    // The tag must already be there because this change is sent with If-Match.
    if (!lastCurrentClubEtag)
        throw ClubException(
            "Etag header is null, ensure to first fetch the latest club data using GetClub or GetUser.");
    const auto operation = [=](Text) { return ClubOperation::CreateUpdateClubDataOperation(modifications); };
    // The final true asks for the If-Match header. No other change in this file sets it.
    return Apply({std::nullopt, operation, Tag | Updated, Saying("Unable to update club data. Message: "), true});
}

FuturePtr<Club> ClubsService::ChangeAttributes(const ClubProperties &clubProperties) {
    // Sent without If-Match, so unlike UpdateClubData it works without a stored tag and is not
    // checked against one.
    const auto operation = [=](Text) { return ClubOperation::CreateChangeClubAttributesOperation(clubProperties); };
    return Apply({std::nullopt, operation, Tag | Updated, Saying("Unable to change attributes. Message: ")});
}

}
