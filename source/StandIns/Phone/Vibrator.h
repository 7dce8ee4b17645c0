#pragma once

#include <string>
#include <vector>

namespace StandIns {

// The phone's vibrator behind the game's plug-in. It moves nothing, and only records the calls. Its patterns are the
// files of content/vibrations.
struct Vibrator {
    static constexpr size_t MostCallsKept = 1000;
    static Vibrator &Current();

    // Whether there is a vibrator, which the game asks at its start. A desktop has none, so only tests and tours set
    // this.
    bool isPresent = false;
    // The latest calls, oldest first: "match.ahap", "50 ms", "0 50 50 50 ms".
    std::vector<std::string> calls;
};

}
