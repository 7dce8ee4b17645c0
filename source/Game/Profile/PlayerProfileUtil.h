#pragma once

#include "Game/Profile/PlayerRecord.h"

namespace Tarrowby {

// Who the player is, and what players are called on the screen.
struct PlayerProfileUtil {
    // The account's id; empty before the very first login.
    static std::string LocalPlayerId();
    // A hash of the id, the same on every device. It picks the player's default picture and frame.
    static int32_t HashOfId(std::string_view playerId);
    // Whether the player has signed in during this run.
    static bool IsSignedIn();
    // The player's own profile as it was last sent or read. Never null.
    static PlayerPtr StoredProfile();

    static std::string GetUIDisplayName(const PlayerProfile &player);
    // A name for a player without one, made of the end of his id.
    static std::string GetFallbackUIDisplayName(std::string_view playerId);
    // Negative if the first name comes before the second. Players without a name come last.
    static int32_t CompareFriendNames(std::string_view nameA, std::string_view nameB, std::string_view idA,
                                      std::string_view idB);
    static int32_t CompareFriendNames(const PlayerProfile &a, const PlayerProfile &b) {
        return CompareFriendNames(a.DisplayName, b.DisplayName, a.Id, b.Id);
    }
};

}
