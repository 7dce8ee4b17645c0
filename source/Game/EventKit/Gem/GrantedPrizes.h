#pragma once

#include "Foundation/Signal.h"

#include <string_view>

namespace Tarrowby {

// Remembers which prizes user events have granted, so that none is granted twice. The record is part of the player's
// state, so it is saved together with the prizes. The events' own notes of claims are in another file and on the
// servers: they can be out of date, and a late answer can undo them.
//
// The record covers the rewards in an event's definition and the prizes that its model pays by itself. Quests don't
// need it, since their own record is part of the player's state, too.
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
