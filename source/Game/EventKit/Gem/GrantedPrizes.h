#pragma once

#include "Foundation/Signal.h"

#include <string_view>

namespace Tarrowby {

// The record of what user events have paid. An event also notes by itself what was claimed, but in another file and on
// the servers: that note can be older than the player's goods, and a late answer can bring an earlier one back. So each
// prize also leaves a mark in the player's state, where the goods are: neither is saved without the other.
//
// A reward of the event's definition is marked when it is claimed, and a prize that a model pays by itself in its Pay.
// Quests need no marks, since their own record is a part of the player's state.
struct GrantedPrizes {
    static constexpr std::string_view STATE_KEY = "grantedPrizes";
    // The number of marks that are kept. Beyond it, the oldest are removed.
    static constexpr size_t LIMIT = 100;

    static bool Has(std::string_view eventId, std::string_view prizeId);
    // Grants a prize, but only once. Returns whether the goods and the mark are on the disk: only then may the event
    // note the claim. If they couldn't be saved the first time, they are saved now.
    [[nodiscard]] static bool Grant(std::string_view eventId, std::string_view prizeId, const Action &grant);
    // Removes the marks of an event that begins anew.
    static void Forget(std::string_view eventId);
};

}
