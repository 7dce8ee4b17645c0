#pragma once

#include <map>
#include <string>

namespace StandIns {

// The phone's crash reporter. It sends nothing anywhere, and only records what a report would carry.
struct CrashReports {
    static CrashReports &Current();

    std::string userId;
    std::map<std::string, std::string> keys;
    // The event's name, a space and its parameters.
    std::string lastEvent;
};

}
