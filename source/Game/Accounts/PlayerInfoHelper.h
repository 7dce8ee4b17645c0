#pragma once

#include "AuthSdk/Credentials.h"

namespace Tarrowby {

// Which sign-ins are linked to the player's account, as far as this device has last heard.
struct PlayerInfoHelper {
    // Null before the very first login.
    static Kelvane::AuthSdk::PlayerInfoPtr PlayerInfo();

    // The first id of this kind that is linked to the player, if there is one.
    static std::optional<std::string> FirstIdOf(Kelvane::AuthSdk::AccountType type);
    // Also works for the guest's account type, which HasConnectedWithAnyProvider ignores.
    static bool HasConnectedWith(Kelvane::AuthSdk::AccountType type);
    static bool HasConnectedWithAnyProvider();
    // The short name of the first provider that is linked: "fb", "google", "apple", "apple_game_center",
    // "google_play_games".
    static std::optional<std::string> GetConnectedAccountType();
    // Whether both players have a sign-in of the same provider.
    static bool HasConflictingProviders(const Kelvane::AuthSdk::IPlayerInfo &otherPlayerInfo);
    // The player's id in the game services from before there were accounts.
    static std::optional<std::string> GetLegacySocialIdFromPlayerInfo();
};

}
