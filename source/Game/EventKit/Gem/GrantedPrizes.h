#pragma once

#include "Foundation/Signal.h"

#include <string_view>

namespace Tarrowby {

// What user events have paid. An event keeps its own record of what was claimed, but that lies in a file of its own and
// on the servers: it can be older than the player's goods, and a late answer can bring an earlier one back. So each
// prize also leaves a mark in the player's state, where the goods are: neither is saved without the other.
//
// A reward of the event's definition is marked where it is claimed, and what a model pays by itself in its Pay. Quests
// need no marks, since their own record is a part of the player's state.
struct GrantedPrizes {
    static constexpr std::string_view STATE_KEY = "grantedPrizes";
    // The oldest marks go first.
    static constexpr size_t LIMIT = 100;

    static bool Has(std::string_view eventId, std::string_view prizeId);
    // Whether goods and mark are on the disk: only then may the event note the claim. What was granted before is not
    // granted again, but where the disk took nothing then, it is written now.
    [[nodiscard]] static bool Grant(std::string_view eventId, std::string_view prizeId, const Action &grant);
    // For an event that begins anew.
    static void Forget(std::string_view eventId);
};

}
