#pragma once

#include "Game/Airships/IAirshipService.h"

#include <set>

namespace Tarrowby {

class IAirshipVaultHelper;

// Shared by the profile page and the map's panel. Both show the player's airships, those that he can earn or buy now,
// and the mysterious one.
struct ShownAirships {
    static constexpr std::string_view MYSTERY_AIRSHIP_KEY = "airship_mystery";

    // The keys of the airships that can be earned in the active challenges.
    static std::set<std::string> InChallenges();
    // The sale of an airship; null while none can be bought.
    static IAirshipVaultHelper *Vault();
    // Empty if no airship is for sale.
    static std::string VaultKey();

    static std::string NameOf(const AirshipDefinitionBase &airship);
    // Tells in which challenge the airship is earned. Without a challenge, returns its flavour text.
    static std::string DescriptionOf(const WendalAirshipDefinition &airship);
    static std::string FlavorOf(const WendalAirshipDefinition &airship);
    // A text such as "Unlock for 500".
    static std::string PriceInVault();
};

}
