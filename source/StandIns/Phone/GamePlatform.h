#pragma once

#include <string>
#include <vector>

namespace StandIns {

// The phone's platform for games. For each person who signs in, it keeps the achievements of
// content/phone/achievements.json and a best score for any leaderboard.
struct GamePlatform {
    static constexpr size_t MostEventsKept = 1000;
    static GamePlatform &Current();

    // If false, every sign-in fails without asking. Set by tests and tours that need the platform.
    bool isPresent = false;
    // Events for the player's statistics, oldest first, each as a text: `progressUpdate {"currentProgress":5}`.
    std::vector<std::string> recordedEvents;
    std::vector<std::string> uploadedEvents;
};

}
