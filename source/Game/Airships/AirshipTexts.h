#pragma once

#include "Game/Airships/IAirshipService.h"

#include <set>

namespace Tarrowby {

class IAirshipVaultHelper;

// What the two places have in common where the player looks at his airships: on the profile page and in the map's
// panel. They show those that he owns, those that he can earn or buy now, and the mysterious one.
struct ShownAirships {
    static constexpr std::string_view MYSTERY_AIRSHIP_KEY = "airship_mystery";

    // Of the challenges that run.
    static std::set<std::string> InChallenges();
    // The sale of one airship, while that can be bought.
    static IAirshipVaultHelper *Vault();
    // The one that is for sale; empty without one.
    static std::string VaultKey();

    static std::string NameOf(const AirshipDefinitionBase &airship);
    // How the player has earned it, or its own words.
    static std::string DescriptionOf(const WendalAirshipDefinition &airship);
    static std::string FlavorOf(const WendalAirshipDefinition &airship);
    // "Unlock for 500".
    static std::string PriceInVault();
};

}
