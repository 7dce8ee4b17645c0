#pragma once

#include <string>
#include <vector>

namespace StandIns {

// The phone's platform for games: a sign-in, the achievements of content/phone/achievements.json, and a best score on
// any leaderboard. It keeps them for each person who signs in.
struct GamePlatform {
    static constexpr size_t MostEventsKept = 1000;
    static GamePlatform &Current();

    // Without it every sign-in fails unasked. Tests and tours that are about it set this.
    bool isPresent = false;
    // The events of statistics, oldest first: progressUpdate {"currentProgress":5}.
    std::vector<std::string> recordedEvents;
    std::vector<std::string> uploadedEvents;
};

}
