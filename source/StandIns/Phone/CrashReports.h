#pragma once

#include <map>
#include <string>

namespace StandIns {

// The phone's crash reporter. Nothing is sent anywhere: it takes down what a report would carry.
struct CrashReports {
    static CrashReports &Current();

    std::string userId;
    std::map<std::string, std::string> keys;
    // Its name, a space and its parameters.
    std::string lastEvent;
};

}
