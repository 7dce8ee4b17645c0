#pragma once

#include <map>
#include <string>
#include <vector>

namespace StandIns {

// The phone's library for adverts. It has only one advert, a film of five seconds over the whole screen. A player who
// closes it early gets no reward.
struct HouseAdverts {
    enum class Answer { Right, Twice, Missing, Failure };

    static HouseAdverts &Current();

    // How the library answers the calls "initialize", "load" and "show", until this is changed. Calls without an entry
    // are answered `Right`. With `Missing`, the game hears nothing, and "show" shows no advert.
    std::map<std::string, Answer, std::less<>> answers;

    static constexpr float LoadingTime = 0.5f;
    static constexpr float Length = 5;
    // The seconds after which an advert that nobody has shown is replaced by a new one.
    static constexpr float ShelfLife = 3600;

    // --- What the library was told ---

    // The placements of the adverts that were shown.
    std::vector<std::string> shown;
    bool doNotSell = false;
    std::string userId;
    std::map<std::string, std::string> parameters;
    // If true, the library logs whatever it tells the game.
    bool isVerbose = false;
    bool hasCreativeDebugger = false;

    // Tells the game that an advert has failed to load. That may happen at any time, even if the game hasn't asked for
    // one.
    static void FailToLoad(const std::string &adUnit);
};

}
