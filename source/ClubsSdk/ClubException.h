#pragma once

#include "SocialFrameSdk/ServiceError.h"

namespace Kelvane::ClubsSdk {

enum class SubtypeEnum : int32_t {
    UnknownServerError = 0,
    UserInAnotherClubError = 3,
    ClubNotFoundError = 4,
    UserNotFoundError = 5,
    CasMismatchError = 6,
    InsufficientPermissionError = 7,
    ClubNameAlreadyExistsError = 8,
    UsersLimitReachedError = 9,
    RequestAlreadyExistsError = 13,
    RequestToJoinNonProtectedClubError = 14,
    UnsupportedOperationOnPublicClubError = 15,
    RemoveAnotherUserError = 16,
    GetNotOwnedDataError = 17,
    UserAlreadyInvitedError = 22,
    MissingRequestError = 23,
    UserAlreadyConnectedError = 24,
    ModificationOnSameOrHigherRankError = 25,
    SetRankHigherThanOwnedError = 26,
    MissingUserError = 27,
    ClubWithoutLeaderError = 29,
    UserAlreadyBannedError = 30,
    MissingBanError = 31,
    TestPatchFailedError = 32,
    BannedUserJoinClubAttemptError = 33,
    BannerUserJoinClubRequestAttemptError = 34,
    AttemptToInviteBannedUserError = 35,
    UpdateUserMaxTriesReachedError = 36,
    UndefinedMetadataOnConfigError = 37,
    IncompatibleMetadataValueError = 38,
    MetadataNotFoundOnClubError = 39,
    UserCannotFulfillTheirOwnRequestError = 40,
    FulfillAmountTooLargeError = 41,
    GiftRequestHasAlreadyBeenCompletedError = 42,
    AttemptToJoinNonPublicClubError = 43,
    GiftRequestNotFoundError = 44,
    AttemptToRemoveAnotherUserInviteError = 45,
    ProfanityContentUsageError = 46,
    Other = 47,
};

using ClubExceptionDetails = SocialFrameSdk::ExceptionDetails;

// A refusal of the clubs service. The subtype tells the reason. If the answer has none, or the client itself refuses,
// there is only a message.
class ClubException final : public SocialFrameSdk::ServiceError {
public:
    explicit ClubException(std::string_view message) : ServiceError(message) {}
    static ClubException CreateFromJson(std::string_view rawData) { return ClubException(rawData); }
    // Returns nullopt if the error is of another kind.
    static std::optional<ClubException> In(const std::exception_ptr &error);

    // An unknown number counts as Other.
    SubtypeEnum Subtype() const;
    std::string ToString() const { return ServiceError::ToString(NameOf(Subtype())); }
};

}
