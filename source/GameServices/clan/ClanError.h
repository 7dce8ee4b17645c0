#pragma once

#include "GameServices/async/ErrorFamily.h"

namespace gs::clan {

enum class ClanErrorCode : int32_t {
    UNKNOWN,
    NOT_CONNECTED,
    ALREADY_CONNECTED,
    NOT_AUTHORIZED,
    NOT_ALLOWED,
    NOT_REQUESTED,
    ALREADY_REQUESTED,
    NOT_INVITED,
    ALREADY_INVITED,
    NOT_BANNED,
    ALREADY_BANNED,
    INVALID_JOIN_PERMISSION,
    CLAN_FULL,
    NOT_FOUND,
    INVALID_ID,
    ALREADY_IN_CLAN,
    NAME_FILTERED,
    DESCRIPTION_FILTERED,
};

// Each error code has a subclass of its own. Only the errors about filtered texts pass their code on to APIError.
class ClanError : public APIError {
public:
    explicit ClanError(ClanErrorCode code);
    explicit ClanError(std::string message) : APIError(std::move(message)) {}
    // Returns null for an unknown code.
    static async::APIErrorPtr create(int32_t code);
};
using NotConnectedError = async::ErrorOf<ClanError, ClanErrorCode::NOT_CONNECTED>;
using AlreadyConnectedError = async::ErrorOf<ClanError, ClanErrorCode::ALREADY_CONNECTED>;
using NotAuthorizedError = async::ErrorOf<ClanError, ClanErrorCode::NOT_AUTHORIZED>;
using NotAllowedError = async::ErrorOf<ClanError, ClanErrorCode::NOT_ALLOWED>;
using NotRequestedError = async::ErrorOf<ClanError, ClanErrorCode::NOT_REQUESTED>;
using AlreadyRequestedError = async::ErrorOf<ClanError, ClanErrorCode::ALREADY_REQUESTED>;
using NotInvitedError = async::ErrorOf<ClanError, ClanErrorCode::NOT_INVITED>;
using AlreadyInvitedError = async::ErrorOf<ClanError, ClanErrorCode::ALREADY_INVITED>;
using NotBannedError = async::ErrorOf<ClanError, ClanErrorCode::NOT_BANNED>;
using AlreadyBannedError = async::ErrorOf<ClanError, ClanErrorCode::ALREADY_BANNED>;
using InvalidJoinPermissionError = async::ErrorOf<ClanError, ClanErrorCode::INVALID_JOIN_PERMISSION>;
using ClanFullError = async::ErrorOf<ClanError, ClanErrorCode::CLAN_FULL>;
using NotFoundError = async::ErrorOf<ClanError, ClanErrorCode::NOT_FOUND>;
using InvalidIdError = async::ErrorOf<ClanError, ClanErrorCode::INVALID_ID>;
using AlreadyInClanError = async::ErrorOf<ClanError, ClanErrorCode::ALREADY_IN_CLAN>;
using NameFilteredError = async::ErrorOf<ClanError, ClanErrorCode::NAME_FILTERED>;
using DescriptionFilteredError = async::ErrorOf<ClanError, ClanErrorCode::DESCRIPTION_FILTERED>;

struct CurrentlySyncingError final : ClanError {
    CurrentlySyncingError() : ClanError("You cannot perform this action while user is syncing") {}
};

}
