#pragma once

#include <string_view>

namespace Tarrowby {

// Which events the player has before him: their models must not go while that lasts.
struct EventsInPopups {
    // One of its popups is open or next.
    static bool Has(std::string_view eventId);
};

}
