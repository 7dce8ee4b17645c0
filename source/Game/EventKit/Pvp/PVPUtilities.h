#pragma once

#include "Game/EventKit/Pvp/IBasicPVPModel.h"

namespace Tarrowby {

struct PVPUtilities {
    // Returns the name that a ranking shows for a player. Guests, whom the backend only numbers, get one of
    // guestNameCount names, always the same, by keys such as "guest_0" and "guest_1". Every key may be empty but the
    // default's.
    static std::string SetPVPPlayerName(const IBasicPVPModel::UserData &user, std::string_view localPlayerNameKey,
                                        std::string_view guestNameKeyPrefix, std::string_view defaultNameKey,
                                        int32_t guestNameCount);
};

}
