/*
 * Builds social ids from a network and a player's id, and splits them again by comparing their
 * start with the known prefixes. The conversion for the backend changes just ids whose network
 * begins with the Apple prefix.
 */
#include "GameServices/util/SocialUtils.h"

#include "Foundation/Text.h"

#include <algorithm>

namespace gs::util {

OptionalText SocialUtils::CleanNetwork(const OptionalText &network) {
    return network == "facebook" ? OptionalText(FACEBOOKID.Value) : network;
}

// The blank test trims, but the texts are joined untrimmed.
OptionalText SocialUtils::GetSocialId(const OptionalText &network, const OptionalText &networkId) {
    if (Trim(network.value_or("")).empty() || Trim(networkId.value_or("")).empty())
        return std::nullopt;
    return *CleanNetwork(network) + *networkId;
}

bool SocialUtils::IsValidSocialId(const OptionalText &socialId) {
    return !ExtractNetworkId(socialId).value_or("").empty();
}

std::optional<SocialUtils::Network> SocialUtils::ExtractNetwork(const OptionalText &socialId) {
    // The shortest prefixes have two characters, so a shorter text has no room for a player's id.
    // "pid" alone passes here, but its empty rest makes IsValidSocialId return false.
    if (!socialId || socialId->size() < 3)
        return std::nullopt;
    // No prefix is the start of another, so the order of ALL doesn't affect the result.
    const auto found = std::ranges::find_if(ALL, [&](Network network) { return socialId->starts_with(network.Value); });
    return found == ALL.end() ? std::nullopt : std::optional(*found);
}

OptionalText SocialUtils::ExtractNetworkId(const OptionalText &socialId) {
    const std::optional<Network> network = ExtractNetwork(socialId);
    return network ? OptionalText(socialId->substr(network->Value.size())) : std::nullopt;
}

// Converting back restores the original only if it had no dashes.
std::string SocialUtils::AdaptAppleId(std::string id, bool toGsFormat) {
    std::ranges::replace(id, toGsFormat ? '.' : '-', toGsFormat ? '-' : '.');
    return id;
}

// Tests the start instead of equality because AdaptSocialId passes the whole social id as the
// network: "siwa01.a" becomes "siwa01-a".
OptionalText SocialUtils::AdaptNetworkId(const OptionalText &network, const OptionalText &networkId, bool toGsFormat) {
    if (!networkId || !network || !network->starts_with(APPLEID.Value))
        return networkId;
    return AdaptAppleId(*networkId, toGsFormat);
}

}
