#pragma once

#include "Game/Profile/PlayerRecord.h"

namespace Tarrowby {

// Makes the player's profile from his state and his account as they are now.
struct PlayerProfileBuilder {
    static PlayerPtr BuildUpdatedPlayerProfile();
    // Returns whether the profile differs from the stored one.
    static bool BuildUpdatedPlayerProfile(PlayerPtr &player);
};

}
