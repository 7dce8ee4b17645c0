#pragma once

#include "Engine/Native/Attribution.h"

namespace StandIns {

// The phone's attribution service. It sends nothing, and only records what it is told.
struct Attribution {
    static constexpr size_t MostEventsKept = 1000;
    static Attribution &Current();

    std::optional<Norvex::AttributionConfig> config;
    std::map<std::string, std::string> parameters;
    // Has a value once the first session has begun.
    std::optional<bool> isForChildren;
    bool isPaused = false;
    // Oldest first.
    std::vector<Norvex::AttributionEvent> events;
};

}
