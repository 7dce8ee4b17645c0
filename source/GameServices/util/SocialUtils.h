#pragma once

#include "GameServices/OptionalText.h"

#include <array>

namespace gs::util {

// Takes social ids apart and converts them. A social id is a network's prefix and the player's id in that network:
// "fb1234".
class SocialUtils {
public:
    struct Network {
        std::string_view Value;
        bool operator==(const Network &) const = default;
    };
    static constexpr Network APPLEID{"siwa"};
    static constexpr Network FACEBOOKID{"fb"};
    static constexpr Network KELVANEID{"kv"};
    static constexpr Network PELLOQID{"pelloq"};
    static constexpr Network PLAYERID{"pid"};
    static constexpr Network PLAYGAMESSERVICESV2ID{"pgsv2"};
    static constexpr Network APPLEGAMECENTERID{"agc"};
    static constexpr std::array ALL{APPLEID,          FACEBOOKID, PLAYERID, KELVANEID, PELLOQID, PLAYGAMESSERVICESV2ID,
                                    APPLEGAMECENTERID};

    // Returns the prefix "fb" for "facebook", and any other text unchanged.
    static OptionalText CleanNetwork(const OptionalText &network);
    static bool NetworkEqual(const OptionalText &a, const OptionalText &b) {
        return CleanNetwork(a) == CleanNetwork(b);
    }
    // Returns nullopt if either text is blank.
    static OptionalText GetSocialId(const OptionalText &network, const OptionalText &networkId);

    static bool IsValidSocialId(const OptionalText &socialId);
    static std::optional<Network> ExtractNetwork(const OptionalText &socialId);
    static OptionalText ExtractNetworkId(const OptionalText &socialId);
    static bool IsConnectedToNetwork(Network network, const OptionalText &socialId) {
        return ExtractNetwork(socialId) == network;
    }

    // Replaces dots by dashes, as the backend accepts no dots. Without toGsFormat, turns the dashes into dots again.
    static std::string AdaptAppleId(std::string id, bool toGsFormat);
    static OptionalText AdaptSocialId(const OptionalText &socialId, bool toGsFormat) {
        return AdaptNetworkId(socialId, socialId, toGsFormat);
    }
    static OptionalText AdaptSocialId(const OptionalText &network, const OptionalText &networkId, bool toGsFormat) {
        return AdaptSocialId(GetSocialId(network, networkId), toGsFormat);
    }
    static OptionalText AdaptNetworkId(const OptionalText &network, const OptionalText &networkId, bool toGsFormat);

    // Converts a social id to the form that the backend accepts. The id is given whole, or as a network and the
    // player's id there.
    template <typename... Id>
    static OptionalText AdaptSocialIdToGsFormat(const Id &...id) {
        return AdaptSocialId(OptionalText(id)..., true);
    }
    template <typename... Id>
    static OptionalText AdaptSocialIdFromGsFormat(const Id &...id) {
        return AdaptSocialId(OptionalText(id)..., false);
    }
    static OptionalText AdaptNetworkIdToGsFormat(const OptionalText &network, const OptionalText &networkId) {
        return AdaptNetworkId(network, networkId, true);
    }
    static OptionalText AdaptNetworkIdFromGsFormat(const OptionalText &network, const OptionalText &networkId) {
        return AdaptNetworkId(network, networkId, false);
    }
};

}
