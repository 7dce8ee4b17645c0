#pragma once

#include "Game/EventKit/Pvp/IBasicPVPModel.h"

namespace Tarrowby {

struct PVPUtilities {
    // Returns the name that a ranking shows for a player. A guest has no name in the backend: he is given one of
    // guestNameCount names, with keys such as "guest_0", and keeps it. All keys except defaultNameKey may be empty.
    static std::string SetPVPPlayerName(const IBasicPVPModel::UserData &user, std::string_view localPlayerNameKey,
                                        std::string_view guestNameKeyPrefix, std::string_view defaultNameKey,
                                        int32_t guestNameCount);
};

}
