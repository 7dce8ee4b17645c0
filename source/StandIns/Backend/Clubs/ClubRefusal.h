/*
 * Turns a broken club rule into the answer that the client gets. The table gives each rule its
 * values, RefuseIf tests a condition and throws a ClubRefusal, and the refusal builds its JSON
 * from the rule and a sentence for the case at hand. The exception leaves the method that made the
 * check, so nothing after a failed RefuseIf runs there.
 */
#pragma once

#include "StandIns/Backend/Http/Exchange.h"

namespace StandIns {

// A reason for which the clubs service refuses a request. The refusal contains these values.
struct ClubRule {
    // Not unique: AlreadyRequested and GiftRequestOpen share 13, and only the title tells them
    // apart.
    int subtype;
    // Goes out twice, as the status of the answer and as statusCode in its body.
    int status;
    const char *title;
};

namespace ClubRules {
constexpr ClubRule InAnotherClub{3, 409, "UserInAnotherClubException"};
constexpr ClubRule ClubNotFound{4, 404, "ClubNotFoundException"};
constexpr ClubRule UserNotFound{5, 404, "UserNotFoundException"};
constexpr ClubRule TagMismatch{6, 412, "CasMismatchException"};
constexpr ClubRule InsufficientPermission{7, 403, "InsufficientPermissionException"};
constexpr ClubRule NameTaken{8, 409, "ClubNameAlreadyExistsException"};
constexpr ClubRule ClubFull{9, 409, "UsersLimitReachedException"};
constexpr ClubRule AlreadyRequested{13, 409, "RequestAlreadyExistsException"};
constexpr ClubRule GiftRequestOpen{13, 409, "UserAlreadyHasAnActiveGiftRequestException"};
constexpr ClubRule NotProtected{14, 400, "RequestToJoinNonProtectedClubException"};
constexpr ClubRule NeedlessInPublicClub{15, 400, "UnsupportedOperationOnPublicClubException"};
constexpr ClubRule RemovesAnotherUser{16, 403, "RemoveAnotherUserException"};
constexpr ClubRule NotOwned{17, 403, "GetNotOwnedDataException"};
constexpr ClubRule AlreadyInvited{22, 409, "UserAlreadyInvitedException"};
constexpr ClubRule MissingRequest{23, 404, "MissingRequestException"};
constexpr ClubRule AlreadyMember{24, 409, "UserAlreadyConnectedException"};
constexpr ClubRule SameOrHigherRank{25, 403, "ModificationOnSameOrHigherRankException"};
constexpr ClubRule RankAboveOwn{26, 403, "SetRankHigherThanOwnedException"};
constexpr ClubRule MissingUser{27, 404, "MissingUserException"};
constexpr ClubRule WithoutLeader{29, 409, "ClubWithoutLeaderException"};
constexpr ClubRule AlreadyBanned{30, 409, "UserAlreadyBannedException"};
constexpr ClubRule MissingBan{31, 404, "MissingBanException"};
constexpr ClubRule BannedJoins{33, 403, "BannedUserJoinClubAttemptException"};
constexpr ClubRule BannedRequests{34, 403, "BannerUserJoinClubRequestAttemptException"};
constexpr ClubRule InvitesBanned{35, 409, "AttemptToInviteBannedUserException"};
constexpr ClubRule IncompatibleMetadata{38, 400, "IncompatibleMetadataValueException"};
constexpr ClubRule MissingMetadata{39, 404, "MetadataNotFoundOnClubException"};
constexpr ClubRule GivesToSelf{40, 400, "UserCannotFulfillTheirOwnRequestException"};
constexpr ClubRule GivesTooMuch{41, 400, "FulfillAmountTooLargeException"};
constexpr ClubRule GiftRequestCompleted{42, 409, "GiftRequestHasAlreadyBeenCompletedException"};
constexpr ClubRule NotPublic{43, 403, "AttemptToJoinNonPublicClubException"};
constexpr ClubRule GiftRequestNotFound{44, 404, "GiftRequestNotFoundException"};
constexpr ClubRule RemovesAnothersInvite{45, 403, "AttemptToRemoveAnotherUserInviteException"};
constexpr ClubRule BadRequest{47, 400, "BadRequestException"};
}

// Carries a finished answer, so it can also be returned instead of thrown: Clubs::GetUser takes
// its answer member to keep what the request has stored.
class ClubRefusal : public Refusal {
public:
    ClubRefusal(const ClubRule &rule, std::string_view detail)
        : Refusal(Answer::OfJson(
              Dictionary{
                  {"title", rule.title}, {"detail", detail}, {"statusCode", rule.status}, {"subtype", rule.subtype}},
              rule.status)) {}
};

// Where several calls follow each other, the first broken rule decides the answer, so their order
// is part of what clients see. A condition may rely on the calls before it, as they would have
// thrown otherwise.
inline void RefuseIf(bool isBroken, const ClubRule &rule, std::string_view detail) {
    if (isBroken)
        throw ClubRefusal(rule, detail);
}

}
