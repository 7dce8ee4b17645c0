#include "GameServices/clan/ClanError.h"

namespace gs::clan {

// The messages, in the order of the codes.
static constexpr const char *CLAN_ERROR_MESSAGES[] = {
    "",
    "This user is not connected to this clan",
    "User is already connected to this clan",
    "This user is not authorized to perform this action",
    "This user is not allowed to perform this action",
    "The user has not requested to join this clan",
    "User has already requested to join this clan",
    "This user was not invited to this clan",
    "User is already invited to this clan",
    "This user is not banned from this clan",
    "User is already banned from this clan",
    "This clan is has an invalid join permission for this functionality",
    "This clan has already reached max users",
    "This clan was not found",
    "The specified id is in an invalid format",
    "User is already in a clan",
    "Clan name was filtered for violating policy",
    "Clan description was filtered for violating policy",
};

ClanError::ClanError(ClanErrorCode code)
    : APIError(code >= ClanErrorCode::NAME_FILTERED ? int32_t(code) : 0, CLAN_ERROR_MESSAGES[size_t(code)]) {}

async::APIErrorPtr ClanError::create(int32_t code) {
    return async::CreateError<ClanError, ClanErrorCode::NOT_CONNECTED, ClanErrorCode::DESCRIPTION_FILTERED>(code);
}

}
