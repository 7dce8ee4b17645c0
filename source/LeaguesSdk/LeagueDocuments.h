/*
 * Defines the JSON envelope for the leagues service as two nested templates, and names one pair of
 * aliases for each kind of content. Answers have optional attributes, so a missing object can be
 * told from one with default values. Patches carry a free Dictionary instead.
 */
#pragma once

#include "Foundation/Describe.h"
#include "LeaguesSdk/Seasons.h"

// On the wire, everything comes as {"data": {"type": ..., "attributes": ...}}.
namespace Kelvane::LeaguesSdk {

template <typename Content>
struct LeagueResource {
    // Type must stay before Attributes, because patches are initialised by position: {{"score",
    // attributes}} fills the document with the outer braces and the resource with the inner ones.
    std::string Type;
    Content Attributes{};

    static void Describe(TypeDescription<LeagueResource> type) {
        type.template Field<&LeagueResource::Type>("type").template Field<&LeagueResource::Attributes>("attributes");
    }
};

template <typename Resource>
struct LeagueDocument {
    Resource Data;

    static void Describe(TypeDescription<LeagueDocument> type) { type.template Field<&LeagueDocument::Data>("data"); }
};

// A resource of the type "score", "blob" or "context".
using LeaguesPatch = LeagueResource<Dictionary>;
using LeaguePatchContainer = LeagueDocument<LeaguesPatch>;

using TierData = LeagueResource<std::optional<TierAttributes>>;
using GetTierResponse = LeagueDocument<TierData>;
using SeasonAttributesContainer = LeagueResource<std::optional<SeasonAttributes>>;
using GetSeasonResponse = LeagueDocument<SeasonAttributesContainer>;
using LeagueGroupContainer = LeagueResource<std::optional<LeagueGroup>>;
using LeagueGroupResponse = LeagueDocument<LeagueGroupContainer>;
using UserSeasonsContainer = LeagueResource<std::optional<UserSeasons>>;
using UserSeasonsResponse = LeagueDocument<UserSeasonsContainer>;

}
