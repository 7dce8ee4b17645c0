#pragma once

#include <map>
#include <string>
#include <vector>

namespace StandIns {

// The phone's library for adverts. It has only one, for our own oven: a film of five seconds over the whole screen. Who
// closes it early gets no reward.
struct HouseAdverts {
    enum class Answer { Right, Twice, Missing, Failure };

    static HouseAdverts &Current();

    // By the call that it is for: "initialize", "load", "show". They hold until they are changed; all others are right.
    // An advert whose showing is missing is never seen, and nothing is said of it.
    std::map<std::string, Answer, std::less<>> answers;

    static constexpr float LoadingTime = 0.5f;
    static constexpr float Length = 5;
    // One that nobody has shown after this time gives way to a new one.
    static constexpr float ShelfLife = 3600;

    // --- What it was told ---

    // The placements of those that were shown.
    std::vector<std::string> shown;
    bool doNotSell = false;
    std::string userId;
    std::map<std::string, std::string> parameters;
    // It then logs whatever it tells the game.
    bool isVerbose = false;
    bool hasCreativeDebugger = false;

    // Loads fail now and then; here is one that nobody waits for.
    static void FailToLoad(const std::string &adUnit);
};

}
