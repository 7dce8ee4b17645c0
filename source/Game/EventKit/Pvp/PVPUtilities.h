#pragma once

#include "Game/EventKit/Pvp/IBasicPVPModel.h"

namespace Tarrowby {

struct PVPUtilities {
    // What a row of a ranking calls its player. Guests, whom the backend only numbers, get one of so many names:
    // "guest_0", "guest_1", always the same. Every key may be empty but the default's.
    static std::string SetPVPPlayerName(const IBasicPVPModel::UserData &user, std::string_view localPlayerNameKey,
                                        std::string_view guestNameKeyPrefix, std::string_view defaultNameKey,
                                        int32_t guestNameCount);
};

}
