#pragma once

#include "Application/Tours/Tour.h"

#include <set>

namespace Tarrowby {

// Looks for prizes that the player never hears of if the game ends too soon. After the tour, starts the game again from
// each moment when a granted prize was not shown yet, on the same day and a day later. It must then show the prize
// once, and leave the player all minutes of a timed one.
class UntoldPrizes {
public:
    explicit UntoldPrizes(Tour &tour) : tour(tour) {}

    // Called after each frame. If prizes were granted but not shown yet, copies the game's saved files for Check.
    void Look();
    // Called after the tour. Starts the game from the saved files that Look has kept, and reports mistakes, such as a
    // prize that is never shown. Returns false if there are any.
    bool Check();

private:
    struct Moment {
        std::string name;
        std::string line;
        std::vector<std::string> prizes;
    };

    Objection PlayOn(const Moment &moment, TimeSpan later);

    Tour &tour;
    std::vector<Moment> moments;
    // The combinations of untold prizes that the tour has brought so far. Each is checked only once.
    std::set<std::vector<std::string>> known;
    std::vector<std::string> prizes;
    TimeSpan since;
    bool isChecking = false;
};

}
