#pragma once

#include "Game/Profile/PlayerRecord.h"

namespace Tarrowby {

// Makes the player's profile from his state and his account as they are now.
struct PlayerProfileBuilder {
    static PlayerPtr BuildUpdatedPlayerProfile();
    // Sets player to the updated profile. Returns whether that differs from the stored one.
    static bool BuildUpdatedPlayerProfile(PlayerPtr &player);
};

}
