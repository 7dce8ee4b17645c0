#pragma once

#include "AuthSdk/Credentials.h"

namespace Tarrowby {

// Which sign-ins are linked to the player's account, as far as this device has last heard.
struct PlayerInfoHelper {
    // None before the very first login.
    static Kelvane::AuthSdk::PlayerInfoPtr PlayerInfo();

    // Of the accounts of this kind that are linked to the player; none for a kind that never counts.
    static std::optional<std::string> FirstIdOf(Kelvane::AuthSdk::AccountType type);
    // The guest counts here, but not as a provider below. Other kinds than these never do.
    static bool HasConnectedWith(Kelvane::AuthSdk::AccountType type);
    static bool HasConnectedWithAnyProvider();
    // The short name of the first that is linked: "fb", "google", "apple", "apple_game_center", "google_play_games".
    static std::optional<std::string> GetConnectedAccountType();
    // Both have a sign-in of the same provider.
    static bool HasConflictingProviders(const Kelvane::AuthSdk::IPlayerInfo &otherPlayerInfo);
    // What the player was called by the game services before there were accounts.
    static std::optional<std::string> GetLegacySocialIdFromPlayerInfo();
};

}
