#pragma once

#include "Game/Profile/PlayerRecord.h"

namespace Tarrowby {

// Who the player is, and what players are called on the screen.
struct PlayerProfileUtil {
    // That of the account; empty before the very first login.
    static std::string LocalPlayerId();
    // The same on every device. What a player hasn't chosen is drawn by it.
    static int32_t HashOfId(std::string_view playerId);
    // In this run.
    static bool IsSignedIn();
    // The own profile as it was last sent or read. Never none.
    static PlayerPtr StoredProfile();

    static std::string GetUIDisplayName(const PlayerProfile &player);
    // For one without a name: made of the end of his id.
    static std::string GetFallbackUIDisplayName(std::string_view playerId);
    // Negative where the first stands before the second. Those without a name come last.
    static int32_t CompareFriendNames(std::string_view nameA, std::string_view nameB, std::string_view idA,
                                      std::string_view idB);
    static int32_t CompareFriendNames(const PlayerProfile &a, const PlayerProfile &b) {
        return CompareFriendNames(a.DisplayName, b.DisplayName, a.Id, b.Id);
    }
};

}
