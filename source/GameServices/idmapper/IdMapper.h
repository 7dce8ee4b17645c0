#pragma once

#include "GameServices/async/AsyncOpHelper.h"
#include "GameServices/util/SocialUtils.h"

namespace gs::idmapper {

// The prefixes of the ids that can be mapped.
struct Network {
    using Networks = util::SocialUtils;
    using Prefix = Networks::Network;

    static constexpr Prefix APPLEID = Networks::APPLEID, FACEBOOKID = Networks::FACEBOOKID,
                            KELVANEID = Networks::KELVANEID, PELLOQID = Networks::PELLOQID,
                            PLAYERID = Networks::PLAYERID, PLAYGAMESSERVICESV2ID = Networks::PLAYGAMESSERVICESV2ID,
                            APPLEGAMECENTERID = Networks::APPLEGAMECENTERID;
    static constexpr Prefix CLIENTID{"c"};
    static constexpr std::array ALL{
        APPLEID, FACEBOOKID, KELVANEID, PLAYERID, PELLOQID, CLIENTID, PLAYGAMESSERVICESV2ID, APPLEGAMECENTERID};
};

// An error that carries the backend's message.
template <int32_t code>
struct MappingError final : APIError {
    explicit MappingError(const OptionalText &message) : APIError(message.value_or("")) {}
};
using GameIdMismatchError = MappingError<1>;
using IdentifierDoesNotExistError = MappingError<2>;
using NetworkPropertyNotFoundError = MappingError<3>;
using NetworkNotFoundError = MappingError<4>;

struct UserNotSociallyConnectedError final : APIError {
    UserNotSociallyConnectedError() : APIError("User must be socially connected") {}
};

// The backend's table of the ids that each player has on several networks. All functions but GetIdentities need a
// social id.
class IdMapper {
public:
    virtual ~IdMapper() = default;
    virtual void GetIdentity(async::Success success, async::Failure failure) = 0;
    virtual void GetIdentities(const List &ids, async::Success success, async::Failure failure) = 0;
    virtual void AddMapping(std::string_view id, async::Success success, async::Failure failure) = 0;
    virtual void DeleteMapping(std::string_view id, async::Success success, async::Failure failure) = 0;
};

}
