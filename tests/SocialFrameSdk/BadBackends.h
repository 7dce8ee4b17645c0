#pragma once

#include "StandIns/Backend/Fault.h"

#include <vector>

namespace Kelvane {

// The ways in which no good answer comes in time, each with its name.
inline std::vector<std::pair<const char *, StandIns::Fault>> BadBackends() {
    using StandIns::Fault;
    return {{"too slow", Fault::Slow(TimeSpan::FromMinutes(5))},
            {"silent", Fault::Silent()},
            {"failing", Fault::Status(500)},
            {"malformed", Fault::Malformed()},
            {"cut off", Fault::CutOff()},
            {"201", Fault::Scripted(StandIns::Answer::OfJson(Dictionary{{"id", "other"}, {"result", "other"}}, 201))}};
}

}
