#pragma once

#include <string_view>

namespace gs::quest {

// In a quest's record: which of its runs this is, and how many there have been on all of the player's devices.
struct QuestRuns {
    static constexpr std::string_view Run = "run";
    static constexpr std::string_view Runs = "runs";
    // Among its variables: when the present round of the event has begun.
    static constexpr std::string_view StartTime = "startTime";
};

}
