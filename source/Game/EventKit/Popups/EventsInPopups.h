#pragma once

#include <string_view>

namespace Tarrowby {

// Tells which events have a popup that is open or next: their models must not be removed while that lasts.
struct EventsInPopups {
    // Whether one of the event's popups is open or next.
    static bool Has(std::string_view eventId);
};

}
