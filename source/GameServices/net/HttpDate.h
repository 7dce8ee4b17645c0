#pragma once

#include "Foundation/Errors.h"
#include "Foundation/Time.h"

namespace gs::net {

class HttpDate {
public:
    // Reads any of the three date formats of HTTP, as local time. Throws a FormatError for anything else.
    static DateTime Parse(std::string_view text) {
        const std::optional<DateTime> time = DateTime::TryParse(
            text, {"ddd, dd MMM yyyy HH:mm:ss 'GMT'", "dddd, dd-MMM-yy HH:mm:ss 'GMT'", "ddd MMM d HH:mm:ss yyyy"});
        if (!time)
            throw FormatError("No HTTP date: " + std::string(text));
        return time->WithKind(DateTimeKind::Utc).ToLocal();
    }
};

}
