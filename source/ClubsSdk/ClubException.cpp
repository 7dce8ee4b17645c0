/*
 * Recovers a clubs refusal from a captured error and translates its number into a subtype. The
 * table at the end lists the known subtypes, and Subtype relies on it to tell known numbers from
 * unknown ones.
 */
#include "ClubsSdk/ClubException.h"

#include "Foundation/Describe.h"

namespace Kelvane::ClubsSdk {

// An exception_ptr cannot be inspected directly, so the error is thrown again and sorted by the
// catch clauses. Nothing escapes to the caller.
std::optional<ClubException> ClubException::In(const std::exception_ptr &error) {
    try {
        // Rethrowing a null pointer is undefined, so null skips the throw and ends in nullopt.
        if (error)
            std::rethrow_exception(error);
    } catch (const ClubException &refusal) {
        // Returns a copy, which stays valid after the captured error is gone.
        return refusal;
    } catch (...) {
    }
    // Reached for a null pointer and for errors of other types, which the catch-all swallows.
    return std::nullopt;
}

SubtypeEnum ClubException::Subtype() const {
    // The check is needed because a cast to an enum with a fixed underlying type accepts every
    // int32_t, listed or not. For example, 4 is listed and gives ClubNotFoundError, while 10 falls
    // in a gap of the numbering and gives Other.
    const bool isKnown =
        std::ranges::count(EnumType::Of<SubtypeEnum>().Items(), SubtypeNumber(), &EnumType::Item::number) > 0;
    // Other has the number 47 itself, so callers that must tell a real 47 from an unknown number
    // have to look at SubtypeNumber.
    return isKnown ? SubtypeEnum(SubtypeNumber()) : SubtypeEnum::Other;
}

// Keep this in step with the enum in the header. An enumerator left out here would make Subtype
// return Other for its number, although the enum declares it, and ToString would then show the
// name of Other.
DESCRIBED_ENUM(SubtypeEnum, "Kelvane.ClubsSdk.SubtypeEnum", {"UnknownServerError", SubtypeEnum::UnknownServerError},
               {"UserInAnotherClubError", SubtypeEnum::UserInAnotherClubError},
               {"ClubNotFoundError", SubtypeEnum::ClubNotFoundError},
               {"UserNotFoundError", SubtypeEnum::UserNotFoundError},
               {"CasMismatchError", SubtypeEnum::CasMismatchError},
               {"InsufficientPermissionError", SubtypeEnum::InsufficientPermissionError},
               {"ClubNameAlreadyExistsError", SubtypeEnum::ClubNameAlreadyExistsError},
               {"UsersLimitReachedError", SubtypeEnum::UsersLimitReachedError},
               {"RequestAlreadyExistsError", SubtypeEnum::RequestAlreadyExistsError},
               {"RequestToJoinNonProtectedClubError", SubtypeEnum::RequestToJoinNonProtectedClubError},
               {"UnsupportedOperationOnPublicClubError", SubtypeEnum::UnsupportedOperationOnPublicClubError},
               {"RemoveAnotherUserError", SubtypeEnum::RemoveAnotherUserError},
               {"GetNotOwnedDataError", SubtypeEnum::GetNotOwnedDataError},
               {"UserAlreadyInvitedError", SubtypeEnum::UserAlreadyInvitedError},
               {"MissingRequestError", SubtypeEnum::MissingRequestError},
               {"UserAlreadyConnectedError", SubtypeEnum::UserAlreadyConnectedError},
               {"ModificationOnSameOrHigherRankError", SubtypeEnum::ModificationOnSameOrHigherRankError},
               {"SetRankHigherThanOwnedError", SubtypeEnum::SetRankHigherThanOwnedError},
               {"MissingUserError", SubtypeEnum::MissingUserError},
               {"ClubWithoutLeaderError", SubtypeEnum::ClubWithoutLeaderError},
               {"UserAlreadyBannedError", SubtypeEnum::UserAlreadyBannedError},
               {"MissingBanError", SubtypeEnum::MissingBanError},
               {"TestPatchFailedError", SubtypeEnum::TestPatchFailedError},
               {"BannedUserJoinClubAttemptError", SubtypeEnum::BannedUserJoinClubAttemptError},
               {"BannerUserJoinClubRequestAttemptError", SubtypeEnum::BannerUserJoinClubRequestAttemptError},
               {"AttemptToInviteBannedUserError", SubtypeEnum::AttemptToInviteBannedUserError},
               {"UpdateUserMaxTriesReachedError", SubtypeEnum::UpdateUserMaxTriesReachedError},
               {"UndefinedMetadataOnConfigError", SubtypeEnum::UndefinedMetadataOnConfigError},
               {"IncompatibleMetadataValueError", SubtypeEnum::IncompatibleMetadataValueError},
               {"MetadataNotFoundOnClubError", SubtypeEnum::MetadataNotFoundOnClubError},
               {"UserCannotFulfillTheirOwnRequestError", SubtypeEnum::UserCannotFulfillTheirOwnRequestError},
               {"FulfillAmountTooLargeError", SubtypeEnum::FulfillAmountTooLargeError},
               {"GiftRequestHasAlreadyBeenCompletedError", SubtypeEnum::GiftRequestHasAlreadyBeenCompletedError},
               {"AttemptToJoinNonPublicClubError", SubtypeEnum::AttemptToJoinNonPublicClubError},
               {"GiftRequestNotFoundError", SubtypeEnum::GiftRequestNotFoundError},
               {"AttemptToRemoveAnotherUserInviteError", SubtypeEnum::AttemptToRemoveAnotherUserInviteError},
               {"ProfanityContentUsageError", SubtypeEnum::ProfanityContentUsageError}, {"Other", SubtypeEnum::Other})

}
