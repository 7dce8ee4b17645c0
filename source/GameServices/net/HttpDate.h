#pragma once

#include "Foundation/Errors.h"
#include "Foundation/Time.h"

namespace gs::net {

class HttpDate {
public:
    // Any of the three forms of HTTP, as local time. Anything else is a FormatError.
    static DateTime Parse(std::string_view text) {
        const std::optional<DateTime> time = DateTime::TryParse(
            text, {"ddd, dd MMM yyyy HH:mm:ss 'GMT'", "dddd, dd-MMM-yy HH:mm:ss 'GMT'", "ddd MMM d HH:mm:ss yyyy"});
        if (!time)
            throw FormatError("No HTTP date: " + std::string(text));
        return time->WithKind(DateTimeKind::Utc).ToLocal();
    }
};

}
