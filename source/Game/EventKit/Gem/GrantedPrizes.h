#pragma once

#include "Foundation/Signal.h"

#include <string_view>

namespace Tarrowby {

// The record of what user events have paid. Each prize leaves a mark in the player's state, where its goods are, so
// neither is saved without the other. The event itself also notes what was claimed, but in another file and on the
// servers: its note can be older than the goods, and a late answer can undo it.
//
// Rewards in an event's definition are marked when they are claimed, and prizes that a model pays by itself when it
// pays them. Quests need no marks, since their own record is a part of the player's state.
struct GrantedPrizes {
    static constexpr std::string_view STATE_KEY = "grantedPrizes";
    // The number of granted prizes that are remembered. Beyond it, the oldest are forgotten.
    static constexpr size_t LIMIT = 100;

    static bool Has(std::string_view eventId, std::string_view prizeId);
    // Grants a prize, unless that was done before. Returns whether the player's state with the prize is on the disk:
    // only then may the event note the claim. After a failure, the next call tries again to save the state.
    [[nodiscard]] static bool Grant(std::string_view eventId, std::string_view prizeId, const Action &grant);
    // Lets the prizes of an event that begins anew be granted again.
    static void Forget(std::string_view eventId);
};

}
